import type { Id } from '@/common/types'
import type { Counter } from '@/components/CounterCard.vue'

/** What was counted about a group, one of its members or all groups together. */
export interface ClockCountItem {
  /** A group's. */
  id?: Id
  title?: string | null
  teacherName?: string | null
  countPeople?: number
  leavePeople?: number
  shouldArrivePeople?: number
  beLatePeople?: number
  actualArrivePeople?: number
  didNotPeople?: number
  /** Percent. */
  attendance?: number | string
}

/** As the page of those behind a figure knows them. */
export const teamStates = { leave: 1, late: 2, absent: 3 } as const

export const rateOf = ({ attendance }: ClockCountItem) => `${attendance ?? 0}%`

/** Three over three; `open` gets the state that was tapped. */
export function teamCounters(count: ClockCountItem, open?: (state: number) => unknown): Counter[] {
  const opens = (state: number) => open && (() => open(state))
  return [
    count.teacherName
      ? { label: '出勤率', figure: rateOf(count) }
      : { label: '总人数', figure: count.countPeople },
    { label: '应到校(次)', figure: count.shouldArrivePeople },
    { label: '实到校(次)', figure: count.actualArrivePeople },
    { label: '请假(次)', figure: count.leavePeople, colour: '#0bc99d', open: opens(teamStates.leave) },
    { label: '迟到(次)', figure: count.beLatePeople, colour: '#f9a54d', open: opens(teamStates.late) },
    { label: '缺勤(次)', figure: count.didNotPeople, colour: '#ff4d4f', open: opens(teamStates.absent) },
  ]
}
