import { ref, watch } from 'vue'
import { api, succeeded } from '@/common/api/api'
import type { Id, MenuScope, Paged } from '@/common/types'
import { usePagedList } from '@/components/paged-list/use-paged-list'
import { choose } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { offerToDelete } from './delete-notice'
import type { NoticeFamily, NoticeRow } from './families'

/** Each tab's position is the `status` that it asks for. */
export const tabs = ['全部类型', '已发送', '待发送'] as const

/** The notices that one has received, sent and timed. `NoticeList` draws them. */
export function useNoticeList(family: NoticeFamily) {
  const page = usePage<{ menuId: string; tabIndex: string }>()
  const { menuId } = page.parameters
  const tabIndex = ref(Number(page.parameters.tabIndex) || 0)
  /** Pages above change it when the list is out of date. */
  const reFresh = ref<unknown>()
  const mayAdd = ref(!family.menu)
  let scrolledAway = false
  const rows = usePagedList<NoticeRow>(
    (number, refreshing) =>
      family.calls.list<Paged<NoticeRow>>({
        data: { page: number, ...family.filter(tabIndex.value) },
        message: refreshing ? undefined : '加载中',
      }),
    { of: () => tabIndex.value, ...family.listTells },
  )

  async function askRights(): Promise<void> {
    if (!family.menu) return
    const { id, tell } = family.menu
    try {
      const answer = await api.getMenuLevel<MenuScope | null>({ data: { menu_id: id } })
      if (succeeded(answer)) mayAdd.value = Boolean(answer.data?.add)
      else tell(answer.msg)
    } catch (problem) {
      tell(problem)
    }
  }

  async function jumpToList(): Promise<void> {
    if (family.menu?.askedAtEachReload) void askRights()
    await rows.reload()
    scrolledAway = false
  }

  function reloadAtTop(top: number): void {
    if (top > 0) scrolledAway = true
    else if (scrolledAway && rows.state !== 'loading') void jumpToList()
  }

  function showTab(index: number): void {
    tabIndex.value = index
    void jumpToList()
  }

  async function add(): Promise<void> {
    const { editor, drafts, templates } = family.routes
    const route = [editor, drafts, templates][await choose(['新建', '草稿', '模板'])]
    if (route) await page.open(`/${route}`, family.isCampus && { menuId, isCampus: family.isCampus })
  }

  function openDetail(id: Id, index: number): void {
    rows.opened = index
    void page.open(`/${family.routes.detail}`, { isListJump: 1, id })
  }

  async function rowHeld({ id }: NoticeRow): Promise<void> {
    if (tabIndex.value === 0) return
    if (await offerToDelete(family.calls.remove, id)) await jumpToList()
  }

  if (!family.menu?.askedAtEachReload) void askRights()
  void jumpToList()
  // Whoever has just answered finds it counted.
  page.onShow(() => rows.refreshRow())
  page.onPullDown(jumpToList)
  page.onReachBottom(rows.more)
  if (family.reloadsAtTop) page.onScroll(reloadAtTop)
  watch(reFresh, jumpToList)

  return { family, rows, tabIndex, reFresh, mayAdd, jumpToList, showTab, add, openDetail, rowHeld }
}
