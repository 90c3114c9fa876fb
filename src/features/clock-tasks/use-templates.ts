import { computed, ref } from 'vue'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { useWholeList } from '@/components/paged-list/use-paged-list'
import { dataOf, silently } from '@/common/utils/answers'
import { useRecord } from '@/components/use-record'
import { useSearch } from '@/components/use-search'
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

  const all = useWholeList<Template>(() => api.getClassModelList({ data: { id: category.value?.id } }), {
    of: () => category.value?.id,
    refused: silently,
    failed: silently,
  })
  const templates = useSearch(all, ({ title }) => title, { anew: true })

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
    templates,
    showTab(index: number) {
      tabindex.value = index
      void templates.reload()
    },
  }
}
