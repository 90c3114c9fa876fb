import type { Id } from '@/common/types'
import type { HomeworkLevel } from './evaluation'

/** One child of a record, as its teacher marks it. */
export interface GradedStudent {
  studentId: Id
  studentName: string
  stuNo?: string | null
  /** 0 and 5 not handed in, 6 handed in late, 4 excellent; 1 to 3 are all the same here. */
  homeworkStatus: number | string
  levelName?: string | null
}

export const states = {
  missing: { text: '未提交', colour: '#ff4d4f', status: 0 },
  submitted: { text: '已提交', colour: '#0bc99d', status: 2 },
  late: { text: '补交', colour: '#f9a54d', status: 6 },
} as const

const letters = ['A+', 'A', 'A-', 'B+', 'B', 'B-', 'C+', 'C', 'C-', 'D+', 'D', 'D-']
const ungraded = '不评级'

export function stateOf({ homeworkStatus }: GradedStudent): (typeof states)[keyof typeof states] | undefined {
  const status = Number(homeworkStatus)
  if (status === 0 || status === 5) return states.missing
  if (status === 6) return states.late
  return status >= 1 && status <= 4 ? states.submitted : undefined
}

export function hasHandedIn(student: GradedStudent): boolean {
  const state = stateOf(student)
  return state === states.submitted || state === states.late
}

/** Owes the homework: not handed in, or sent back. */
export function owes({ homeworkStatus }: GradedStudent): boolean {
  return [0, 3, 5].includes(Number(homeworkStatus))
}

interface LevelGroup {
  title: string
  submitted: GradedStudent[]
  late: GradedStudent[]
}

/**
 * Whoever has handed in, by grade: the letters in their order, then the grades of the school's own, and
 * those without any at the end.
 */
export function groupByLevel(students: readonly GradedStudent[]): LevelGroup[] {
  const handedIn = students.filter(hasHandedIn)
  const given = handedIn.map(levelOf)
  const own = given.filter(title => title !== ungraded && !letters.includes(title))
  return [...letters, ...new Set(own), ungraded]
    .filter(title => given.includes(title))
    .map(title => {
      const members = handedIn.filter(student => levelOf(student) === title)
      return {
        title,
        submitted: members.filter(student => stateOf(student) === states.submitted),
        late: members.filter(student => stateOf(student) === states.late),
      }
    })
}

const levelOf = ({ levelName }: GradedStudent) => levelName || ungraded

/** A+, A and A- stand together. */
export function groupByLetter(levels: readonly HomeworkLevel[]): HomeworkLevel[][] {
  const groups = new Map<string, HomeworkLevel[]>()
  for (const level of levels) {
    const [letter = ''] = level.levelName
    groups.set(letter, [...(groups.get(letter) ?? []), level])
  }
  return [...groups.values()]
}
