import type { Office } from '../office/office'
import { type Call, type Operations, refuse } from '../office/operation'
import { type Receiver, Receivers } from '../records/receivers'
import type { Account } from '../records/types'
import { forBoth, told } from './both'

/** Where redeemed goods are sent. */
export class PointsAddresses {
  readonly #receivers = new Receivers()

  constructor(private readonly office: Office) {
    const { classTeacher, parentOfTwo } = office.people
    for (const account of [classTeacher, parentOfTwo]) {
      const { userName, telephone } = account
      this.add(account, { userName, telephone, sex: 2, address: '滨河路18号香樟苑3幢502室', isDefault: 1 })
      this.add(account, {
        userName: `${userName}（单位）`,
        telephone,
        sex: 2,
        address: '学院路66号澄翊大厦一楼收发室',
        isDefault: 0,
      })
    }
  }

  of(account: Account): Receiver[] {
    return this.#receivers.of(account)
  }

  find(account: Account, id: number | undefined): Receiver {
    return this.of(account).find(one => one.id === id) ?? refuse('地址不存在或已被删除')
  }

  add(account: Account, given: Omit<Receiver, 'id'>): void {
    this.#receivers.save(account, { ...given, id: this.office.nextId() })
  }

  remove(account: Account, id: number): void {
    this.#receivers.remove(account, id)
  }

  readonly operations: Operations = forBoth({
    'Shop/Address/SelShopAddress': ({ account }) => this.of(account),
    'Shop/Address/SelShopAddressById': call => this.#asked(call),
    'Shop/Address/AddShopAddress': call => {
      this.add(call.account, written(call))
      return told('添加成功')
    },
    'Shop/Address/UpdateShopAddress': call => {
      this.#receivers.save(call.account, { id: this.#asked(call).id, ...written(call) })
      return told('修改成功')
    },
    'Shop/Address/DefaultShopAddress': call => {
      this.#receivers.save(call.account, { ...this.#asked(call), isDefault: 1 })
      return told('设置成功')
    },
    'Shop/Address/DelShopAddress': call => {
      this.remove(call.account, this.#asked(call).id)
      return told('删除成功')
    },
  })

  #asked({ account, fields }: Call): Receiver {
    return this.find(account, fields.number('id'))
  }
}

function written({ fields }: Call): Omit<Receiver, 'id'> {
  return {
    userName: fields.text('userName'),
    telephone: fields.text('telephone'),
    sex: fields.number('sex') ?? 1,
    address: fields.text('address'),
    isDefault: fields.flag('isDefault') ? 1 : 0,
  }
}
