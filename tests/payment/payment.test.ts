/*
 * Takes one order through a broken-off, a failed and a successful payment on the same open page,
 * then tries it once more after it is settled. The first three times, the word the page has heard
 * is set beside the school's record.
 */
import { expect, test } from '../fixtures'

test('a payment is made, fails or is broken off, and the school knows which', async ({ app, school }) => {
  let paid = 0
  // The amount counts hundredths: 1250 stands on the button as ￥12.5. The callback counts its
  // calls, so a payment reported twice would show.
  const bill = { orderNo: 'T1', amount: 1250, subject: '画具一套', paid: () => paid++ }
  await app.as(school.people.parentOfOne)

  await app.openTry('try/payment', { order: school.payments.present(bill) })
  await app.tap('确认付款')
  await app.sees('画具一套')
  await app.back()
  await expect(app.top.getByTestId('heard')).toHaveText('cancelled')
  expect(school.payments.result('T1')).toMatchObject({ trade_state: 'NOTPAY' })

  await app.tap('确认付款')
  await app.tap('余额不足，支付失败')
  await expect(app.top.getByTestId('heard')).toHaveText('failed')
  expect(school.payments.result('T1')).toMatchObject({ trade_state: 'PAYERROR' })

  await app.tap('确认付款')
  await app.tap('微信支付 ￥12.5')
  await expect(app.top.getByTestId('heard')).toHaveText('paid')
  expect(school.payments.result('T1')).toMatchObject({ trade_state: 'SUCCESS' })
  expect(paid).toBe(1)

  // The order is settled: neither this bill nor a new one takes money again.
  await app.tap('确认付款')
  await expect(app.top.getByTestId('heard')).toHaveText('failed')
  expect(() => school.payments.present(bill)).toThrow('订单已支付')
  expect(paid).toBe(1)
})
