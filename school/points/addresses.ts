import type { Office } from '../office/office'
import type { Operations } from '../office/operation'
import { ReceiverBook, written } from '../office/receivers'
import { forBoth, told } from './both'

/** Where redeemed goods are sent. */
export class PointsAddresses extends ReceiverBook {
  constructor(office: Office) {
    super(office)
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

  readonly operations: Operations = forBoth({
    'Shop/Address/SelShopAddress': ({ account }) => this.of(account),
    'Shop/Address/SelShopAddressById': call => this.asked(call),
    'Shop/Address/AddShopAddress': call => {
      this.add(call.account, written(call))
      return told('添加成功')
    },
    'Shop/Address/UpdateShopAddress': call => {
      this.save(call.account, { id: this.asked(call).id, ...written(call) })
      return told('修改成功')
    },
    'Shop/Address/DefaultShopAddress': call => {
      this.save(call.account, { ...this.asked(call), isDefault: 1 })
      return told('设置成功')
    },
    'Shop/Address/DelShopAddress': call => {
      this.remove(call.account, this.asked(call).id)
      return told('删除成功')
    },
  })
}
