import type { GotoPageRecord } from '@/common/api/base-request'
import type { Id } from '@/common/types'
import { emptyInstance, instancesOf, type VlItem } from './answers'
import { type FillItem, gathering, type GatherAnswer } from './records'

export interface RecipientRow {
  userName: string
  identityId: Id
  /** Once the person has answered. */
  commitId?: Id
  /** 1 the publisher has read it, 0 not. */
  readStatus?: Id
  /** 0 while the answer stands; then it was sent back. */
  status?: Id
}

interface Counts {
  needCommit: Id
  alreadyCommit: Id
}

interface TrackedClass extends Counts {
  classId: Id
  gradeName: string
  className: string
  classNum: Id
  isShowClassName?: Id
  commit?: RecipientRow[]
}

export interface TrackedGrade extends Counts {
  gradeNum: Id
  classes: TrackedClass[]
}

export interface SubmissionStatus extends Counts {
  noCall?: Id
  classMap?: { id: Id; className: string }[]
  students?: TrackedGrade[]
  teachers?: (Counts & { teacher?: RecipientRow[] })[]
}

type Given = Partial<Record<'isShare' | 'termId' | 'listType', string>>

/** Leads back to the page of a task after the next sign-in. */
export function trackingRecord({ isShare, termId, listType }: Given, asPublisher: boolean): GotoPageRecord {
  return {
    path: `${gathering}/collection/submitCase`,
    data: { isShare, termId, listType, isteacher: asPublisher ? 1 : 0 },
  }
}

/** One class with its people, or the figures of all grades; the staff are always there. */
export interface Recipients {
  rows: RecipientRow[]
  grades: TrackedGrade[]
  /** Whose people these are. */
  classId?: Id
}

export function recipientsIn({ students, teachers }: SubmissionStatus): Recipients {
  const [first] = students?.[0]?.classes ?? []
  return {
    rows: [...(first?.commit ?? []), ...(teachers?.[0]?.teacher ?? [])],
    grades: first?.commit ? [] : (students ?? []),
    classId: first?.commit && first.classId,
  }
}

/** An answer that was sent back is owed again. */
export const isSentBack = ({ status }: RecipientRow) => Number(status ?? 0) !== 0

export function classNameOf({ isShowClassName, gradeName, classNum, className }: TrackedClass): string {
  return Number(isShowClassName) === 0 ? className : `${gradeName}(${classNum})班`
}

/**
 * In which order answers are reviewed: the tapped one, those that were sent back, then the others. One that
 * was sent back itself keeps its place among its like.
 */
export function reviewSequence(rows: readonly RecipientRow[], tapped: RecipientRow): RecipientRow[] {
  const stands = (row: RecipientRow) => !isSentBack(row)
  const answered = rows.filter(({ commitId }) => commitId)
  return [
    ...(stands(tapped) ? [tapped] : []),
    ...answered.filter(row => !stands(row)),
    ...answered.filter(row => stands(row) && row !== tapped),
  ]
}

/** All answers of one person, as `commitDetail` has them. */
export interface PersonAnswers {
  userName: string
  cimmitData: (GatherAnswer & { createTime: string })[]
}

interface AnsweredQuestion {
  question: FillItem
  /** None for a question that is not in the form. */
  vList: VlItem[]
}

export interface PersonView {
  userName: string
  createTime: string
  answers: AnsweredQuestion[]
}

export interface QuestionView {
  question: FillItem
  rows: { userName: string; vList: VlItem[] }[]
}

export function viewsOfPersons(
  questions: readonly FillItem[],
  persons: readonly PersonAnswers[],
  joiner: string,
): PersonView[] {
  return persons.map(({ userName, cimmitData }) => ({
    userName,
    createTime: cimmitData[0]?.createTime ?? '',
    answers: cimmitData.flatMap(answer => {
      const question = questions.find(({ number }) => Number(number) === Number(answer.number))
      if (!question) return []
      const vList = isGiven(answer)
        ? instancesOf(question, answer, joiner)
        : [{ ...emptyInstance(question), submitData: null }]
      return [{ question, vList }]
    }),
  }))
}

/** Every question of the form, whoever has answered it. */
export function viewsOfQuestions(
  questions: readonly FillItem[],
  persons: readonly PersonAnswers[],
  joiner: string,
): QuestionView[] {
  return questions.map(question => ({
    question,
    rows: persons.map(({ userName, cimmitData }) => {
      const answer = cimmitData.find(({ number }) => Number(number) === Number(question.number))
      return { userName, vList: answer && isGiven(answer) ? instancesOf(question, answer, joiner) : [] }
    }),
  }))
}

function isGiven({ value }: GatherAnswer): boolean {
  return value !== null && value !== undefined
}
