import { reactive, ref } from 'vue'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { quietly } from '@/common/utils/answers'
import type { LeaveContent } from '@/components/leave-form/leave-form'
import { useLeaveForm } from '@/components/leave-form/use-leave-form'
import { useLatest } from '@/components/use-latest'
import type { CheckStudent, SickAnswers } from './check-lists'

interface LeaveModelData {
  id: Id
  leaveContentBeanList: LeaveContent[] | null
}

/** What the school wants to know of a sick child. `whose` goes along with the question for the form. */
export function useSickLeaveForm(whose: Record<string, Id | undefined>) {
  const form = useLeaveForm({ folder: 'leave', years: [-1, 1], presetEnd: true })
  const latest = useLatest()
  const open = ref(false)
  let modelId: Id

  /** Any student of the class will do. */
  async function load(student?: CheckStudent): Promise<void> {
    if (!student) return
    const data = { studentId: student.studentId, statusType: 2, ...whose }
    const call = api.inspectSelLeaveCommitModel<LeaveModelData | null>({ data, message: '加载中' })
    // Without an answer the open form offers to ask again.
    const answer = await quietly(latest(call))
    if (!answer?.data) return
    modelId = answer.data.id
    form.fill(answer.data.leaveContentBeanList ?? [])
  }

  /** Gives what was filled in and empties the form for the next students; says so when something is missing. */
  function take(): Omit<SickAnswers, 'studentId'> | undefined {
    const leaveResultList = form.contents.length ? form.results() : undefined
    if (!leaveResultList) return undefined
    form.clear()
    open.value = false
    return { modelId, leaveResultList }
  }

  return reactive({ form, open, load, take })
}
