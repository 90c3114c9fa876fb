import { computed, type Ref, watch } from 'vue'
import { api } from '@/common/api/api'
import { sent } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { askText } from '@/components/ask-text'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { covered } from '@/platform/overlay'
import { type Draft, drafts } from './use-reviewer-list'
import { checkWork, loadWork, stateOf, states, type StudentWork } from './work'

/** A teacher's verdict on one work after the other. */
export function useReview(id: Ref<string | undefined>) {
  /** The word keeps nobody from stepping on to the next child. */
  const load = () => covered('加载中', loadWork(id.value), false)
  const record = useRecord(load, { of: () => id.value })
  const state = computed(() => record.data && stateOf(record.data))
  const given = (): Draft => ({
    level: record.data?.level ?? 0,
    comment: record.data?.comment ?? '',
    reason: '',
  })
  const draft = computed(() => (state.value === states.submitted && drafts.get(record.data?.id)) || given())
  /** Written here, but somebody else was quicker: there is no place for it any more. */
  const unsaid = computed(() => record.data && wordsLeft(record.data).join('\n'))

  function write(change: Partial<Draft>): void {
    if (!record.data || state.value !== states.submitted) return
    const next = { ...draft.value, ...change }
    if (JSON.stringify(next) === JSON.stringify(given())) drafts.delete(record.data.id)
    else drafts.set(record.data.id, next)
  }

  watch(
    () => record.data,
    work => work && stateOf(work) !== states.submitted && !unsaid.value && drafts.delete(work.id),
    { flush: 'sync' },
  )
  watch(id, record.load)
  void record.load()

  const judge = useOnce(async (homeworkStatus: number) => {
    const work = record.data
    // The next child's is on its way.
    if (!work || work.id !== id.value || stateOf(work) === homeworkStatus) return
    const { level, comment, reason } = draft.value
    const isRejection = homeworkStatus === states.rejected
    if (isRejection && !reason.trim()) return tip.error('请输入驳回理由')
    const data = {
      ids: [work.id],
      homeworkStatus,
      reason: isRejection ? reason : undefined,
      level: level || undefined,
      comment: comment || undefined,
    }
    await checkWork(record)
    await sent(api.upadteStudentTaskStatus({ data, message: '批改中' }))
    void tip.success('批改成功')
    drafts.delete(work.id)
    await record.load()
  })

  async function reject(): Promise<void> {
    const reason = await askText({
      value: draft.value.reason,
      lines: 4,
      placeholder: '请输入驳回理由...',
      send(text) {
        if (state.value === states.rejected) return false
        write({ reason: text })
        // The dialog does not wait: it goes first.
        void judge.run(states.rejected)
      },
    })
    write({ reason })
  }

  return {
    record,
    state,
    level: computed({ get: () => draft.value.level, set: level => write({ level }) }),
    unsaid,
    comment: computed({ get: () => draft.value.comment, set: comment => write({ comment }) }),
    judge,
    reject,
  }
}

/** Of a judged work's draft, what its verdict does not say. */
function wordsLeft(work: StudentWork): string[] {
  if (stateOf(work) === states.submitted) return []
  const { comment = '', reason = '' } = drafts.get(work.id) ?? {}
  return [comment, reason].filter(text => text.trim() && text !== work.comment && text !== work.reason)
}
