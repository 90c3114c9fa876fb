import type { Directory } from './directory'

/** What people have gathered by taking part: one balance a person, a child's for all of its parents. */
export class Points {
  readonly #balances = new Map<string, number>()

  constructor({ students, staff }: Directory) {
    for (const [index, { personCode }] of [...students, ...staff].entries()) {
      this.#balances.set(personCode, 60 + (index % 9) * 15)
    }
  }

  of({ personCode }: { personCode: string }): number {
    return this.#balances.get(personCode) ?? 0
  }

  /** Less than nothing takes points away. */
  add(person: { personCode: string }, points: number): void {
    this.#balances.set(person.personCode, this.of(person) + points)
  }
}
