import type { Identity } from '../records/types'

/** The figures and texts that a feature shows on the home screen, under its entry's menu key. */
export class Cards {
  readonly #cards = new Map<string, (identity: Identity) => unknown>()

  fill(menuKey: string, data: (identity: Identity) => unknown): void {
    this.#cards.set(menuKey, data)
  }

  of(menuKey: string, identity: Identity): unknown {
    return this.#cards.get(menuKey)?.(identity)
  }
}
