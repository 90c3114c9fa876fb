import { computed, ref, watch } from 'vue'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { dataOf, silently } from '@/common/utils/answers'
import { spanStart, timeSpans } from '@/common/utils/month-span'
import { today } from '@/common/utils/dates'
import { tip } from '@/common/utils/tip'
import { type ShownList, usePagedList } from '@/components/paged-list/use-paged-list'
import { useRecord } from '@/components/use-record'
import { toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import type { ClockCategoryItem, ClockTaskItem } from './clock-tasks'

const size = 10

export type TaskList = ReturnType<typeof useTaskList>

/** The clock-in tasks of whoever is signed in. `secondTab` is what the tab beside "全部" asks for. */
export function useTaskList(secondTab: { text: string; type: number }) {
  const page = usePage()
  const tabIndex = ref(0)
  const filtering = ref(false)
  const spanIndex = ref(0)
  const known = useRecord(() => dataOf(api.clockClassList<ClockCategoryItem[]>({ message: '加载中' })), {
    refused: silently,
    failed: tip.error,
  })
  const categories = computed(() => (known.data ? [{ title: '全部' }, ...known.data] : []))
  const categoryIndex = ref(0)
  const search = ref('')

  function fields() {
    const { months } = timeSpans[spanIndex.value]!
    return {
      type: tabIndex.value && secondTab.type,
      ...(months && { startTime: spanStart(months, today()), endTime: today() }),
      modelClassId: categories.value[categoryIndex.value]?.id,
    }
  }

  /** What is chosen meanwhile counts from the next first page on. */
  let asked = fields()
  const list = usePagedList<ClockTaskItem, { data: ClockTaskItem[] }>(
    (number, refreshing) => {
      if (!refreshing) filtering.value = false
      if (number === 1) asked = fields()
      const data = { ...asked, page: number, pageNum: size }
      return api.getModelStoreList({ data, message: refreshing ? undefined : '查询中' })
    },
    {
      size,
      of: fields,
      take: ({ data }) => data,
      empty: () => toast('已到底啦~', { mask: true }),
      refused: silently,
    },
  )

  /** The service knows no search: pages go on coming until something is found. */
  const wanted = computed(() => search.value.trim())
  const foundRows = computed(() =>
    wanted.value ? list.rows.filter(({ title }) => (title ?? '').includes(wanted.value)) : list.rows,
  )
  const isSeeking = computed(() => list.state === 'more' && !foundRows.value.length)
  const found = computed<ShownList<ClockTaskItem>>(() => ({
    ...list,
    rows: foundRows.value,
    state: isSeeking.value ? 'loading' : list.state,
  }))
  watch(isSeeking, seeks => seeks && void list.fillWindow?.())

  page.onShow(list.reload)
  page.onReachBottom(list.more)

  return {
    list: found,
    reload: list.reload,
    /** One that is deleted: the others move up at once, and are asked for anew when its user has read so. */
    async remove(id: Id): Promise<void> {
      const index = list.rows.findIndex(task => task.id === id)
      if (index >= 0) list.remove(index)
      await page.pause(1500)
      await list.reloadTo(list.rows.length)
    },
    tabs: ['全部', secondTab.text],
    tabIndex,
    showTab(index: number) {
      tabIndex.value = index
      void list.reload()
    },
    filtering,
    isFiltered: computed(() => Boolean(spanIndex.value || categoryIndex.value || wanted.value)),
    categories,
    categoryIndex,
    loadCategories: known.load,
    search,
    spanIndex,
  }
}
