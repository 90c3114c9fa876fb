/*
 * Orders from the points shop as staff and as parents, and compares what the screen says with the
 * points, stock and orders that the school keeps. The helpers read those records directly, so a
 * wrong message and a wrong booking are told apart. Failures are set with `school.fail` before the
 * step that sends the request they are meant for. The last test leaves the app out and asks the
 * school itself.
 */
import type { Account } from '../../school/records/types'
import type { School } from '../../school/school'
import { expect, type Phone, test } from '../fixtures'

const staff = 'pages_other/integral/store'
const child = 'pages_stushop/student/store'
/**
 * Gives the school's own record and not a copy: tests read its stock again after an order, and set
 * its price in place.
 */
const find = (school: School, name: string) => school.commodities.all.find(one => one.name === name)!
/**
 * Points and orders belong to an identity, not to the account, and here the first identity stands
 * for it.
 */
const pointsOf = (school: School, account: Account) => school.points.of(account.identities()[0]!)
const redeemed = (school: School, account: Account) => school.redemptions.of(account.identities()[0]!)
const address = (app: Phone) => app.top.locator('.address')

test('two pieces go to the address on the screen, whatever became of the list meanwhile', async ({
  app,
  school,
}) => {
  const { classTeacher } = school.people
  const pencils = find(school, '洞洞铅笔六支装')
  const [home, work] = school.pointsAddresses.of(classTeacher)
  // Kept as plain numbers, because `pencils` itself changes with the order.
  const before = { points: pointsOf(school, classTeacher), stock: pencils.stock }
  await app.as(classTeacher)
  await app.open(`${staff}/index`)
  await app.tap(app.top.locator('.commodity-card button').first())
  await expect(address(app)).toContainText(home!.address)

  await app.tap(address(app))
  await app.tap(`选择${work!.userName}`)
  await expect(address(app)).toContainText(work!.address)
  await app.tap(address(app))
  await expect(app.top.getByRole('radio', { checked: true })).toHaveAccessibleName(`选择${work!.userName}`)
  await app.tap('管理')
  await app.tap(app.top.getByText('默认地址').nth(1))
  await app.toast('设置成功')
  await app.tap('完成')
  // Making an address the default reorders the list, so the choice has to follow the address and
  // not its row.
  await expect(app.top.getByRole('radio', { checked: true })).toHaveAccessibleName(`选择${work!.userName}`)
  // A new default turns up behind the app's back. On the way back the order must stay with the
  // chosen address.
  school.pointsAddresses.add(classTeacher, { ...home!, address: '新的默认地址', isDefault: 1 })
  await app.back()
  await expect(address(app)).toContainText(work!.address)

  // The number starts at 1, which is also the least. One step up makes 2 pieces of 15 points,
  // hence the 30 in the question.
  await app.tap('减少')
  await app.toast('已达到最小值')
  await app.tap('增加')
  await app.tap('确定兑换')
  await app.sees('本次需要扣减30积分，确定兑换？')
  await app.tap('确定')
  await app.toast('兑换成功')
  await app.shows(`${staff}/index`)
  await app.sees('兑换列表')
  await expect(app.top.locator('.redeem-records .rows')).toContainText(pencils.name)

  expect(pointsOf(school, classTeacher)).toBe(before.points - 30)
  expect(pencils.stock).toBe(before.stock - 2)
  expect(redeemed(school, classTeacher)[0]).toMatchObject({ count: 2, shippingAddress: work!.address })

  // Moves the school's clock on by two hours, by which time the order counts as sent.
  school.now = () => new Date(Date.now() + 2 * 3_600_000)
  await app.tap(app.top.getByRole('button', { name: '查看' }).first())
  await app.sees('已发货')
  await app.sees('同城快递')
})

test('a deleted address is asked for again, and its number goes with it', async ({ app, school }) => {
  const { parentOfTwo } = school.people
  const [home, work] = school.pointsAddresses.of(parentOfTwo)
  school.pointsAddresses.add(parentOfTwo, { ...work!, telephone: '13900000000', userName: '奶奶' })
  await app.as(parentOfTwo)
  await app.open(`${child}/submitOrder`, { id: find(school, '错题本').id })
  await app.tap(address(app))
  await app.tap('选择奶奶')
  await expect(address(app)).toContainText('13900000000')
  await app.tap(address(app))
  await app.sees('管理')
  // Removed at the school while the list is open, so the app learns of it only on its way back.
  for (const { id, userName } of school.pointsAddresses.of(parentOfTwo))
    if (userName === '奶奶') school.pointsAddresses.remove(parentOfTwo, id)
  await app.back()
  await expect(address(app)).toHaveText('请填写收货地址')
  await app.tap('确定兑换')
  await app.tap('确定')
  await app.toast('请填写收货地址')

  await app.tap('到公司自取')
  // The number had come with the address of 奶奶 and must not linger in the field for collection.
  await expect(app.top.getByPlaceholder('请输入预留电话')).toHaveValue('')
  await app.tap('确定兑换')
  await app.tap('确定')
  await app.toast('请填写联系电话')
  await app.fill('请输入预留电话', '057100000000')
  // A number typed by hand outlives the change to delivery: the order goes to the address of
  // `home`, but with 057100000000.
  await app.tap('快递配送')
  await app.tap(address(app))
  await app.tap(`选择${home!.userName}`)
  await app.tap('确定兑换')
  await app.tap('确定')
  await app.toast('兑换成功')
  expect(redeemed(school, parentOfTwo)[0]).toMatchObject({
    shippingAddress: home!.address,
    shippingTelephone: '057100000000',
  })
})

test('a payment that was broken off costs nothing, and the next one is counted once', async ({
  app,
  school,
}) => {
  const { classTeacher } = school.people
  const cup = find(school, '大容量笔袋')
  const before = {
    points: pointsOf(school, classTeacher),
    stock: cup.stock,
    records: redeemed(school, classTeacher).length,
  }
  await app.as(classTeacher)
  await app.open(`${staff}/submitOrder`, { id: cup.id })
  // Two steps up from 1 make 3 pieces, at 2.5元 each.
  await app.tap('增加')
  await app.tap('增加')
  await app.sees('7.5元')
  const confirm = async () => {
    await app.tap('确定兑换')
    await app.sees('本次需要支付7.5元，确定支付？')
    await app.tap('确定')
  }
  await confirm()
  await app.tap('取消')
  await app.sees('支付失败或支付取消')
  // The three pieces are still held for the unpaid order while the notice is open. They are back
  // once the second attempt has failed as well.
  expect(cup.stock).toBe(before.stock - 3)
  await app.tap('确定')
  await confirm()
  await app.tap('余额不足，支付失败')
  await app.tap('确定')
  expect(cup.stock).toBe(before.stock)
  expect(pointsOf(school, classTeacher)).toBe(before.points)
  expect(redeemed(school, classTeacher)).toHaveLength(before.records)

  // The money is there, but the phone does not hear of it.
  const result = 'api-Integral/Shop/Redeem/Selweixinpay'
  // Hits the question about the payment's outcome, not the payment, so the money is gone while the
  // phone sees an error.
  school.fail(result, { status: 500 })
  await confirm()
  await app.tap('微信支付 ￥7.5')
  await app.toast('网络或服务器出错')
  school.fail(result, { code: 2001 })
  await app.tap('确定兑换')
  await app.signInAgain()
  await app.shows(`${staff}/submitOrder`)
  await app.reload()
  // Asks for neither a confirmation nor a payment, even after signing in again and reloading: the
  // order already paid for is only followed up. That is why one record is added below, and the
  // points go down by 90, or 30 for each piece.
  await app.tap('确定兑换')
  await app.toast('兑换成功')
  await expect.poll(() => app.route()).not.toBe(`${staff}/submitOrder`)
  expect(pointsOf(school, classTeacher)).toBe(before.points - 90)
  expect(cup.stock).toBe(before.stock - 3)
  expect(redeemed(school, classTeacher)).toHaveLength(before.records + 1)
})

test('money that comes back says why; what the form lacks can be had by another tap', async ({
  app,
  school,
}) => {
  const { classTeacher } = school.people
  const [teacher] = classTeacher.identities()
  const [home] = school.pointsAddresses.of(classTeacher)
  // Both are set before the form opens, since it asks for them while loading.
  school.fail('api-Integral/Shop/Address/SelShopAddress', { drop: true })
  school.fail('api-public/getLookUpClassInfo', { drop: true })
  await app.as(classTeacher)
  await app.open(`${staff}/submitOrder`, { id: find(school, '大容量笔袋').id })
  await app.tap('收货地址加载失败，请点击重试')
  await expect(address(app)).toContainText(home!.address)
  await app.tap('确定兑换')
  await app.tap('确定')
  // The first attempt finds no way to pay, but what was missing is there afterwards, so the second
  // one gets as far as the payment.
  await app.toast('没有适合的支付方式')
  await app.sees('微信支付')

  await app.tap('确定兑换')
  await app.tap('确定')
  await app.sees('微信支付 ￥2.5')
  // Adding the negative balance leaves exactly 0 while the payment is open. The points are found
  // missing only after the money has arrived, so it has to go back.
  school.points.add(teacher!, -school.points.of(teacher!), '在别处用完')
  await app.tap('微信支付 ￥2.5')
  await app.sees('积分不足，订单已退款')
})

test('an expired sign-in keeps the order, and a lost answer is not taken for that of another one', async ({
  app,
  school,
}) => {
  const { classTeacher } = school.people
  const redeem = 'api-Integral/Shop/Redeem/AddShopRedeem'
  const records = 'api-Integral/Shop/Redeem/SelShopRedeem'
  const before = redeemed(school, classTeacher).length
  // The newest orders come first, so cutting `before` entries off the end leaves those of this
  // test. It needs at least one earlier order, as `slice(0, -0)` is empty.
  const counts = () =>
    redeemed(school, classTeacher)
      .slice(0, -before)
      .map(({ count }) => count)
  await app.as(classTeacher)
  await app.open(`${staff}/submitOrder`, { id: find(school, '错题本').id })
  await app.tap('到公司自取')
  await app.fill('请输入预留电话', '057188886666')
  await app.tap('增加')
  const confirm = async (points: number) => {
    await app.tap('确定兑换')
    await app.sees(`本次需要扣减${points}积分，确定兑换？`)
    await app.tap('确定')
  }
  school.fail(redeem, { code: 2001 })
  // One piece costs 20 points: 40 stands for two pieces, 60 for three and 20 for one.
  await confirm(40)
  await app.signInAgain()
  await app.shows(`${staff}/submitOrder`)
  await expect(app.top.getByPlaceholder('请输入预留电话')).toHaveValue('057188886666')

  const loseAnswer = async (points: number) => {
    // The school carries out the order, and only its answer is lost.
    school.fail(redeem, { lost: true })
    // Right before the order goes out, and then no more.
    school.fail(records, { delay: 1 })
    // The failures are used up in the order in which they were set. The look at the records before
    // the order is answered, the one after it is not, and so the app cannot tell whether the order
    // went in.
    school.fail(records, { drop: true })
    await confirm(points)
    await app.toast('没有收到回应，可能已经成功，请核对后再试')
  }
  await loseAnswer(40)
  // Another number makes it a different order. It is still held back until the user has heard that
  // the one for two pieces went in, so `counts` shows just that one.
  await app.tap('增加')
  await confirm(60)
  await app.toast('上次提交的内容已经成功，请核对后再提交')
  expect(counts()).toEqual([2])

  await loseAnswer(60)
  // The doubt about the last order has to survive a reload, although the form starts again with
  // one piece. After the warning, the same order goes through at the second attempt.
  await app.reload()
  await confirm(20)
  await app.toast('上次提交的内容已经成功，请核对后再提交')
  expect(counts()).toEqual([3, 2])
  await confirm(20)
  await app.toast('兑换成功')
  expect(counts()).toEqual([1, 3, 2])
})

test('who redeems a thing again pays for it once, at the price that they have read', async ({
  app,
  school,
}) => {
  const { classTeacher } = school.people
  const book = find(school, '错题本')
  const before = { points: pointsOf(school, classTeacher), records: redeemed(school, classTeacher).length }
  const redeem = 'api-Integral/Shop/Redeem/AddShopRedeem'
  await app.as(classTeacher)
  await app.open(`${staff}/index`)
  const open = () =>
    app.tap(app.top.locator('.commodity-card').filter({ hasText: book.name }).getByRole('button'))
  const confirm = async (points: number) => {
    await app.tap('确定兑换')
    await app.sees(`本次需要扣减${points}积分，确定兑换？`)
    await app.tap('确定')
  }
  await open()
  await confirm(20)
  await app.toast('兑换成功')
  await app.shows(`${staff}/index`)
  await app.back()

  await open()
  await app.sees('20积分')
  // Changed while the form still shows 20, so the question has to name the new price before
  // anything is taken.
  book.points = 25
  // The equal one of a moment ago is not this one.
  school.fail(redeem, { drop: true })
  await confirm(25)
  // This order never reached the school. The records hold an equal one from just before, and
  // taking that for this one would report a success that did not happen.
  await app.toast('没有收到回应，可能已经成功，请核对后再试')
  // Now the order does go in and the records can be read, so the app finds it there and reports
  // success without its answer. 20 and 25 points make the 45 below.
  school.fail(redeem, { lost: true })
  await confirm(25)
  await app.toast('兑换成功')
  expect(pointsOf(school, classTeacher)).toBe(before.points - 45)
  expect(redeemed(school, classTeacher)).toHaveLength(before.records + 2)
})

test('of two who want the last piece one has it, and the other has lost nothing', async ({ app, school }) => {
  const { classTeacher, parentOfOne } = school.people
  const book = find(school, '海底有什么')
  // Without a price in money, the order is decided by points and stock alone, with no payment in
  // between.
  book.money = 0
  const before = pointsOf(school, parentOfOne)
  school.points.add(parentOfOne.identities()[0]!, 100)
  school.pointsAddresses.add(parentOfOne, {
    userName: '外婆',
    telephone: '1234567',
    sex: 2,
    address: '老街1号',
    isDefault: 1,
  })
  const other = await app.another()
  // Both phones stand at the question before either confirms, so each has seen the last piece as
  // available.
  for (const [phone, who, store] of [
    [app, classTeacher, staff],
    [other, parentOfOne, child],
  ] as const) {
    await phone.as(who)
    await phone.open(`${store}/submitOrder`, { id: book.id })
    await phone.tap('确定兑换')
  }
  await app.tap('确定')
  await app.toast('兑换成功')
  await other.tap('确定')
  await other.toast('库存不足')
  // The 100 points added above are all still there, as a refused order takes nothing.
  expect(pointsOf(school, parentOfOne)).toBe(before + 100)
  expect(book.stock).toBe(0)
})

test('the school hands nobody what is not theirs', async ({ school }) => {
  const { classTeacher, gradeLeader, parentOfTwo } = school.people
  const ask = async (account: Account, path: string, fields: Record<string, unknown> = {}) => {
    const headers: Record<string, string> = { cid: 'phone', token: account.identities()[0]!.token }
    const login = { username: account.telephone, password: account.password }
    const signedIn = await school.answer({ path: 'api-user/login', entries: Object.entries(login), headers })
    // Added to the same headers after signing in, so the request that follows carries the
    // identity's token and the account's.
    headers.accttoken = (signedIn.data as { acctToken: string }).acctToken
    return school.answer({ path, entries: Object.entries(fields), headers })
  }
  // What is given comes last and replaces the defaults, which describe a valid order of one piece
  // for collection.
  const order = (given: object) => ({
    commodityId: find(school, '错题本').id,
    redeemNum: 1,
    redeemType: 2,
    shippingTelephone: '1234567',
    ...given,
  })
  const [own] = redeemed(school, classTeacher)
  const [home] = school.pointsAddresses.of(classTeacher)
  // A single blank instead of an address would pass a check for empty text alone.
  school.pointsAddresses.add(gradeLeader, { ...home!, address: ' ', isDefault: 1 })
  const [nowhere] = school.pointsAddresses.of(gradeLeader)
  const redeem = 'api-Integral/Shop/Redeem/AddShopRedeem'
  // Type 1 needs the id of an address, and both a stranger's address and a blank one are refused.
  // A number of -2 would turn the price into a gain.
  for (const [account, path, fields, reason] of [
    [gradeLeader, 'api-Integral/Shop/Redeem/SelShopRedeemById', { id: own!.id }, '兑换记录不存在'],
    [gradeLeader, redeem, order({ redeemType: 1, addressId: home!.id }), '地址不存在或已被删除'],
    [gradeLeader, redeem, order({ redeemType: 1, addressId: nowhere!.id }), '请先填写详细地址'],
    [gradeLeader, redeem, order({ redeemNum: -2 }), '请选择兑换数量'],
    [gradeLeader, redeem, order({ redeemNum: 1000 }), /库存不足，仅剩\d+件/],
    [parentOfTwo, redeem, order({}), '这里是教师的积分，请先切换身份'],
    [parentOfTwo, 'api-Integral/SignIn/Sign', {}, '签到仅限教师'],
  ] as const) {
    const answer = await ask(account, path, fields)
    expect(answer.code, path).toBe(0)
    expect(answer.msg).toMatch(reason)
    // A refusal gives its reason twice, as message and as data.
    expect(answer.data).toBe(answer.msg)
  }
})
