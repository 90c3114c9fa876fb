/** The moments of a day at which staff clock on and off. */
export const slots = ['morningStart', 'morningEnd', 'afternoonStart', 'afternoonEnd'] as const
export type Slot = (typeof slots)[number]

/** "08:00", by the names that the service uses. */
type SlotTimes = Partial<Record<`${Slot}Time`, string>>

export interface Shift extends SlotTimes {
  /** Which of the slots are used: see `patterns`. */
  numberType: number
}

const patterns: Record<number, readonly Slot[]> = {
  1: ['morningStart', 'afternoonEnd'],
  2: slots,
  3: ['morningStart', 'afternoonStart', 'afternoonEnd'],
  4: ['morningStart', 'morningEnd', 'afternoonEnd'],
  5: ['morningStart', 'afternoonStart'],
}

export const slotsOf = ({ numberType }: Shift): readonly Slot[] => patterns[numberType] ?? []
export const isClockOn = (slot: Slot) => slot.endsWith('Start')
/** 1 the morning, 2 the afternoon. */
export const halfOf = (slot: Slot): 1 | 2 => (slot.startsWith('morning') ? 1 : 2)

interface SlotWindow {
  slot: Slot
  time: string
  /** The first minute that belongs to the next slot. */
  until: string
}

/** When each slot takes a punch, earliest first: the windows part midway between two slots. */
export function windowsOf(shift: Shift): SlotWindow[] {
  const inOrder = slotsOf(shift)
    .map(slot => ({ slot, time: shift[`${slot}Time`] ?? '' }))
    .sort((a, b) => a.time.localeCompare(b.time))
  return inOrder.map(({ slot, time }, at) => {
    const next = inOrder[at + 1]
    return { slot, time, until: next ? clock(Math.ceil((minutes(time) + minutes(next.time)) / 2)) : '24:00' }
  })
}

/** The slot to which a time of day, "08:05", belongs. */
export function slotAt(shift: Shift, time: string): Slot | undefined {
  return windowsOf(shift).find(({ until }) => time < until)?.slot
}

function minutes(time: string): number {
  const [hours = 0, rest = 0] = time.split(':').map(Number)
  return 60 * hours + rest
}

/** Minutes since midnight as "08:05". */
function clock(sinceMidnight: number): string {
  return [Math.floor(sinceMidnight / 60), sinceMidnight % 60]
    .map(part => String(part).padStart(2, '0'))
    .join(':')
}

/** "08:05" so many minutes later; nothing passes midnight. */
export function later(time: string, by: number): string {
  return clock(Math.min(Math.max(minutes(time) + by, 0), 24 * 60 - 1))
}
