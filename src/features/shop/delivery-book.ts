import { api } from '@/common/api/api'
import { answerTo, sent } from '@/common/utils/answers'
import { readJson } from '@/common/utils/read-json'
import { tip } from '@/common/utils/tip'
import type { DeliveryBook, SavedAddress } from '@/components/delivery-book/delivery-book'

const needed = { userName: '收货人', address: '收货地址', telephone: '手机号码' } as const

/** Whom the shop delivers to. */
export const shopAddresses: DeliveryBook = {
  list: () => api.selShopAddress<SavedAddress[]>({}),
  given: address => ({ address }),
  read: async ({ address }) => readJson<SavedAddress>(address),

  flaw(address) {
    if (address.id !== undefined) return undefined
    for (const [field, name] of Object.entries(needed)) {
      const text = address[field as keyof typeof needed]
      if (!text) return `${name}不能为空`
      if (!text.trim()) return `${name}不能全是空格`
    }
    const { length } = address.telephone!
    return length < 7 || length > 11 ? '手机号码格式不对' : undefined
  },

  async save(address) {
    const data = { ...address, isDefault: address.isDefault ? 1 : 0 }
    await sent(
      address.id === undefined
        ? api.addShopAddress({ data })
        : api.updateShopAddress({ data, message: '设置中' }),
    )
    void tip.success('保存成功')
  },

  /** The service takes the whole address: what another phone has corrected since has to stay. */
  async makeDefault(address) {
    const { data: newest } = await answerTo(this.list())
    const data = { ...(newest.find(({ id }) => id === address.id) ?? address), isDefault: 1 }
    await sent(api.updateShopAddress({ data, message: '设置中' }))
  },
  remove: ({ id }) => sent(api.delShopAddress({ data: { id }, message: '删除中' })),

  tell: tip.error,
  form: '/pages/tab/shoppingMall/addressEdit',
  quick: true,
  defaultBy: 'mark',
  words: {
    makeDefault: '设为默认',
    address: '收货地址',
    example: '收货地址',
    sex: '性别',
    sexes: ['男', '女'],
    save: ['保存', '保存'],
  },
}
