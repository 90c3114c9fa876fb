import { computed, ref, watch } from 'vue'
import { api } from '@/common/api/api'
import type { Id, MenuScope, Paged } from '@/common/types'
import { answerTo } from '@/common/utils/answers'
import { usePagedList } from '@/components/paged-list/use-paged-list'
import { useRecord } from '@/components/use-record'
import { useReloadAtTop } from '@/components/use-reload-at-top'
import { choose } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { useDeletion } from './delete-notice'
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
  const rights = useRecord(askRights, family.menu?.tell)
  const mayAdd = computed(() => !family.menu || Boolean(rights.data?.add))
  const rows = usePagedList<NoticeRow>(
    (number, refreshing) =>
      family.calls.list<Paged<NoticeRow>>({
        data: { page: number, ...family.filter(tabIndex.value) },
        message: refreshing ? undefined : '加载中',
      }),
    { of: () => tabIndex.value, ...family.listTells },
  )

  const offerToDelete = useDeletion(family.calls.remove, jumpToList)

  async function askRights(): Promise<Partial<MenuScope>> {
    const call = api.getMenuLevel<MenuScope | null>({ data: { menu_id: family.menu?.id } })
    return (await answerTo(call)).data ?? {}
  }

  async function jumpToList(): Promise<void> {
    if (family.menu?.askedAtEachReload) void rights.load()
    await rows.reload()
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

  function rowHeld({ id }: NoticeRow): void {
    if (tabIndex.value > 0) void offerToDelete(id)
  }

  if (family.menu && !family.menu.askedAtEachReload) void rights.load()
  void jumpToList()
  // Whoever has just answered finds it counted.
  page.onShow(() => rows.refreshRow())
  page.onPullDown(jumpToList)
  page.onReachBottom(rows.more)
  if (family.reloadsAtTop) useReloadAtTop(jumpToList, () => rows.rows)
  watch(reFresh, jumpToList)

  return { family, rows, tabIndex, reFresh, mayAdd, jumpToList, showTab, add, openDetail, rowHeld }
}
