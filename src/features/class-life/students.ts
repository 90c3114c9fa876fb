import type { Id } from '@/common/types'
import { initials } from '@/platform/text'

/** A child of the class, with its points in the chosen period. */
export interface ScoredStudent {
  identityId: Id
  classId: Id
  userName?: string | null
  avatar?: string | null
  stuNo?: Id | null
  /** All that it has ever got: the badge goes by it. */
  totalScore?: number | string
  personalScoreInfoList?: { assessmentType: number; score: number | string }[] | null
}

export interface LetterGroup<T> {
  letter: string
  students: T[]
}

/** Where those stand whose name begins with no letter. */
const others = '班'
const byName = new Intl.Collator('zh-CN')

export const nameOf = ({ userName }: Pick<ScoredStudent, 'userName'>) => userName?.trim() ?? ''

/** By the first letter of the name as it is read, the others first; within a letter by name. */
export async function byLetter<T extends Pick<ScoredStudent, 'userName'>>(
  students: readonly T[],
): Promise<LetterGroup<T>[]> {
  const letters = await Promise.all(
    students.map(async student => {
      const name = nameOf(student)
      const letter = name && (await initials(name)).charAt(0).toUpperCase()
      return /^[A-Z]$/.test(letter) ? letter : others
    }),
  )
  return [others, ...'ABCDEFGHIJKLMNOPQRSTUVWXYZ']
    .map(letter => ({ letter, students: students.filter((_, at) => letters[at] === letter) }))
    .filter(group => group.students.length)
    .map(group => ({
      ...group,
      students: group.students.sort((a, b) => byName.compare(nameOf(a), nameOf(b))),
    }))
}

export function pointsOf({ personalScoreInfoList }: ScoredStudent) {
  const of = (wanted: boolean) =>
    personalScoreInfoList?.find(({ assessmentType }) => (Number(assessmentType) === 1) === wanted)?.score ?? 0
  return { praise: of(true), improve: of(false) }
}
