import type { AnyCall } from '@/common/api/api'
import type { Id } from '@/common/types'
import { dataOf, sent } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import type { DeliveryBook, SavedAddress } from '@/components/delivery-book/delivery-book'
import { type PointsSet, spoken } from './points-set'

/** Where redeemed goods are sent. */
export function addressesOf({ calls, root }: PointsSet): DeliveryBook {
  /** The service says in its own words how it went. */
  async function write(
    call: AnyCall,
    data: Record<string, unknown>,
    message: string,
    method = 'put',
  ): Promise<void> {
    const { msg } = await sent(spoken(call({ method, data, message })), tip.showNoneMessage, tip.error)
    tip.showNoneMessage(msg)
  }

  async function find(id: Id | undefined): Promise<SavedAddress> {
    const question = calls.SelShopAddressById<SavedAddress>({
      method: 'get',
      data: { id },
      message: '查询中...',
    })
    const { userName, telephone, sex, address, isDefault } = await dataOf(spoken(question))
    return { id, userName, telephone, sex, address, isDefault: Number(isDefault) }
  }

  return {
    list: () => spoken(calls.SelShopAddress<SavedAddress[]>({ method: 'get', message: '查询中...' })),
    given: ({ id }) => ({ id }),
    read: async ({ id }) => (id ? find(id) : undefined),
    flaw: ({ telephone = '' }) => (/^\d{7,11}$/.test(telephone) ? undefined : '请输入正确的手机号码'),
    save: address =>
      address.id === undefined
        ? write(calls.AddShopAddress, { ...address }, '添加中...', 'post')
        : write(calls.UpdateShopAddress, { ...address }, '编辑中...'),
    makeDefault: ({ id }) => write(calls.DefaultShopAddress, { id }, '设置中...'),
    remove: ({ id }) => write(calls.DelShopAddress, { id }, '删除中...'),

    tell: tip.showNoneMessage,
    form: `${root}/store/addAddress`,
    quick: false,
    defaultBy: 'switch',
    words: {
      makeDefault: '默认地址',
      address: '详细地址',
      example: '区、街道、学校全称、小区栋楼/乡村名称',
      sexes: ['先生', '女士'],
      save: ['保存地址', '修改地址'],
    },
  }
}
