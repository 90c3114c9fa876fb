import { type Ref, ref } from 'vue'
import { Missing } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { followRecord, type LoadedRecord } from './use-record'
import { useUnsent } from './use-unsent'

interface HeldForm<F> {
  form: Ref<F>
  /** What stands there now is nobody's loss. */
  settle(): void
  /** For an action, before it saves: asks for what is held now, and ends it where there is something new to read. */
  check(): Promise<void>
}

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/**
 * A form for what the service holds, and others may change meanwhile: what nobody has touched here follows
 * them, and nothing is saved over what the user has not read.
 *
 *     const { form, check } = useHeldForm(group, newGroup(), readGroup, () => '刚被他人修改，请核对后再保存')
 *     await check()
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

  async function check(): Promise<void> {
    const held = await record.now()
    if (!isNew) return
    isNew = false
    throw new Missing(news(held), 'refused', tip.showNoneMessage)
  }

  return { form, settle: unsent.settle, check }
}
