import type { Office } from '../office/office'
import { refuse, type Call, type Operations } from '../office/operation'
import { type Receiver, Receivers } from '../records/receivers'
import type { Account } from '../records/types'

/** Where people have parcels sent. They are the account's: parents keep them from child to child. */
export class ShopAddresses {
  readonly #receivers = new Receivers()

  constructor(private readonly office: Office) {}

  /** The default one first. */
  of(account: Account): Receiver[] {
    return this.#receivers.of(account)
  }

  add(account: Account, given: Omit<Receiver, 'id'>): void {
    this.#receivers.save(account, { id: this.office.nextId(), ...given })
  }

  readonly operations: Operations = {
    'shop/address/SelShopAddress': ({ account }) => this.of(account),
    'shop/address/AddShopAddress': call => this.add(call.account, written(call)),
    'shop/address/UpdateShopAddress': call => {
      this.#receivers.save(call.account, { id: this.#own(call).id, ...written(call) })
    },
    'shop/address/DelShopAddress': call => this.#receivers.remove(call.account, this.#own(call).id),
  }

  #own({ account, fields }: Call): Receiver {
    const id = fields.number('id')
    return this.of(account).find(one => one.id === id) ?? refuse('地址不存在')
  }
}

function written({ fields }: Call): Omit<Receiver, 'id'> {
  return {
    userName: fields.text('userName'),
    telephone: fields.text('telephone'),
    address: fields.text('address'),
    sex: fields.number('sex') ?? 2,
    isDefault: fields.flag('isDefault') ? 1 : 0,
  }
}
