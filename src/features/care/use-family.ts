import { computed, reactive, ref, shallowRef } from 'vue'
import { store } from '@/App/store'
import { listOf } from '@/common/api/api'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import { useLatest } from '@/components/use-latest'
import { type CareChild, trusteeshipApi } from './care'

/** The parent's children, one of whom the page is about. */
export function useFamily() {
  const latest = useLatest()
  const children = shallowRef<CareChild[]>()
  const at = ref(0)
  const failed = ref(false)
  const child = computed(() => children.value?.[at.value])

  async function load(): Promise<boolean> {
    const answer = await told(latest(trusteeshipApi.getStu()), text => {
      failed.value = !children.value
      tip.error(text)
    })
    const loaded = listOf(answer)
    if (!answer || !loaded) return false
    failed.value = false
    // Only at first: later the parent has chosen, perhaps the first one on purpose.
    if (!children.value?.length)
      at.value = loaded.findIndex(({ userId }) => String(userId) === String(store.userInfo?.id))
    children.value = loaded
    if (!child.value) at.value = 0
    return true
  }

  return reactive({ children, at, child, failed, load })
}

export type Family = ReturnType<typeof useFamily>
