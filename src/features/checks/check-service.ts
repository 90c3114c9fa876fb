import { api } from '@/common/api/api'
import { strange } from '@/common/api/as-agreed'
import type { Id } from '@/common/types'
import { answerTo, attempt, dataOf, reasonOf, told } from '@/common/utils/answers'
import { today } from '@/common/utils/dates'
import { tip } from '@/common/utils/tip'
import { covered } from '@/platform/overlay'
import { draftOf, readDraft } from './check-draft'
import { type CheckLists, type CheckRecord, listsOf } from './check-lists'

interface Answered {
  title: string
  className: string
  data?: CheckRecord | null
}

interface CurrentCheck extends Answered {
  /** 0: not reported yet. */
  type: number
  /** 0 in the morning, else at noon. */
  am_pm: number
}

interface EarlierCheck extends Answered {
  /** 1: it is the current one. */
  snTimeType: number
}

/** A check as the service has it, together with its draft. */
export interface Check {
  /** `due`: still to be reported. `reported`: can be corrected. `earlier`: only read. */
  state: 'due' | 'reported' | 'earlier'
  title: string
  className: string
  isNoon: boolean
  record: CheckRecord
  lists: CheckLists
  /** The half day of the phone at which it was loaded. */
  halfDay: string
  /** Why its draft did not come. */
  draftProblem?: string
}

/** Where checks come from, and where their drafts are kept. `whose` goes along with every call. */
export function checkService(whose: Record<string, Id | undefined>) {
  async function selToday(): Promise<Check> {
    const current = await dataOf(api.selToday<CurrentCheck>({ data: whose, message: '查询中' }))
    const { type, am_pm, title, className } = current
    const record = recordIn(current)
    const state = Number(type) === 0 ? 'due' : 'reported'
    const isNoon = Number(am_pm) !== 0
    const check: Check = {
      state,
      title,
      className,
      isNoon,
      record,
      lists: listsOf(record),
      halfDay: halfDay(),
    }
    if (state !== 'due') return check
    try {
      return { ...check, lists: (await getSessions(check, '查询中')) ?? check.lists }
    } catch (problem) {
      const { text, why } = reasonOf(problem)
      if (why === 'interrupted') throw problem
      return { ...check, draftProblem: text }
    }
  }

  async function selInspectDetail(id: Id): Promise<Check> {
    const data = { id, ...whose }
    const earlier = await dataOf(api.selInspectDetail<EarlierCheck>({ data, message: '查询中' }))
    const current = Number(earlier.snTimeType) === 1 ? await attempt(selToday(), tip.error) : undefined
    // It can be corrected while its time lasts.
    if (current?.state === 'reported') return current
    const { title, className } = earlier
    const record = recordIn(earlier)
    const lists = listsOf(record, record.studentNotList)
    return { state: 'earlier', title, className, isNoon: false, record, lists, halfDay: halfDay() }
  }

  /** As the teacher left it; nothing where nobody has begun. */
  async function getSessions(check: Check, message?: string): Promise<CheckLists | undefined> {
    const answer = await answerTo(api.getSessions<string | null>({ data: whose, message }))
    return readDraft(answer.data, nameOf(check), check.record)
  }

  async function isReported(): Promise<boolean> {
    const { type } = await dataOf(api.selToday<CurrentCheck>({ data: whose }))
    return Number(type) !== 0
  }

  /** Says so, and nobody has to wait for it. */
  function setSessions(check: Check, lists: CheckLists) {
    const result = draftOf(nameOf(check), check.record, lists)
    return covered('缓存中', told(api.setSessions({ data: { ...whose, result } }), tip.error), false)
  }

  return { selToday, selInspectDetail, getSessions, isReported, setSessions }
}

function recordIn({ data }: Answered): CheckRecord {
  if (data) return data
  throw strange.msg
}

/** The check changes at noon, and with the day. */
export const halfDay = () => `${today()} ${new Date().getHours() < 12 ? 0 : 1}`

/** Tells the drafts of two checks apart. */
const nameOf = ({ halfDay, isNoon }: Check) => `${halfDay.slice(0, 10)} ${Number(isNoon)}`
