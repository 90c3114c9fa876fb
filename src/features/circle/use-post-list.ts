import type { ApiResponse, RequestOptions } from '@/common/api/api'
import type { Paged } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { usePagedList } from '@/components/paged-list/use-paged-list'
import { useOnce } from '@/components/use-once'
import { ask } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { countRead, deletePost, toggleLike, unsaid } from './calls'
import type { CirclePost, SharedWork } from './posts'

interface PostListOptions {
  /** Posts a page. */
  size: number
  message: string
  load(options: RequestOptions): Promise<ApiResponse<Paged<CirclePost>>>
  /** After a post was deleted here. */
  removed?(): unknown
}

/** Posts below each other, and what can be done with them there. */
export function usePostList({ size, message, load, removed }: PostListOptions) {
  const page = usePage()
  const posts = usePagedList<CirclePost>(
    (number, refreshing) => {
      const options = { data: { page: number, pagenum: size }, method: 'get' }
      if (refreshing) return unsaid(load(options))
      // Who scrolls on reads on: a cover would stop the finger.
      return load(number === 1 ? { ...options, message } : options)
    },
    { size, empty: tip.success },
  )

  /** Other pages were open meanwhile, none of them for one post. */
  let isOld = true

  function startAnew(): Promise<boolean> {
    page.scrollTo(0, false)
    return posts.reload()
  }

  page.onHide(() => {
    // Whoever only looks at another app finds their place.
    if (!document.hidden) isOld = true
  })
  page.onShow(() => {
    if (posts.opened !== undefined) void posts.refreshRow()
    else if (isOld) void startAnew()
    isOld = false
  })
  page.onPullDown(posts.reload)
  page.onReachBottom(posts.more)

  /** Opens what leads back to this post, which is then brought up to date. */
  async function openFrom(index: number, ...[route, given]: Parameters<typeof page.open>): Promise<void> {
    posts.opened = index
    if (!(await page.open(route, given))) posts.opened = undefined
  }

  const like = useOnce(async (post: CirclePost, index: number) => {
    if (!(await toggleLike(post))) return
    posts.opened = index
    await posts.refreshRow()
  })

  const deletion = useOnce(async (post: CirclePost) => {
    if (!(await deletePost(post))) return
    const index = posts.rows.findIndex(({ id }) => id === post.id)
    if (index >= 0) posts.remove(index)
    removed?.()
  })

  return {
    posts,
    startAnew,
    openFrom,
    like: like.run,

    async remove(post: CirclePost): Promise<void> {
      if (await ask({ title: '删除', content: '确定删除该圈子吗？', grave: true })) await deletion.run(post)
    },

    preview(post: CirclePost, index: number, file: number): void {
      countRead(post)
      void openFrom(index, ...previewOf(post, file))
    },
  }
}

/** All that a post shows, beginning with one of its files. */
export function previewOf({ attachmentList: files }: CirclePost, currentIndex: number) {
  return ['/pages/common_pages/previewMedias', { files, currentIndex, fileUrlKey: 'fileUrl' }] as const
}

/** The homework that was shared; nothing where it can't be opened. */
export function homeworkOf({ shareType }: CirclePost, { id }: SharedWork) {
  if (shareType === 2) return undefined
  return ['/pages_study/synchronousTraining/studentHomeworkDetail', { onlyRead: 1, id }] as const
}
