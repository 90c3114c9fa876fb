import dayjs from 'dayjs'

export interface SchoolOptions {
  now?: () => Date
  /** Where text messages and payments show. */
  print?: (line: string) => void
}

/** How the next answers of a path go wrong; with a delay alone they are right, but late. */
export interface Failure {
  /** HTTP status. */
  status?: number
  code?: number
  msg?: string
  /** Sent as it is, in place of the envelope. */
  body?: string
  /** The connection breaks. */
  drop?: boolean
  /** Milliseconds. */
  delay?: number
  /** How many answers; one without it. */
  times?: number
}

export interface RecordedCall {
  path: string
  fields: Record<string, unknown>
  /** By their names in lower case, as `accttoken`. */
  headers: Record<string, string | undefined>
}

/** What every part of the school may lean on while it is built: the clock, numbers, the console and the tests' hold on the answers. */
export class Ground {
  readonly print: (line: string) => void
  readonly #now: () => Date
  readonly #failures = new Map<string, Failure[]>()
  readonly #calls: RecordedCall[] = []
  readonly #appointments: { time: string; keep(): void }[] = []
  #lastId = 100_000

  constructor({ now = () => new Date(), print = line => console.log(line) }: SchoolOptions = {}) {
    this.#now = now
    this.print = print
  }

  now(): Date {
    return this.#now()
  }

  /** "2026-09-01" */
  today(): string {
    return dayjs(this.now()).format('YYYY-MM-DD')
  }

  /** "2026-09-01 08:05:00" */
  time(): string {
    return dayjs(this.now()).format('YYYY-MM-DD HH:mm:ss')
  }

  /** Has something done at a moment, "2026-09-01 08:05:00". */
  at(time: string, keep: () => void): void {
    this.#appointments.push({ time, keep })
    this.#appointments.sort((a, b) => a.time.localeCompare(b.time))
  }

  /** Does what has fallen due. The server calls it every second, and every answer begins with it. */
  lookAtClock(): void {
    while (this.#appointments[0] && this.#appointments[0].time <= this.time()) {
      this.#appointments.shift()!.keep()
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

  fail(path: string, { times = 1, ...how }: Failure = {}): void {
    this.#failures.set(path, [...(this.#failures.get(path) ?? []), { ...how, times }])
  }

  /** Takes one failure off the list of a path. */
  nextFailure(path: string): Failure | undefined {
    const failures = this.#failures.get(path) ?? []
    const failure = failures.find(({ times = 1 }) => times > 0)
    if (failure) failure.times = (failure.times ?? 1) - 1
    return failure
  }

  /** What was asked, oldest first; the last thousand calls. */
  calls(path?: string): RecordedCall[] {
    return this.#calls.filter(call => path === undefined || call.path === path)
  }

  protected remember(call: RecordedCall): void {
    this.#calls.push(call)
    if (this.#calls.length > 1000) this.#calls.shift()
  }
}

function semester(year: number, half: string, startTime: string, endTime: string) {
  const semsterRemark = `${year}-${year + 1}学年第${half}学期`
  return { id: Number(startTime.slice(0, 7).replace('-', '')), semsterRemark, startTime, endTime }
}
