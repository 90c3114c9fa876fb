import type { SchoolClass, Student, Subject } from '../records/types'

/** 0 levels, 1 points, 2 stars. */
export type Grading = 0 | 1 | 2

export const levels = ['A', 'B', 'C', 'D', 'E'] as const
export type Level = (typeof levels)[number]

export interface Mark {
  score: number
  /** As the teacher gave it. */
  rank: Level
  comment?: string
}

/** What one class wrote in one subject. Whoever has no mark was not there. */
export interface Paper extends Subject {
  detailId: number
  grading: Grading
  maxScore: number
  marks: Map<Student, Mark>
}

/** An exam as one class sat it. Other classes of the grade have their own, with the same `round`. */
export interface Exam {
  id: number
  round: string
  title: string
  grading: Grading
  class: SchoolClass
  /** Who was in the class then. */
  students: Student[]
  papers: Paper[]
  /** For the exam as a whole, where it is graded by levels. */
  ranks: Map<Student, Level>
  /** Families read the child's place in the class too. */
  tellsPlace: boolean
  createByName: string
  /** "2026-09-01 16:30" */
  createTime: string
}

/** Each fifth of the full marks is a level. */
export function levelOf(share: number): Level {
  return levels[Math.min(Math.max(4 - Math.floor(share * 5), 0), 4)]!
}

/** Only what is graded as the whole exam is adds up. */
export function countedPapers({ grading, papers }: Exam): Paper[] {
  return papers.filter(paper => paper.grading === grading)
}

/** What everybody reached who wrote all of these papers: a sum of fewer would look like a bad one. */
export function totals(papers: Paper[]): Map<Student, number> {
  const [first, ...others] = papers
  const sums = new Map<Student, number>()
  for (const [student, { score }] of first?.marks ?? []) {
    const rest = others.map(({ marks }) => marks.get(student)?.score)
    if (!rest.includes(undefined))
      sums.set(
        student,
        rest.reduce<number>((sum, one) => sum + one!, score),
      )
  }
  return sums
}

export function fullMarks(papers: Paper[]): number {
  return papers.reduce((sum, { maxScore }) => sum + maxScore, 0)
}

export function average(scores: number[]): number {
  return scores.reduce((sum, score) => sum + score, 0) / (scores.length || 1)
}

export function median(scores: number[]): number {
  const sorted = [...scores].sort((a, b) => a - b)
  const middle = sorted.length / 2
  return average(sorted.slice(Math.ceil(middle) - 1, Math.floor(middle) + 1))
}

/** 1 is the best; equals share a place. */
export function placeOf(score: number, scores: number[]): number {
  return 1 + scores.filter(other => other > score).length
}

/** To one decimal place. */
export function rounded(value: number): number {
  return Math.round(value * 10) / 10
}

/** The papers of another exam that can be compared with these, if it has them all. */
export function alike(papers: Paper[], { papers: others }: Exam): Paper[] | undefined {
  const found = papers.map(({ subjectId, maxScore }) =>
    others.find(other => other.subjectId === subjectId && other.maxScore === maxScore),
  )
  return found.includes(undefined) ? undefined : (found as Paper[])
}

/** "2026-1" from September to January, "2026-2" afterwards. */
export function termOf(time: string): string {
  const [year = 0, month = 0] = time.split('-').map(Number)
  if (month === 1) return `${year - 1}-1`
  return `${year}-${month >= 9 ? 1 : 2}`
}
