import type { Id } from '@/common/types'

/** The moments of a day at which staff clock on and off, in order. */
export const slots = ['morningStart', 'morningEnd', 'afternoonStart', 'afternoonEnd'] as const
export type Slot = (typeof slots)[number]

export const slotNames: Readonly<Record<Slot, string>> = {
  morningStart: '上午上班',
  morningEnd: '上午下班',
  afternoonStart: '下午上班',
  afternoonEnd: '下午下班',
}

/** By `numberType`, which counts from 1. */
export const patterns: readonly { label: string; slots: readonly Slot[] }[] = [
  { label: '上午上班、下午下班', slots: ['morningStart', 'afternoonEnd'] },
  { label: '上午上班、上午下班、下午上班、下午下班', slots },
  { label: '上午上班，下午上班、下午下班', slots: ['morningStart', 'afternoonStart', 'afternoonEnd'] },
  { label: '上午上班、上午下班、下午下班', slots: ['morningStart', 'morningEnd', 'afternoonEnd'] },
  { label: '上午上班、下午上班', slots: ['morningStart', 'afternoonStart'] },
]

/** When a group clocks in: "08:00" for each slot that it uses. */
export interface Shift extends Partial<Record<`${Slot}Time`, string | null>> {
  numberType?: Id | null
}

/** Whoever has no pattern comes in the morning and leaves in the afternoon. */
export function slotsOf({ numberType }: Shift): readonly Slot[] {
  return (patterns[Number(numberType) - 1] ?? patterns[0]!).slots
}

export const isClockOn = (slot: Slot) => slot.endsWith('Start')

/** A day's punches; a type is 1 in time, 2 late, 0 or absent without a punch. */
export type DayPunches = Partial<
  Record<`${Slot}Type`, Id | null> &
    Record<`${Slot}Time` | `${Slot}Location`, string | null> &
    Record<`${Slot}Longitude` | `${Slot}Latitude`, Id | null>
>
