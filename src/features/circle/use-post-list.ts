import type { ApiResponse, RequestOptions } from '@/common/api/base-request'
import type { Paged } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { usePagedList } from '@/components/paged-list/use-paged-list'
import { useOnce } from '@/components/use-once'
import { ask } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { countRead, deletePost, toggleLike } from './calls'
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
  let isRefresh = false
  let refreshed = Promise.resolve()
  let counted = Promise.resolve()
  const posts = usePagedList<CirclePost>(
    (number, refreshing) => {
      isRefresh = refreshing
      const data = { page: number, pagenum: size }
      // Who scrolls on reads on: a cover would stop the finger.
      return load({ data, method: 'get', message: number === 1 && !refreshing ? message : undefined })
    },
    {
      size,
      empty: tip.success,
      // Nobody has asked for the news of a post where it stands.
      refused: text => isRefresh || tip.error(text),
    },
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
    if (posts.opened !== undefined) void counted.then(() => posts.refreshRow())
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

  /** Its count comes with the post when that is brought up to date. */
  const read = (post: CirclePost) => void (counted = countRead(post))
  const placeOf = (post: CirclePost) => posts.rows.findIndex(({ id }) => id === post.id)

  /** One post is brought up to date after the other, while the reader goes on. */
  const like = useOnce(async (post: CirclePost) => {
    await toggleLike(post)
    refreshed = refreshed.then(() => posts.refreshRow(placeOf(post)))
  })

  const deletion = useOnce(async (post: CirclePost) => {
    await deletePost(post)
    const index = placeOf(post)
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

    read,

    preview(post: CirclePost, index: number, file: number): void {
      read(post)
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
