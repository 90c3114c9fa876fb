import { nextTick, onMounted, type Ref, watch } from 'vue'

/** Scrolls a row sideways so that its chosen part stands in the middle. */
export function useInSight(row: Readonly<Ref<HTMLElement | null>>, chosen: () => number): void {
  async function show() {
    await nextTick()
    const part = row.value?.children[chosen()] as HTMLElement | undefined
    if (part) row.value!.scrollTo({ left: part.offsetLeft - (row.value!.clientWidth - part.clientWidth) / 2 })
  }

  onMounted(show)
  watch(chosen, show)
}
