import type { Directory } from './directory'

/** Parents hold the child's code, so that they share its account. */
interface Person {
  personCode: string
}

export interface PointsEntry {
  /** What they were given or taken for, as people read it. */
  reason: string
  /** "2026-09-01 08:05:00" */
  time: string
  /** Below zero when they were taken. */
  points: number
}

interface Ground {
  readonly directory: Directory
  time(): string
  /** The current one first. */
  semesters(): { startTime: string }[]
}

/** The book of points: one balance a person, in the shop and in the points stores alike. */
export class Points {
  readonly #entries = new Map<string, PointsEntry[]>()

  constructor(private readonly ground: Ground) {
    const { students, staff } = ground.directory
    const [semester] = ground.semesters()
    for (const [index, person] of [...students, ...staff].entries()) {
      this.add(person, 60 + (index % 9) * 15, '上学期结余', `${semester.startTime} 00:00:00`)
    }
  }

  of(person: Person): number {
    return this.entries(person).reduce((sum, { points }) => sum + points, 0)
  }

  /** Oldest first. */
  entries({ personCode }: Person): readonly PointsEntry[] {
    return this.#entries.get(personCode) ?? []
  }

  /** Less than nothing takes points away; whoever takes looks first whether there are enough. */
  add(person: Person, points: number, reason = '积分调整', time = this.ground.time()): void {
    const entries = this.entries(person)
    const later = entries.findLastIndex(entry => entry.time <= time) + 1
    this.#entries.set(person.personCode, entries.toSpliced(later, 0, { reason, time, points }))
  }
}
