import { api, type ApiResponse } from '@/common/api/api'
import type { Id } from '@/common/types'
import { attempt, isUnheard, listOf, silently } from '@/common/utils/answers'
import { surely } from '@/common/utils/surely'
import { covered } from '@/platform/overlay'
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
  /** As the page shows them: with other points, the same comment is not a second try any more. */
  whom: unknown
  /** Children, or a group. */
  names: string[]
  types: CommentType[]
}

/** What the day held before comments that may have arrived: whoever leaves and comes back tries them again. */
const doubtful = new Map<string, Set<Id> | undefined>()

/**
 * Points arrive once, also where no answer comes: then the teacher's day tells whether they stand there.
 * `look` sees what it holds before, while the teacher is still choosing.
 */
export function useGiving(classId: () => Id | undefined) {
  let seen: Promise<Set<Id> | undefined> | undefined

  async function idsOfToday(): Promise<Set<Id>> {
    return new Set((await listOf(askGivenToday(classId()))).map(({ id }) => id))
  }

  function look(): void {
    seen = attempt(idsOfToday(), silently)
  }

  /** Afterwards nobody could tell it from what stood there. A day that can't be read keeps no point back. */
  async function seenBefore(): Promise<Set<Id> | undefined> {
    return (await seen) ?? attempt(idsOfToday(), silently)
  }

  async function give(given: Given, write: () => Promise<ApiResponse>): Promise<ApiResponse> {
    const { names, types } = given
    const key = JSON.stringify(given)
    const before = doubtful.has(key) ? doubtful.get(key) : await covered('点评中', seenBefore())
    const once = surely(
      async (): Promise<unknown> => {
        const fresh = (await listOf(askGivenToday(classId()))).filter(
          ({ id, identityName, userName }) =>
            before?.has(id) === false && names.includes(identityName || userName || ''),
        )
        const stands = (type: CommentType) => fresh.some(one => one.assessmentName === type.assessmentName)
        return types.every(stands) || undefined
      },
      doubtful.has(key) ? given : undefined,
    )
    try {
      const answer = await once(write, given)
      doubtful.delete(key)
      return answer
    } catch (problem) {
      if (isUnheard(problem)) doubtful.set(key, before)
      throw problem
    }
  }

  return { look, give }
}
