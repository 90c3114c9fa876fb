import { computed, reactive, ref, watch } from 'vue'
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import type { MenuScope } from '@/common/types'
import { answerTo, listOf, silently } from '@/common/utils/answers'
import { present } from '@/common/utils/date-tools'
import { spanStart, timeSpans } from '@/common/utils/month-span'
import { tip } from '@/common/utils/tip'
import { usePagedList } from '@/components/paged-list/use-paged-list'
import { useRecord } from '@/components/use-record'
import { toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import {
  type CategoryItem,
  gathering,
  isRunning,
  isSolitaire,
  listKinds,
  type TermRow,
  termStates,
} from './records'

interface Tab {
  text: string
  kind: number
  /** One of them stands in the place of the tab. */
  among?: readonly { text: string; kind: number }[]
}

const published = [
  { text: '已发布', kind: listKinds.published },
  { text: '循环母版', kind: listKinds.masters },
  { text: '学校发布', kind: listKinds.ofSchool },
] as const
const open = { text: '未填写', kind: listKinds.open }
const answered = { text: '已填写', kind: listKinds.answered }
const ended = { text: '已截止', kind: listKinds.ended }

const pageSize = 10
const all: CategoryItem = { id: '', name: '全部' }

/** The tasks that somebody has to answer, has answered or has published. */
export function useTermList() {
  const page = usePage<{ type: string; menuId: string }>()
  const { type: menuType = '', menuId } = page.parameters
  const userInfo = store.userInfo

  const perm = useRecord(async () => {
    const call = api.getMenuLevel<Partial<MenuScope> | null>({ data: { menu_id: menuId } })
    return (await answerTo(call)).data || {}
  }, tip.error)
  const mayPublish = computed(() => Boolean(perm.data?.add))
  const tabindex = ref(0)
  const smallIndex = ref(0)
  const tablist = computed<Tab[]>(() => {
    if (!perm.data) return []
    const shown = published[smallIndex.value]!
    return mayPublish.value
      ? [open, answered, { ...shown, among: published }, ended]
      : [open, answered, ended]
  })
  const selecttab = computed(() => tablist.value[tabindex.value]?.kind)

  const categories = useRecord(() => {
    const data = { createBy: userInfo?.id }
    return listOf(api.tempTypeList<CategoryItem[] | null>({ data, method: 'get' }))
  }, silently)
  const typelist = computed(() => (categories.data ? [all, ...categories.data] : []))
  const filter = useFilter()

  const list = usePagedList<TermRow>(
    pageNum => {
      const { type, time } = filter.pending
      const termType = menuType || typelist.value[type]?.id || undefined
      const now = present()
      const range = { startDateTime: spanStart(timeSpans[time]!.months, now), endDateTime: now }
      const data = {
        type: selecttab.value,
        identityId: userInfo?.id,
        termType,
        ...(time && range),
        pageNum,
        pageSize,
      }
      return api.termlist({ data, method: 'get', message: '获取数据中' })
    },
    {
      size: pageSize,
      key: row => `${row.type} ${row.id}`,
      of: () => [selecttab.value, filter.pending],
      keepsRows: () => filter.applying,
      empty: () => filter.applying && toast('没有符合条件的任务'),
      refused: () => toast('查询失败'),
      failed: silently,
    },
  )
  /** How far the list is loaded anew when it shows again. */
  let wanted = 2 * pageSize
  let shownBefore = false

  /** What rows were asked by is chosen once they have come, also where the panel was closed meanwhile. */
  async function settle(came: Promise<boolean>): Promise<void> {
    const asked = filter.pending
    if (await came) filter.commit(asked)
  }

  function restart(): Promise<void> {
    return settle(list.reload())
  }

  async function load(): Promise<void> {
    void categories.load()
    await perm.load()
    if (!perm.data) return
    tabindex.value = mayPublish.value ? 2 : 0
    await restart()
  }

  function more(): Promise<boolean> {
    wanted = list.rows.length + pageSize
    return list.more()
  }

  page.onShow(() => {
    if (shownBefore && perm.data) void settle(list.reloadTo(wanted))
    shownBefore = true
  })
  void load()

  return {
    perm,
    load,
    list,
    more,
    restart,
    mayPublish,
    tablist,
    tabindex,
    selecttab,
    typelist,
    filter,
    /** The row whose page is opened: so far the list is loaded anew afterwards. */
    remember: (index: number) => void (wanted = index + 1),

    showTab(index: number): void {
      tabindex.value = index
      void restart()
    },

    smallClick(index: number): void {
      smallIndex.value = index
      void restart()
    },

    async applyFilter(): Promise<void> {
      filter.applying = true
      await restart()
      filter.applying = false
    },

    add(): void {
      wanted = 1
      if (isSolitaire(menuType)) void page.open(`${gathering}/creation/Createfeedback`, { type: menuType })
      else void page.open(`${gathering}/creation/addhomework`, { demoId: menuType })
    },

    openRow(row: TermRow, index: number): void {
      wanted = index + 1
      const given = { termId: row.id, listType: row.type }
      const form = `${gathering}/collection/statisticalResult` as const
      switch (selecttab.value) {
        case listKinds.open:
        case listKinds.ended:
          if (!isRunning(row.status)) return toast(termStates[Number(row.status)]?.closed)
          return void page.open(form, { ...given, type: 'add', isListJump: 1 })
        case listKinds.answered: {
          if (isSolitaire(row.type)) {
            const own = { identityId: userInfo?.id, userId: userInfo?.userId }
            return void page.open(form, { isListJump: 1, termId: row.id, listType: 1, ...own })
          }
          return void page.open(form, { isListJump: 1, commitId: row.commit?.id, ...given, user: 'student' })
        }
        case listKinds.published:
        case listKinds.ofSchool:
          return void page.open(`${gathering}/collection/submitCase`, { ...given, isteacher: 1 })
      }
    },
  }
}

/** What is marked in the panel, and what the rows in sight were asked by. */
function useFilter() {
  const filter = reactive({
    open: false,
    /** "确认" was tapped: the rows stay until there are others. */
    applying: false,
    pending: { type: 0, time: 0 },
    committed: { type: 0, time: 0 },

    clicktype(index: number) {
      filter.pending = { ...filter.pending, type: index }
    },
    clicktime(index: number) {
      filter.pending = { ...filter.pending, time: index }
    },
    commit(asked: typeof filter.pending) {
      filter.committed = asked
      filter.open = false
    },
  })

  watch(
    () => [filter.open, filter.committed],
    () => {
      if (!filter.open) filter.pending = filter.committed
    },
  )
  return filter
}
