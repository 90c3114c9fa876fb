import { type Ref, ref } from 'vue'
import { tip } from '@/common/utils/tip'
import { followRecord, type LoadedRecord } from './use-record'
import { useUnsent } from './use-unsent'

interface HeldForm<F> {
  form: Ref<F>
  /** What stands there now is nobody's loss. */
  settle(): void
  /** Asks for what is held now. False where there is something new to read. */
  isAsSeen(): Promise<boolean>
}

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/**
 * A form for what the service holds, and others may change meanwhile: what nobody has touched here follows
 * them, and nothing is saved over what the user has not read.
 *
 *     const { form, isAsSeen } = useHeldForm(group, newGroup(), readGroup, () => '刚被他人修改，请核对后再保存')
 *     if (!(await isAsSeen())) return
 */
export function useHeldForm<T, F extends object>(
  record: LoadedRecord<T>,
  empty: F,
  read: (held: T) => F,
  /** Tells what is new. */
  news: (held: T) => string,
): HeldForm<F> {
  const form = ref(empty) as Ref<F>
  const unsent = useUnsent(() => form.value)
  /** As the service was known to have it. */
  let seen: F | undefined
  let isNew = false

  followRecord(record, data => {
    const isUntouched = !unsent.changed()
    const [before, own, held] = [seen ?? empty, form.value, read(data)]
    const names = Object.keys(held) as (keyof F)[]
    isNew ||= names.some(name => seen && !isSame(held[name], seen[name]) && !isSame(held[name], own[name]))
    const changed = names.filter(name => !isSame(own[name], before[name]))
    form.value = { ...held, ...Object.fromEntries(changed.map(name => [name, own[name]])) }
    seen = held
    if (isUntouched) unsent.settle()
  })

  async function isAsSeen(): Promise<boolean> {
    const held = await record.now()
    if (!isNew) return true
    tip.showNoneMessage(news(held))
    isNew = false
    return false
  }

  return { form, settle: unsent.settle, isAsSeen }
}
