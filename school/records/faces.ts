import type { Identity } from './types'

export interface Face {
  personCode: string
  /** Address of the photo; '' without one. */
  image: string
}

interface KnownFace {
  face: Face
  mayChange(identity: Identity): boolean
}

/** Whom the gate knows by a photo, besides the children in the classes and the staff. */
export class Faces {
  readonly #known = new Map<string, KnownFace>()

  add(face: Face, mayChange: KnownFace['mayChange']): void {
    this.#known.set(face.personCode, { face, mayChange })
  }

  remove({ personCode }: Face): void {
    this.#known.delete(personCode)
  }

  find(personCode: string): KnownFace | undefined {
    return this.#known.get(personCode)
  }
}
