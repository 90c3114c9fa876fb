import { type Ref, ref } from 'vue'
import { usePage } from '@/platform/screen'

/** Where a section comes to stand, below the tabs. */
const fromTop = 90

/** Tabs that lead to the parts of `root`, one each. Scrolling by hand leaves the tabs alone. */
export function useSections(root: Readonly<Ref<HTMLElement | null>>) {
  const page = usePage()
  const chosen = ref(0)

  function show(index: number) {
    chosen.value = index
    const section = root.value?.children[index]
    const body = section?.closest('.page-body')
    if (!section || !body) return
    const top = section.getBoundingClientRect().top - body.getBoundingClientRect().top
    page.scrollTo(body.scrollTop + top - fromTop)
  }

  return { chosen, show }
}
