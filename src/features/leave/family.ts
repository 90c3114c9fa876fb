import { api } from '@/common/api/api'
import { teacherLeaveApi } from '@/common/api/teacher-leave-api'
import type { Id } from '@/common/types'
import { dataOf, Missing, noData } from '@/common/utils/answers'
import type { LeaveContent } from '@/components/leave-form/leave-form'
import type { FlowPerson, FlowStep } from './flow'

/** A form and the way that it takes once it is filed, the same for students and staff. */
export interface LeaveModel {
  id: Id
  contents: LeaveContent[]
  steps: FlowStep[]
}

interface StudentModelData {
  id: Id
  leaveContentBeanList?: LeaveContent[]
  approver?: FlowPerson[]
  listCc?: FlowPerson[]
}

interface StaffModelData {
  model?: { id: Id; teacherLeaveContentBeanList?: LeaveContent[] | null }
  one?: FlowPerson[]
  two?: FlowPerson[]
  cc?: FlowPerson[]
}

const decides = (label: string, people: FlowPerson[] = []): FlowStep => ({ label, kind: 'decide', people })
const getsCopy = (people: FlowPerson[] = []): FlowStep => ({ label: '抄送人', kind: 'copy', people })

/** Leave of students: filed by parents, or by a teacher for one student. */
export const studentLeave = {
  folder: 'leave',
  calls: api,
  modelOf({ id, leaveContentBeanList = [], approver, listCc }: StudentModelData): LeaveModel | undefined {
    const steps =
      approver?.length || listCc?.length ? [decides('直接审批人', approver), getsCopy(listCc)] : []
    return { id, contents: leaveContentBeanList, steps }
  },
} as const

/** Leave of staff, decided on one level or two. */
export const staffLeave = {
  folder: 'teacherLeave',
  calls: teacherLeaveApi,
  modelOf({ model, one, two, cc }: StaffModelData): LeaveModel | undefined {
    const steps = [decides('第一级审批', one), decides('第二级审批', two), getsCopy(cc)]
    return (
      model && {
        id: model.id,
        contents: model.teacherLeaveContentBeanList ?? [],
        steps: steps.filter(({ people }) => people.length),
      }
    )
  },
} as const

export type LeaveFamily = typeof studentLeave | typeof staffLeave

/** The service also writes null where it has nothing to say. */
export function withoutNulls<T extends object>(record: T): T {
  return Object.fromEntries(Object.entries(record).filter(([, value]) => value !== null)) as T
}

/** Asks for a form. Rejects with the reason why there is none. */
export async function loadModel(family: LeaveFamily, type: Id, studentId?: Id): Promise<LeaveModel> {
  const options = { data: { type, studentId }, message: '加载中' }
  const call = family.calls.SelLeaveCommitModel<StudentModelData & StaffModelData>(options)
  const model = family.modelOf(withoutNulls(await dataOf(call)))
  if (!model) throw new Missing(noData, 'failed')
  return model
}
