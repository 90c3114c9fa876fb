import type { Office } from '../office/office'
import { refuse, type Call, type Operations } from '../office/operation'
import type { Account } from '../records/types'

interface ShopAddress {
  id: number
  userName: string
  telephone: string
  address: string
  sex: number
  isDefault: 0 | 1
}

/** Where people have parcels sent. They are the account's: parents keep them from child to child. */
export class ShopAddresses {
  readonly #addresses = new Map<Account, ShopAddress[]>()

  constructor(private readonly office: Office) {}

  /** The default one first. */
  of(account: Account): ShopAddress[] {
    const all = this.#addresses.get(account) ?? []
    return all.toSorted((a, b) => b.isDefault - a.isDefault)
  }

  add(account: Account, given: Omit<ShopAddress, 'id'>): void {
    this.#keep(account, { id: this.office.nextId(), ...given })
  }

  readonly operations: Operations = {
    'shop/address/SelShopAddress': ({ account }) => this.of(account),
    'shop/address/AddShopAddress': call => this.add(call.account, written(call)),
    'shop/address/UpdateShopAddress': call => {
      this.#keep(call.account, { id: this.#own(call).id, ...written(call) })
    },
    'shop/address/DelShopAddress': call => {
      const gone = this.#own(call)
      this.#addresses.set(
        call.account,
        this.of(call.account).filter(one => one !== gone),
      )
    },
  }

  #own({ account, fields }: Call): ShopAddress {
    const id = fields.number('id')
    return this.of(account).find(one => one.id === id) ?? refuse('地址不存在')
  }

  /** There is one default at most. */
  #keep(account: Account, given: ShopAddress): void {
    const others = this.of(account)
      .filter(({ id }) => id !== given.id)
      .map(one => (given.isDefault ? { ...one, isDefault: 0 as const } : one))
    this.#addresses.set(
      account,
      [...others, given].sort((a, b) => a.id - b.id),
    )
  }
}

function written({ fields }: Call): Omit<ShopAddress, 'id'> {
  return {
    userName: fields.text('userName'),
    telephone: fields.text('telephone'),
    address: fields.text('address'),
    sex: fields.number('sex') ?? 2,
    isDefault: fields.flag('isDefault') ? 1 : 0,
  }
}
