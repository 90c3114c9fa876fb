import { ref, watch } from 'vue'
import { api } from '@/common/api/api'
import { succeeded } from '@/common/api/base-request'
import { tip } from '@/common/utils/tip'
import { askText } from '@/components/ask-text'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { loadWork, stateOf, states } from './work'

/** A teacher's verdict on one work. */
export function useReview(id: string) {
  const record = useRecord(() => loadWork(id))
  const level = ref(0)
  const comment = ref('')
  let reason = ''
  /** What the record said when the teacher began. */
  let given = [0, '']

  watch(
    () => record.data,
    work => {
      if (!work) return
      const now = [work.level ?? 0, work.comment ?? ''] as [number, string]
      // A look at a picture reloads the work, and must not undo what was begun here.
      const untouched = level.value === given[0] && comment.value === given[1]
      if (untouched || stateOf(work) !== states.submitted) [level.value, comment.value] = now
      given = now
    },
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
    await record.load()
  })

  async function reject(): Promise<void> {
    reason = await askText({
      value: reason,
      lines: 4,
      placeholder: '请输入驳回理由...',
      send(text) {
        reason = text
        // The dialog does not wait: it goes first.
        void judge.run(states.rejected)
      },
    })
  }

  void record.load()

  return { record, level, comment, judge, reject }
}
