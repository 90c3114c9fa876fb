import type { Id } from '@/common/types'
import type { Counter } from '@/components/CounterCard.vue'
import type { DayMark } from '@/components/month-calendar/MonthCalendar.vue'
import { type DayPunches, isClockOn, type Shift, type Slot, slotNames, slots, slotsOf } from './shifts'

export interface ClockDay {
  day: string
  /** See `verdicts`; absent as long as nobody can tell. */
  type?: Id | null
  /** The hours that held on that day. */
  store?: Shift | null
  commit?: DayPunches | null
}

const verdicts: Record<string, [info: string, colour: string]> = {
  0: ['缺勤', '#ff2222'],
  1: ['正常', '#0BC99D'],
  2: ['迟到', '#F5AF31'],
  3: ['请假', '#449AFE'],
}

export function marksOf(days: readonly ClockDay[]): DayMark[] {
  return days.flatMap(({ day, type }) => {
    if (type == null) return []
    const [info, colour] = verdicts[type] ?? ['异常', '#8769FB']
    return [{ date: day, info, colour }]
  })
}

export interface ClockCounts {
  normalCount?: number
  beLateCount?: number
  fieldPersonnelCount?: number
  overtimeCount?: number
  didNotCount?: number
}

/** Days of one teacher, or people of a group: the first label says which. */
export function countersOf(count: ClockCounts, label: string, openLate?: () => unknown): Counter[] {
  return [
    { label, figure: count.normalCount, colour: '#0bc99d' },
    { label: '迟到', figure: count.beLateCount, colour: '#f9a54d', open: openLate },
    { label: '外勤', figure: count.fieldPersonnelCount, colour: '#999' },
    { label: '加班', figure: count.overtimeCount, colour: '#555' },
  ]
}

const isFull = (shift: Shift) => Number(shift.numberType) === 2

function spans({ numberType, ...at }: Shift): readonly string[] | undefined {
  const { morningStartTime: come, morningEndTime: rest, afternoonStartTime: again, afternoonEndTime: go } = at
  const hours: Record<string, readonly (string | null | undefined)[][]> = {
    1: [[come, go]],
    2: [
      [come, rest],
      [again, go],
    ],
    3: [[come], [again, go]],
    4: [[come, rest], [go]],
    5: [[come], [again]],
  }
  return hours[String(numberType)]?.map(span => span.map(time => time ?? '').join('-'))
}

const usual = '当日班次：固定上下班，默认班次'

/** The hours with their slots, as they are; nothing for a pattern that nobody knows. */
export function shiftLines(shift: Shift): readonly string[] {
  const hours = spans(shift)
  return hours ? [usual, ...hours, `出勤统计：${slotsOf(shift).length}次`] : []
}

/** In short: two spans where all four slots are used, from the first to the last moment otherwise. */
export function shortShiftLines(shift: Shift): readonly string[] {
  const hours = spans({ ...shift, numberType: isFull(shift) ? 2 : 1 })!.join('\u00a0\u00a0')
  return [usual, hours, `出勤统计：打卡${isFull(shift) ? 4 : 2}次`]
}

/** Coming and leaving alone, except where all four slots are used. */
export function endsOf(shift: Shift): readonly Slot[] {
  return isFull(shift) ? slots : ['morningStart', 'afternoonEnd']
}

export interface PunchLine {
  label: string
  time: string
  address: string
  inTime: boolean
  late: boolean
}

/** What was punched at the slots of a day. */
export function punchLines(shift: Shift, wanted: readonly Slot[], punches: DayPunches): PunchLine[] {
  return wanted.map(slot => {
    const isEnd = slot === 'morningStart' || slot === 'afternoonEnd'
    return {
      label: `${isEnd && !isFull(shift) ? slotNames[slot].slice(2) : slotNames[slot]}时间`,
      time: punches[`${slot}Time`] ?? '',
      address: punches[`${slot}Location`] ?? '',
      inTime: Number(punches[`${slot}Type`]) === 1,
      late: isClockOn(slot) && Number(punches[`${slot}Type`]) === 2,
    }
  })
}
