import { computed, effectScope, reactive, ref, shallowRef, watch } from 'vue'
import { Missing, reasonOf, type Tell } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { usePage } from '@/platform/screen'
import type { ShownList } from './paged-list/use-paged-list'
import { useLatest } from './use-latest'
import { isSending } from './use-once'
import { useUpToDate } from './use-up-to-date'

export interface LoadedRecord<T> {
  readonly data: T | undefined
  /** Why there is none; `<RecordView>` says so in its place. */
  readonly problem: string | undefined
  /** The service has answered, and said no. */
  readonly refused: boolean
  /** For pages: `true` when a new one came. Else its place says why, or another one is asked for by now. */
  load(): Promise<boolean>
  /** For an action that looks before it writes, also when its user leaves meanwhile: without an answer it ends. */
  now(): Promise<T>
  /** Rows out of it, for `<PagedList>`. */
  list<R>(rows: readonly R[] | null | undefined, keyOf: (row: R) => unknown): ShownList<R>
}

interface RecordOptions {
  /**
   * What is asked: `() => [day.value, classId.value]`. The former record stays in sight until the next is
   * there, but never under another one's name.
   */
  of?(): unknown
  /** The service said no; gets its text. Without it the record's place says so, and a toast when it is taken. */
  refused?: Tell
  /** As `refused`, for a call that failed on its way. */
  failed?: Tell
}

/** How long what was asked for before stays in sight: quick answers don't flicker. */
const patience = 300

/**
 * The one thing that a page, or a part of it, is about.
 *
 *     const slip = useRecord(() => dataOf(api.selectLeaveDesc<LeaveSlip>({ data: { id } })))
 *     void slip.load()
 *     <RecordView v-slot="{ data }" :record="slip">{{ data.reason }}</RecordView>
 *
 * It is also loaded anew where a write was refused or lost: `question` fills in nothing that a user may have
 * changed. A refresh that fails takes nothing away. But where the record itself is refused after such a write,
 * it is gone, and its place says so, unless something unsent stands on the page.
 */
export function useRecord<T>(
  question: () => Promise<T>,
  options: Tell | RecordOptions = {},
): LoadedRecord<T> {
  const {
    of = () => undefined,
    refused,
    failed = refused,
  } = typeof options === 'function' ? { refused: options } : options
  const page = usePage()
  const latest = useLatest()
  const data = shallowRef<T>()
  const missing = shallowRef<Missing>()
  const loading = ref(false)
  const source = useUpToDate(() => ask(true))
  let shownOf: string | undefined
  let keepFormer = () => {}
  /** For who waits while the user signs in again. */
  let goOn = (_came: boolean) => {}

  /** `unasked`: another word stands there, about what has just failed. */
  async function ask(unasked = false): Promise<boolean> {
    if (page.closed) return false
    if (!unasked) goOn(false)
    const wanted = JSON.stringify(of())
    const isOther = wanted !== shownOf
    source.begin()
    loading.value = true
    keepFormer()
    if (isOther) keepFormer = page.later(patience, () => (data.value = undefined))
    try {
      const answer = await latest(question())
      if (answer === undefined) return false
      take(answer, wanted)
      loading.value = false
      goOn(true)
      return true
    } catch (problem) {
      keepFormer()
      if (isOther) data.value = undefined
      const reason = reasonOf(problem)
      if (reason.why === 'interrupted') return untilBack(unasked)
      lack(reason, unasked)
      goOn(false)
      return false
    }
  }

  async function now(): Promise<T> {
    const wanted = JSON.stringify(of())
    const answer = await question()
    // The page may be about something else by now.
    if (wanted === JSON.stringify(of())) take(answer, wanted)
    return answer
  }

  function take(answer: T, wanted: string): void {
    keepFormer()
    data.value = answer
    shownOf = wanted
    missing.value = undefined
  }

  /** It is asked for again when its user is back, and the page goes on then. An action ends: nothing is sent unasked. */
  async function untilBack(unasked: boolean): Promise<boolean> {
    source.again()
    if (unasked || isSending(page)) return false
    return new Promise(settle => (goOn = settle))
  }

  function lack(reason: Missing, unasked: boolean): void {
    loading.value = false
    if (unasked && reason.why === 'refused' && !page.unsent) data.value = undefined
    if (data.value === undefined) missing.value = reason
    if (unasked) return
    const tell = reason.why === 'refused' ? refused : failed
    if (tell) tell(reason.text)
    else if (data.value !== undefined) tip.error(reason.text)
  }

  const state = computed(() => {
    if (missing.value && !loading.value) return 'failed'
    return loading.value || data.value === undefined ? 'loading' : 'end'
  })

  return reactive({
    data,
    problem: computed(() => missing.value?.text),
    refused: computed(() => missing.value?.why === 'refused'),
    load: () => ask(),
    now,
    list: <R>(rows: readonly R[] | null | undefined, keyOf: (row: R) => unknown): ShownList<R> => ({
      rows: [...(rows ?? [])],
      keyOf,
      state: state.value,
      reload: () => ask(),
      more: () => ask(),
    }),
  }) as LoadedRecord<T>
}

/**
 * Nobody is overruled unseen: for an action that writes only what follows from the record as the page shows it.
 * It ends with `why` where this part has changed meanwhile.
 *
 *     await checkUnchanged(work, ({ homeworkStatus }) => homeworkStatus, '作业状态已变化，请核对后再操作')
 */
export async function checkUnchanged<T>(
  record: LoadedRecord<T>,
  part: (whole: T) => unknown,
  why: string,
): Promise<void> {
  const seen = JSON.stringify(part(record.data!))
  if (JSON.stringify(part(await record.now())) !== seen) throw new Missing(why)
}

/** Hears of each record that comes, also when an action still looks after its page has gone. */
export function followRecord<T>(record: LoadedRecord<T>, take: (now: T, before?: T) => void): void {
  const data = () => record.data
  effectScope(true).run(() => watch(data, (now, before) => now && take(now, before), { flush: 'sync' }))
}
