import { computed, ref } from 'vue'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { silently, usePagedList } from '@/components/paged-list/use-paged-list'
import { dataOf } from '@/common/utils/answers'
import { useRecord } from '@/components/use-record'
import { useRowFilter } from '@/components/use-row-filter'
import { toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import type { ClockCategoryItem } from './clock-tasks'

interface Template {
  id: Id
  title: string
  content: string
}

/** What a teacher may begin a task with: the templates of one category at a time. */
export function useTemplates() {
  const page = usePage()
  const categories = useRecord(() => dataOf(api.clockClassList<ClockCategoryItem[]>({})), silently)
  const tabindex = ref(0)
  const category = computed(() => categories.data?.[tabindex.value])

  const templates = usePagedList<Template>(
    () => api.getClassModelList({ data: { id: category.value?.id } }),
    {
      size: Infinity,
      of: () => category.value?.id,
      empty: silently,
      refused: silently,
      failed: silently,
    },
  )
  const filter = useRowFilter(
    () => templates.rows,
    ({ title }) => title,
    () => toast('没有数据'),
  )

  async function load(): Promise<void> {
    await categories.load()
    if (!category.value) tabindex.value = 0
    if (category.value) await templates.reload()
  }

  page.onShow(load)

  return {
    categories,
    load,
    tabindex,
    category,
    filter,
    templates,
    showTab(index: number) {
      tabindex.value = index
      void templates.reload()
    },
  }
}
