import { readJson } from '@/common/utils/read-json'
import {
  candidates,
  type CheckLists,
  type CheckRecord,
  type CheckStudent,
  listsOf,
  type SickAnswers,
} from './check-lists'

/** The unfinished check, as the service keeps it for the next visit. */
interface Draft {
  /** Which check it belongs to: "2027-03-04 0". */
  check?: string
  centerList: CheckRecord
  notStudentList?: CheckStudent[]
  leaveCommitBeanMatter?: SickAnswers[]
}

export function draftOf(check: string, record: CheckRecord, lists: CheckLists): string {
  const { present, late, personal, sick, absent, answers } = lists
  const groups = record.studentLeaveList ?? []
  const draft: Draft = {
    check,
    centerList: {
      ...record,
      studentRealisticToList: [...present],
      studentBeLateList: [...late],
      studentLeaveList: [personal, sick].map((students, at) => ({
        ...groups[at],
        modelName: groups[at]?.modelName ?? '',
        modelList: [...students],
      })),
    },
    notStudentList: [...absent],
    leaveCommitBeanMatter: [...answers],
  }
  // The rest of what a draft holds: it follows from the lists.
  return JSON.stringify({
    ...draft,
    studentToList: present,
    studentIsList: candidates(lists, 'personal'),
    allStudentBeLateSelectList: candidates(lists, 'late'),
    studentMatterLeave: sick.map(({ studentId }) => ({ studentId, sickList: {} })),
    studentLeaveListNUm: personal.length + sick.length,
    studentIllnessLeave: [],
    studentBeLateList: [],
    isStudentIdList: [],
    notStudentIdList: [],
  })
}

/** Nothing where there is no draft, and of the draft of another check. */
export function readDraft(text: string | null, check: string): CheckLists | undefined {
  const draft = readJson<Draft>(text ?? '')
  if (!draft?.centerList || (draft.check ?? check) !== check) return undefined
  return listsOf(draft.centerList, draft.notStudentList ?? [], draft.leaveCommitBeanMatter)
}
