import { computed, reactive, ref } from 'vue'
import { store } from '@/App/store'
import { listOf } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { useRecord } from '@/components/use-record'
import { trusteeshipApi } from './care'

/** The parent's children, one of whom the page is about. */
export function useFamily() {
  const answer = useRecord(() => listOf(trusteeshipApi.getStu()), tip.error)
  const children = computed(() => answer.data)
  const at = ref(0)
  const child = computed(() => children.value?.[at.value])

  async function load(): Promise<boolean> {
    // Later the parent has chosen, perhaps the first one on purpose.
    const isFirst = !children.value?.length
    if (!(await answer.load())) return false
    if (isFirst)
      at.value = children.value!.findIndex(({ userId }) => String(userId) === String(store.userInfo?.id))
    if (!child.value) at.value = 0
    return true
  }

  return reactive({ children, at, child, failed: computed(() => Boolean(answer.problem)), load })
}

export type Family = ReturnType<typeof useFamily>
