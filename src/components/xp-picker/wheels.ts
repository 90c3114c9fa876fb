import { two } from '@/common/utils/date-tools'
import { daysInMonth } from '@/common/utils/dates'

/**
 * The wheels of a date and time picker. A mode names them by letters, from the largest part to the
 * smallest: "ymdhi" is year, month, day, hour and minute.
 */
interface Wheel {
  part: string
  unit: string
  entries: string[]
  selected: string
}

export interface Limits {
  /** First and last year offered. */
  years: readonly [number, number]
  /** Moments in the form of the picker's own texts; they win over the years. */
  earliest?: string
  latest?: string
}

const units: Record<string, string> = { y: '年', m: '月', d: '日', h: '时', i: '分', s: '秒' }
const bounds: Record<string, [number, number]> = { m: [1, 12], h: [0, 23], i: [0, 59], s: [0, 59] }

const clamp = (value: number, low: number, high: number) => Math.min(Math.max(value, low), high)

/**
 * Turns the wheels to the wanted entries, or to the nearest that exist: 31 January turned to February
 * is its last day, a moment outside the limits is the limit. No wheels when a mode or years make no sense.
 */
export function turnWheels(mode: string, wanted: readonly number[], limits: Limits): Wheel[] {
  const [firstYear, lastYear] = limits.years
  if (!/^[ymdhis]+$/.test(mode) || !(firstYear <= lastYear)) return []

  const earliest = readParts(limits.earliest)
  const latest = readParts(limits.latest)
  // A limit holds for a wheel only while all larger parts stand on it.
  let atEarliest = true
  let atLatest = true
  const wheels: Wheel[] = []

  for (const [index, part] of [...mode].entries()) {
    const low: number = atEarliest ? (earliest[index] ?? -Infinity) : -Infinity
    const high: number = atLatest ? (latest[index] ?? Infinity) : Infinity
    const [smallest, largest] = entriesOf(part, wheels, limits.years)
    const first = clamp(smallest, low, high)
    const last = clamp(largest, low, high)
    const wish = wanted[index] ?? first
    if (wish < low) wanted = earliest
    if (wish > high) wanted = latest
    const selected = clamp(wish, first, last)
    atEarliest &&= selected === low
    atLatest &&= selected === high
    const entries = Array.from({ length: last - first + 1 }, (_, step) => two(first + step))
    wheels.push({ part, unit: units[part]!, entries, selected: two(selected) })
  }
  return wheels
}

function entriesOf(part: string, larger: Wheel[], years: Limits['years']): readonly [number, number] {
  if (part === 'y') return years
  if (part !== 'd') return bounds[part]!
  const now = new Date()
  const selected = (name: string) => larger.find(wheel => wheel.part === name)?.selected
  return [
    1,
    daysInMonth(Number(selected('y') ?? now.getFullYear()), Number(selected('m') ?? now.getMonth() + 1)),
  ]
}

/** What the wheels say together: "2024-03-04 08:05". */
export function textOfWheels(wheels: Wheel[]): string {
  const group = (parts: string, separator: string) =>
    wheels
      .filter(wheel => parts.includes(wheel.part))
      .map(wheel => wheel.selected)
      .join(separator)
  return [group('ymd', '-'), group('his', ':')].filter(Boolean).join(' ')
}

/** The parts of a picker's text in their order; none when it is no date or time. */
export function readParts(text: string | undefined): number[] {
  const parts = (text ?? '').split(/[-:/ ]+/).map(part => (part ? Number(part) : NaN))
  return parts.some(Number.isNaN) ? [] : parts
}

export function partsOfNow(mode: string): number[] {
  const now = new Date()
  const parts: Record<string, number> = {
    y: now.getFullYear(),
    m: now.getMonth() + 1,
    d: now.getDate(),
    h: now.getHours(),
    i: now.getMinutes(),
    s: now.getSeconds(),
  }
  return [...mode].map(part => parts[part] ?? 0)
}
