import { ref } from 'vue'
import type { Id, Paged } from '@/common/types'
import { usePagedList } from '@/components/paged-list/use-paged-list'
import { usePage } from '@/platform/screen'
import { useDeletion } from './delete-notice'
import { draftTells, type NoticeFamily } from './families'

/** A stored draft or template. */
export interface NoticeText {
  id: Id
  title: string
  content: string
  time: string
  releaseName: string
}

/** How the editor knows what it was opened for. */
const editorTypes = { drafts: 1, templates: 2 } as const
const size = 20

/** Drafts, or one's own and the public templates. `NoticeTexts` draws them. */
export function useNoticeTexts(family: NoticeFamily, kind: 'drafts' | 'templates') {
  const page = usePage<{ menuId: string }>()
  const { menuId } = page.parameters
  /** Of the templates: 0 one's own, 1 public ones. */
  const listindex = ref(0)
  const rows = usePagedList<NoticeText>(
    number =>
      family.calls[kind]<Paged<NoticeText>>({
        data: { ...filter(), page: number, num: size },
        message: '加载中',
      }),
    { size, of: filter, ...(kind === 'drafts' ? draftTells : family.templateTells) },
  )

  const offerToDelete = useDeletion(family.calls.removeText, rows.reload)

  function filter() {
    if (kind === 'drafts') return {}
    return { flag: listindex.value + 1, ...(listindex.value === 1 && family.templateFilter?.()) }
  }

  function showTab(index: number): void {
    listindex.value = index
    void rows.reload()
  }

  function edit(id?: Id): void {
    const { isCampus } = family
    void page.open(`/${family.routes.editor}`, {
      ...(isCampus && { menuId, isCampus }),
      type: editorTypes[kind],
      id,
    })
  }

  function rowHeld({ id }: NoticeText): void {
    if (listindex.value === 0) void offerToDelete(id)
  }

  void rows.reload()
  page.onPullDown(rows.reload)
  page.onReachBottom(rows.more)

  return { family, kind, rows, listindex, jumpToList: rows.reload, showTab, edit, rowHeld }
}
