/*
 * Has the password write refused, lost or delayed, and checks which word the person reads and
 * whether the page asks for its record again. Each test starts on try/write with the name already
 * on the screen, so the first reading of the details is over before any calls are counted. The
 * answer to come is set with school.fail ahead of the sending.
 */
import { expect, type Phone, test } from '../fixtures'
import type { Hands } from '../harness/main'

declare const hands: Hands

/** Writes that the service refuses, or that nobody knows the end of. */

const write = 'api-user/updatePassword'
const details = 'api-user/getUserInfo'

async function typeAndSend(app: Phone): Promise<void> {
  await app.fill('新密码', '654321')
  await app.tap('提交')
}

test.beforeEach(async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.openTry('try/write')
  await app.sees(school.people.classTeacher.identities()[0]!.userName)
})

// A plain 500 reads as a failure, while a lost answer, with or without a 504, warns that the write
// may have gone through.
for (const [name, how, word] of [
  ['refused', { msg: '已经有人改过了' }, '已经有人改过了'],
  ['lost', { lost: true }, '没有收到回应，可能已经成功，请核对后再试'],
  ['lost at a gateway', { lost: true, status: 504 }, '没有收到回应，可能已经成功，请核对后再试'],
  ['failed', { status: 500 }, '网络或服务器出错'],
] as const) {
  test(`a write that was ${name} says so, shows how things stand and keeps what was typed`, async ({
    app,
    school,
  }) => {
    // Counted before the write, so that the one call more is the reading that follows it.
    const before = school.calls(details).length
    school.fail(write, how)
    await typeAndSend(app)
    await app.toast(word)
    await expect.poll(() => school.calls(details).length).toBe(before + 1)
    await expect(app.top.getByLabel('新密码')).toHaveValue('654321')
    await expect(app.page.getByRole('status')).toHaveCount(0)
  })
}

test('a place without its record says why, and fills when it can be had', async ({ app, school }) => {
  school.fail(details, { drop: true })
  await app.openTry('try/write')
  await app.sees('网络连接失败，请稍后重试')
  await app.tap('重新加载')
  await app.sees(school.people.classTeacher.identities()[0]!.userName)
})

test('whoever goes back before the page does sees what they have changed, too', async ({ app, school }) => {
  await app.page.evaluate(() => hands.open('/try/write' as never))
  await app.shows('try/write')
  await app.sees(school.people.classTeacher.identities()[0]!.userName)
  // Two pages of the same kind are open by now and both have read the details. The one further
  // call comes from the page that is returned to.
  const before = school.calls(details).length
  school.fail(write, { body: JSON.stringify({ code: 1 }) })
  await typeAndSend(app)
  await app.toast('修改成功')
  await app.back()
  await expect.poll(() => school.calls(details).length).toBe(before + 1)
})

test('whoever has left when their sign-in ends reads that nothing was changed', async ({ app, school }) => {
  await app.page.evaluate(() => hands.open('/try/write' as never))
  await app.shows('try/write')
  // The answer takes two seconds, so that both backs, the warned one and the one that leaves, come
  // before it.
  school.fail(write, { code: 2001, delay: 2000 })
  await typeAndSend(app)
  await app.back()
  await app.toast('正在处理，再按一次退出')
  await app.back()
  await app.toast('登录已失效，刚才的操作没有完成')
  await app.shows('pages_other/login/login')
})
