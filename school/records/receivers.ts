import type { Account } from './types'

/** Who gets a parcel, and where. */
export interface Receiver {
  id: number
  userName: string
  telephone: string
  /** 1 a man, 2 a woman. */
  sex: number
  address: string
  isDefault: 0 | 1
}

/** The addresses that accounts have saved: parents keep theirs from child to child. */
export class Receivers {
  readonly #saved = new Map<Account, Receiver[]>()

  /** The default one first, the others as they were added. */
  of(account: Account): Receiver[] {
    const all = this.#saved.get(account) ?? []
    return all.toSorted((a, b) => b.isDefault - a.isDefault || a.id - b.id)
  }

  /** Adds or replaces one. There is one default at most. */
  save(account: Account, given: Receiver): void {
    const others = this.of(account)
      .filter(({ id }) => id !== given.id)
      .map(one => (given.isDefault ? { ...one, isDefault: 0 as const } : one))
    this.#saved.set(account, [...others, given])
  }

  remove(account: Account, id: number): void {
    this.#saved.set(
      account,
      this.of(account).filter(one => one.id !== id),
    )
  }
}
