/** How an exam or a subject is graded: 0 by levels, 1 by points, 2 by stars, as a number or its text. */
export type Grading = number | string | null | undefined

export const byLevels = (grading: Grading) => String(grading) === '0'
export const byPoints = (grading: Grading) => String(grading) === '1'
export const byStars = (grading: Grading) => String(grading) === '2'

/** Of whatever has a number. */
export const unitOf = (grading: Grading) => (byPoints(grading) ? '分' : '星')

/** "2024年第一学期", by the day on which an exam was published. */
export function termOf(createTime: string): string {
  const first = ['09', '10', '11', '12', '01'].includes(createTime.slice(5, 7))
  return `${createTime.slice(0, 4)}年${first ? '第一学期' : '第二学期'}`
}

/** "MM-DD", as the charts over time name their places. */
export const dayIn = (createTime: string) => createTime.slice(5, 10)
