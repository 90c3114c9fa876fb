import { type Ref, ref } from 'vue'
import { showSection } from '@/components/scroll-area/scroll'

/** Where a section comes to stand, below the tabs. */
const fromTop = 90

/** Tabs that lead to the parts of `root`, one each. Scrolling by hand leaves the tabs alone. */
export function useSections(root: Readonly<Ref<HTMLElement | null>>) {
  const chosen = ref(0)

  function show(index: number) {
    chosen.value = index
    showSection(root.value?.children[index] as HTMLElement | undefined, fromTop)
  }

  return { chosen, show }
}
