import dayjs from 'dayjs'

export interface GroundOptions {
  now?: () => Date
  /** Where text messages and payments show. */
  print?: (line: string) => void
}

/** What the whole school stands on: one clock, one row of numbers, one console. */
export class Ground {
  readonly print: (line: string) => void
  readonly #now: () => Date
  readonly #appointments: { time: string; keep(): void }[] = []
  /** Statistics ask for the time again and again: within a second it is written once. */
  #written = { second: NaN, text: '' }
  #lastId = 100_000

  constructor({ now = () => new Date(), print = line => console.log(line) }: GroundOptions = {}) {
    this.#now = now
    this.print = print
  }

  now(): Date {
    return this.#now()
  }

  /** "2026-09-01" */
  today(): string {
    return this.time().slice(0, 10)
  }

  /** "2026-09-01 08:05:00" */
  time(): string {
    const now = this.now()
    const second = Math.floor(now.getTime() / 1000)
    if (second !== this.#written.second)
      this.#written = { second, text: dayjs(now).format('YYYY-MM-DD HH:mm:ss') }
    return this.#written.text
  }

  /** Has something done at a moment, "2026-09-01 08:05:00". */
  at(time: string, keep: () => void): void {
    this.#appointments.push({ time, keep })
    this.#appointments.sort((a, b) => a.time.localeCompare(b.time))
  }

  /** Has something done each day at a time, "08:05", from its next one on. */
  daily(time: string, keep: () => void): void {
    const next = dayjs(`${this.today()} ${time}`)
    const moment = next.isAfter(this.now()) ? next : next.add(1, 'day')
    this.at(moment.format('YYYY-MM-DD HH:mm:ss'), () => {
      this.daily(time, keep)
      keep()
    })
  }

  /**
   * Does what has fallen due. The server calls it every second, and every answer begins with it: one appointment
   * that fails must neither end the school nor hold up the others.
   */
  lookAtClock(): void {
    while (this.#appointments[0] && this.#appointments[0].time <= this.time()) {
      const { time, keep } = this.#appointments.shift()!
      try {
        keep()
      } catch (error) {
        console.error(time, error)
      }
    }
  }

  /** One row of numbers for all records, so that a message, a leave and a notice never share one. */
  nextId(): number {
    return ++this.#lastId
  }

  /** The current semester first. */
  semesters() {
    const year = this.now().getFullYear()
    return [year, year - 1, year - 2]
      .flatMap(from => [
        semester(from, '一', `${from}-09-01`, `${from + 1}-01-31`),
        semester(from - 1, '二', `${from}-02-01`, `${from}-07-15`),
      ])
      .filter(({ startTime }) => startTime <= this.today())
      .slice(0, 3)
  }
}

function semester(year: number, half: string, startTime: string, endTime: string) {
  const semsterRemark = `${year}-${year + 1}学年第${half}学期`
  return { id: Number(startTime.slice(0, 7).replace('-', '')), semsterRemark, startTime, endTime }
}
