import type { Id } from '@/common/types'
import type { Counter } from '@/components/CounterCard.vue'
import { type Period, shortDay } from '@/components/periods/periods'

/** 0 absent, 1 as it should be, 2 late, 3 left early, 4 on leave. */
export type SignState = number | string | null | undefined

export interface StaffDay {
  userName?: string
  morningStartTime?: string | null
  morningStartTemperature?: string | number | null
  afternoonEndTime?: string | null
  state1?: SignState
}

/** What was counted about a group of the staff, or about one of them. */
export interface StaffCount {
  gradeName?: string | null
  gradeNum?: Id | null
  num?: number
  personCode?: string
  userName?: string
  attendanceRate?: number | string
  shouldArrive?: number
  arrivePeople?: number
  leaveEarly?: number
  late?: number
  leave?: number
  notSignPeople?: number
}

/** The time of the figures, as requests and the pages behind them take it. */
export interface StaffSpan {
  start_time: string
  end_time: string
}

const labels = ['缺勤', '正常', '迟到', '早退']

export function stateLabel(state: SignState): string {
  return labels[Number(state ?? 0)] ?? '请假'
}

/** Everybody, who has signed in, who has not. Whoever left early is only among everybody. */
export function sortSignIns(days: StaffDay[]): StaffDay[][] {
  const isIn =
    (...states: number[]) =>
    (day: StaffDay) =>
      states.includes(Number(day.state1 ?? 0))
  return [days, days.filter(isIn(1, 2)), days.filter(day => !isIn(1, 2, 3)(day))]
}

export function staffCountersOf(count: StaffCount, open?: (state: number) => unknown): Counter[] {
  const opens = (state: number) => open && (() => open(state))
  return [
    { label: '应到校(次)', figure: count.shouldArrive },
    { label: '实到校(次)', figure: count.arrivePeople },
    { label: '请假(次)', figure: count.leave, open: opens(4) },
    { label: '早退(次)', figure: count.leaveEarly, open: opens(3) },
    { label: '迟到(次)', figure: count.late, open: opens(2) },
    { label: '缺勤(次)', figure: count.notSignPeople, open: opens(0) },
  ]
}

/** Weeks are written as the service writes them. */
export function staffSpan({ kind, start, end }: Period): StaffSpan {
  const [start_time, end_time] = kind === 'week' ? [shortDay(start), shortDay(end)] : [start, end]
  return { start_time, end_time }
}
