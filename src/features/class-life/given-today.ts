import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { answerTo, quietly } from '@/common/utils/answers'
import { surelyNew } from '@/common/utils/surely-new'
import { useLatest } from '@/components/use-latest'
import type { CommentType } from './comments'

/** What a teacher has said today, and can still take back. */
export interface GivenToday {
  id: Id
  assessmentType: number
  score: number | string
  className: string
  identityName?: string
  /** Where there is no other name: a group's. */
  userName?: string
  assessmentName: string
  createTime: string
  fileUrl?: string | null
}

/** Newest first. */
export function askGivenToday(classId: Id | undefined, page = 1, message?: string) {
  return api.revokePersonalScoreList<GivenToday[]>({ data: { page, pageNum: 20, classId }, message })
}

export interface Given {
  /** Children, or a group. */
  names: string[]
  types: CommentType[]
}

/**
 * Points arrive once, also where no answer comes: then the teacher's day tells whether they stand there.
 * `look` sees what it holds before, while the teacher is still choosing.
 */
export function useGiving(classId: () => Id | undefined) {
  const latest = useLatest()
  let known: Set<Id> | undefined

  async function look(): Promise<void> {
    known = undefined
    const answer = await latest(quietly(askGivenToday(classId())))
    if (answer) known = new Set(answer.data?.map(({ id }) => id))
  }

  const give = surelyNew(({ names, types }: Given) => {
    const before = known
    return async (): Promise<unknown> => {
      if (!before) return undefined
      const { data } = await answerTo(askGivenToday(classId()))
      const fresh = data?.filter(
        ({ id, identityName, userName }) => !before.has(id) && names.includes(identityName || userName || ''),
      )
      const stands = (type: CommentType) => fresh?.some(one => one.assessmentName === type.assessmentName)
      return types.every(stands) || undefined
    }
  })

  return { look, give }
}
