import { rowsOf } from '@/common/api/as-agreed'
import type { Id } from '@/common/types'
import type { LeaveResult } from '@/components/leave-form/leave-form'

/**
 * Who is where at a morning or noon check: the lists of a class, and the moves between them. Nothing here
 * changes the lists that it is given.
 */

export interface CheckStudent {
  studentId: Id
  userName: string
}

/** The sick-leave form of one student, as it was filled in. */
export interface SickAnswers {
  modelId: Id
  studentId: Id
  leaveResultList: LeaveResult[]
}

interface LeaveGroup {
  modelName: string
  modelList: CheckStudent[] | null
  /** What is known of these leaves, a line each. */
  LeaveList?: string[] | null
}

/** A check as the service keeps it. */
export interface CheckRecord {
  countList?: { studentNum: number } | null
  /** The present, those among them who came late included. */
  studentRealisticToList: CheckStudent[] | null
  studentBeLateList: CheckStudent[] | null
  /** Personal leave first, then sick leave. */
  studentLeaveList: LeaveGroup[] | null
  /** The absent of the current check, once it has been reported. */
  studentIsList?: CheckStudent[] | null
  /** The absent of an earlier check. */
  studentNotList?: CheckStudent[] | null
  studentLeaveListNUm?: number
}

const standingNames = { present: '实到', late: '迟到', personal: '事假', sick: '病假', absent: '缺勤' }
export type Standing = keyof typeof standingNames
const standings = Object.keys(standingNames) as Standing[]

export type CheckLists = Readonly<Record<Standing, readonly CheckStudent[]>> & {
  /** Of students on sick leave only. */
  readonly answers: readonly SickAnswers[]
}

/** What a student stops being. Who came late may be present all the same. */
const endedBy: Record<Standing, readonly Standing[]> = {
  present: ['late', 'personal', 'sick', 'absent'],
  late: ['personal', 'sick', 'absent'],
  personal: ['present', 'late', 'sick', 'absent'],
  sick: ['present', 'late', 'personal', 'absent'],
  absent: ['present', 'late', 'personal', 'sick'],
}

export function moved(lists: CheckLists, students: readonly CheckStudent[], to: Standing): CheckLists {
  const next = { ...lists, [to]: unique([...lists[to], ...students]) }
  for (const standing of endedBy[to]) next[standing] = without(next[standing], students)
  return { ...next, answers: lists.answers.filter(({ studentId }) => holds(next.sick, studentId)) }
}

/** Whoever doesn't stand where they stood. */
export function movedBetween(before: CheckLists, after: CheckLists): CheckStudent[] {
  const everybody = unique(standings.flatMap(standing => [...after[standing], ...before[standing]]))
  return everybody.filter(one => String(standingsOf(before, one)) !== String(standingsOf(after, one)))
}

/** The order of the names tells nothing. */
export function areSame(one: CheckLists, other: CheckLists): boolean {
  return !movedBetween(one, other).length && JSON.stringify(one.answers) === JSON.stringify(other.answers)
}

/** Where somebody else has put students since `before`, in words, unless they were `seen` there. */
export function newsIn(newer: CheckLists, before: CheckLists, seen: CheckLists): string {
  const news = movedBetween(before, newer).filter(
    one => String(standingsOf(newer, one)) !== String(standingsOf(seen, one)),
  )
  const words = news.slice(0, 3).map(one => {
    const names = standingsOf(newer, one).map(standing => standingNames[standing])
    return `${one.userName}：${names.at(-1) ?? '已移出'}`
  })
  return words.join('，') + (news.length > 3 ? `等${news.length}人` : '')
}

/** Does on newer lists what somebody has done since `before`. Who has left the class stays away. */
export function redone(newer: CheckLists, before: CheckLists, after: CheckLists): CheckLists {
  const own = movedBetween(before, after).filter(student => standingsOf(newer, student).length)
  const next = { ...newer }
  for (const to of standings)
    next[to] = [...without(newer[to], own), ...own.filter(({ studentId }) => holds(after[to], studentId))]
  const answers = next.sick.flatMap(({ studentId }) => {
    const [now, known, own] = [newer, before, after].map(lists =>
      lists.answers.find(one => String(one.studentId) === String(studentId)),
    )
    const isAsKnown = JSON.stringify(now) === JSON.stringify(known)
    return (isAsKnown ? (own ?? now) : now) ?? []
  })
  return { ...next, answers }
}

/** All of them get the same answers. */
export function onSickLeave(
  lists: CheckLists,
  students: readonly CheckStudent[],
  answers: Omit<SickAnswers, 'studentId'>,
): CheckLists {
  const next = moved(lists, students, 'sick')
  return {
    ...next,
    answers: [...next.answers, ...students.map(({ studentId }) => ({ ...answers, studentId }))],
  }
}

/** Whoever can still be put there: the present first. */
export function candidates(lists: CheckLists, to: 'personal' | 'sick' | 'late'): CheckStudent[] {
  const { present, late, absent, personal, sick } = lists
  const everybody = unique([...present, ...late, ...absent, ...personal, ...sick])
  return without(everybody, to === 'late' ? late : [...personal, ...sick])
}

export function listsOf(
  record: CheckRecord,
  absent = record.studentIsList,
  answers: SickAnswers[] = [],
): CheckLists {
  const [personal, sick] = rowsOf(record.studentLeaveList)
  return {
    present: unique(rowsOf(record.studentRealisticToList)),
    late: unique(rowsOf(record.studentBeLateList)),
    personal: unique(rowsOf(personal?.modelList)),
    sick: unique(rowsOf(sick?.modelList)),
    absent: unique(rowsOf(absent)),
    answers,
  }
}

/** What a report sends; the service takes a missing list for an empty one. */
export function reportOf({ present, late, personal, sick, absent, answers }: CheckLists) {
  const ids = (students: readonly CheckStudent[]) =>
    students.map(({ studentId }) => studentId).join(',') || undefined
  return {
    isStudentIdList: ids(present),
    beLateStudentIdList: ids(late),
    // The two names say the opposite of what the service keeps under them.
    illnessStudentIdList: ids(personal),
    matterStudentIdList: ids(sick),
    notStudentIdList: ids(absent),
    leaveCommitBeanMatter: answers.length ? JSON.stringify(answers) : undefined,
  }
}

/** What is known of a group's leaves, without the lines of those who have left it or got other answers. */
export function linesOf(
  group: LeaveGroup | undefined,
  students: readonly CheckStudent[],
  answers: readonly SickAnswers[] = [],
): string[] {
  const staying = without(students, answers)
  const gone = without(group?.modelList ?? [], staying)
  const names = (students: readonly CheckStudent[], line: string) =>
    Math.max(0, ...students.map(({ userName }) => (line.includes(userName) ? userName.length : 0)))
  // 李明 stands in a line about 李明轩 too.
  return (group?.LeaveList ?? []).filter(line => names(gone, line) <= names(staying, line))
}

function unique(students: readonly CheckStudent[]): CheckStudent[] {
  return [...new Map(students.map(student => [String(student.studentId), student])).values()]
}

function without(students: readonly CheckStudent[], others: readonly { studentId: Id }[]): CheckStudent[] {
  const gone = new Set(others.map(({ studentId }) => String(studentId)))
  return students.filter(({ studentId }) => !gone.has(String(studentId)))
}

function standingsOf(lists: CheckLists, { studentId }: CheckStudent): Standing[] {
  return standings.filter(standing => holds(lists[standing], studentId))
}

function holds(students: readonly CheckStudent[], id: Id): boolean {
  return students.some(({ studentId }) => String(studentId) === String(id))
}
