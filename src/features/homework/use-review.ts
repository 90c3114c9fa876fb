import { computed, watch } from 'vue'
import { api } from '@/common/api/api'
import { succeeded } from '@/common/api/base-request'
import { tip } from '@/common/utils/tip'
import { askText } from '@/components/ask-text'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { drafts } from './use-reviewer-list'
import { loadWork, stateOf, states } from './work'

/** A teacher's verdict on one work. */
export function useReview(id: string) {
  const record = useRecord(() => loadWork(id))
  const draft = () =>
    drafts.get(id) ?? { level: record.data?.level ?? 0, comment: record.data?.comment ?? '' }
  const level = computed({
    get: () => draft().level,
    set: stars => drafts.set(id, { ...draft(), level: stars }),
  })
  const comment = computed({
    get: () => draft().comment,
    set: text => drafts.set(id, { ...draft(), comment: text }),
  })
  /** Why the work goes back, until the service has taken it. */
  let reason = ''

  // Judged meanwhile, here or by somebody else: there is no place for them any more.
  watch(
    () => record.data,
    work => work && stateOf(work) !== states.submitted && drafts.delete(id),
    { flush: 'sync' },
  )

  const judge = useOnce(async (homeworkStatus: number) => {
    if (!record.data || stateOf(record.data) === homeworkStatus) return
    const isRejection = homeworkStatus === states.rejected
    if (isRejection && !reason.trim()) return tip.error('请输入驳回理由')
    const data = {
      ids: [id],
      homeworkStatus,
      reason: isRejection ? reason : undefined,
      level: level.value || undefined,
      comment: comment.value || undefined,
    }
    const answer = await api.upadteStudentTaskStatus({ data, message: '批改中' })
    if (!succeeded(answer)) return tip.error(answer.msg)
    void tip.success('批改成功')
    drafts.delete(id)
    reason = ''
    await record.load()
  })

  /** Gives the text as it stood in the end, sent or not. */
  function reject(value = reason): Promise<string> {
    return askText({
      value,
      lines: 4,
      placeholder: '请输入驳回理由...',
      send(text) {
        if (record.data && stateOf(record.data) === states.rejected) return false
        reason = text
        // The dialog does not wait: it goes first.
        void judge.run(states.rejected)
      },
    })
  }

  void record.load()

  return { record, level, comment, judge, reject }
}
