import type { Account } from '../records/types'
import type { Office } from './office'
import { type Call, refuse } from './operation'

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
export class ReceiverBook {
  readonly #saved = new Map<Account, Receiver[]>()

  constructor(protected readonly office: Office) {}

  /** The default one first, the others as they were added. */
  of(account: Account): Receiver[] {
    const all = this.#saved.get(account) ?? []
    return all.toSorted((a, b) => b.isDefault - a.isDefault || a.id - b.id)
  }

  find(account: Account, id: number | undefined): Receiver {
    return this.of(account).find(one => one.id === id) ?? refuse('地址不存在或已被删除')
  }

  /** Who sends the same once more has not heard that it had arrived. */
  add(account: Account, given: Omit<Receiver, 'id'>): void {
    const same = this.of(account).find(
      ({ userName, telephone, address }) =>
        userName === given.userName && telephone === given.telephone && address === given.address,
    )
    this.save(account, { ...given, id: same?.id ?? this.office.nextId() })
  }

  /** Adds or replaces one. There is one default at most. */
  save(account: Account, given: Receiver): void {
    const others = this.of(account)
      .filter(({ id }) => id !== given.id)
      .map(one => (given.isDefault ? { ...one, isDefault: 0 as const } : one))
    this.#saved.set(account, [...others, given])
  }

  remove(account: Account, id: number): void {
    const left = this.of(account).filter(one => one.id !== id)
    this.#saved.set(account, left)
  }

  /** The one that a call is about. */
  protected asked({ account, fields }: Call): Receiver {
    return this.find(account, fields.number('id'))
  }
}

export function written({ fields }: Call): Omit<Receiver, 'id'> {
  return {
    userName: fields.text('userName'),
    telephone: fields.text('telephone'),
    address: fields.text('address'),
    sex: fields.number('sex') ?? 2,
    isDefault: fields.flag('isDefault') ? 1 : 0,
  }
}
