import { expect, test } from '@playwright/test'
import { timeLeft } from '../../src/common/utils/date-tools'
import {
  mayGrow,
  type ShopProduct,
  stockNote,
  withChoice,
  withCount,
  withFormer,
  withPrice,
  withValue,
} from '../../src/components/addShoppingCartMask/choice'
import { sum, times } from '../../src/components/goods/price'

const value = (id: number, typeDetailValue: string) => ({ id, typeDetailValue })
const shirt: ShopProduct = {
  id: 1,
  commodityName: '短袖',
  redeemPoints: 5,
  paymentAmount: 2,
  stockNum: 10,
  maxBuyNum: 8,
  count: 1,
  shopTypeList: [
    { typeName: '颜色', typeValueList: [value(11, '红'), value(12, '蓝')] },
    { typeName: '尺码', typeValueList: [value(21, '110'), value(22, '120')] },
  ],
}

test('a price belongs to what is chosen, and follows the number', () => {
  const plain = withChoice({ ...shirt, shopTypeList: [] })
  expect(withCount(plain, 3).currentPrice).toEqual({ redeemPoints: 15, paymentAmount: 6 })

  // Sizes first: the ids stand in the order of the groups all the same.
  const half = withValue(withChoice(shirt), 1, 0)
  expect(half).toMatchObject({ typeIds: '21', typeDetailNames: '110', currentPrice: undefined })
  const whole = withValue(half, 0, 1)
  expect(whole).toMatchObject({ typeIds: '12,21', typeDetailNames: '蓝,110', unitPrice: undefined })
  expect(withCount(whole, 2), 'nobody knows the price yet').toBe(whole)

  const priced = withCount(withPrice(whole, { redeemPoints: 6, paymentAmount: 0.1 }), 3)
  expect(priced).toMatchObject({ count: 3, currentPrice: { redeemPoints: 18, paymentAmount: 0.3 } })
  const other = withValue(priced, 1, 1)
  expect(other, 'the former price is in sight, but no offer').toMatchObject({
    unitPrice: undefined,
    currentPrice: { paymentAmount: 0.3 },
  })
  expect(withValue(priced, 1, 0)).toMatchObject({ typeIds: '12', currentPrice: undefined })
})

test('a product that is loaded anew is still chosen as it was', () => {
  const chosen = withCount(withPrice(withValue(withValue(shirt, 0, 1), 1, 0), { paymentAmount: 3 }), 2)
  const [colours, sizes] = shirt.shopTypeList!
  const moved = { ...colours!, typeValueList: colours!.typeValueList.toReversed() }
  const fresh = { ...shirt, shopTypeList: [moved, sizes!] }
  expect(withFormer(fresh, chosen)).toMatchObject({ count: 2, typeIds: '12,21', typeDetailNames: '蓝,110' })
  const less = { ...shirt, shopTypeList: [{ ...colours!, typeValueList: [value(11, '红')] }, sizes!] }
  expect(withFormer(less, chosen)).toMatchObject({ typeIds: '21', currentPrice: undefined })
})

test('the number keeps within stock and limit', () => {
  for (const [count, stockNum, maxBuyNum, note, grows] of [
    [2, 10, 3, '有货', true],
    [3, 10, 3, '只能购买3件', false],
    [2, 2, 5, '只能购买2件', false],
    [1, 0, 5, '只能购买0件', false],
    [1, 7, undefined, '只能购买7件', false],
  ] as const) {
    const product = { ...shirt, count, stockNum, maxBuyNum }
    expect([stockNote(product), mayGrow(product)], `${count} of ${stockNum}`).toEqual([note, grows])
  }
})

test('money is counted in whole fen', () => {
  expect(sum([{ paymentAmount: 0.1 }, { paymentAmount: 0.2, redeemPoints: 5 }, {}])).toEqual({
    redeemPoints: 5,
    paymentAmount: 0.3,
  })
  expect(times({ paymentAmount: 19.99 }, 3).paymentAmount).toBe(59.97)
})

test('the time that is left reads in days, hours, minutes and seconds', () => {
  const now = new Date('2026-09-01T08:00:00')
  for (const [closing, text] of [
    ['2026-09-02 10:03:04', '1天02时03分04秒'],
    ['2026-09-02 09:00:00', '1天01时00分00秒'],
    ['2026-09-01 08:00:00', '0天00时00分00秒'],
    ['2026-09-01 07:59:59', undefined],
  ] as const)
    expect(timeLeft(new Date(closing), now), closing).toBe(text)
})
