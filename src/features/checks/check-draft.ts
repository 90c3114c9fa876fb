import { readJson } from '@/common/utils/read-json'
import {
  candidates,
  type CheckLists,
  type CheckRecord,
  type CheckStudent,
  listsOf,
  redone,
  type SickAnswers,
} from './check-lists'

/** The unfinished check, as the service keeps it for the next visit. */
interface Draft {
  /** Which check it belongs to: "2027-03-04 0". */
  check?: string
  /** The check as it was known without the draft. */
  before?: CheckRecord
  centerList: CheckRecord
  notStudentList?: CheckStudent[]
  leaveCommitBeanMatter?: SickAnswers[]
}

export function draftOf(check: string, record: CheckRecord, lists: CheckLists): string {
  const { present, late, personal, sick, absent, answers } = lists
  const groups = record.studentLeaveList ?? []
  const draft: Draft = {
    check,
    before: record,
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

/**
 * What a draft has moved stays moved, everybody else stands as the check has them now. Nothing where there is no
 * draft, and of the draft of another check.
 */
export function readDraft(text: string | null, check: string, record: CheckRecord): CheckLists | undefined {
  const draft = readJson<Draft>(text ?? '')
  if (!draft?.centerList || (draft.check ?? check) !== check) return undefined
  const { before = record, centerList, notStudentList, leaveCommitBeanMatter } = draft
  const kept = listsOf(centerList, notStudentList ?? [], leaveCommitBeanMatter)
  return redone(listsOf(record), listsOf(before), kept)
}
