import { type Ref, shallowRef } from 'vue'
import { useEvery } from '@/components/use-every'

/** The time, told anew each second. */
export function useNow(): Readonly<Ref<Date>> {
  const now = shallowRef(new Date())
  useEvery(1000, () => (now.value = new Date()))
  return now
}
