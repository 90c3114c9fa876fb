/*
 * Checks who may read, answer and sign a notice, by sending requests under different accounts.
 * `publish` places a notice for two families directly in the school; clients then open it or
 * submit to it, and the tests read the effect from the same notice object, whose receipts change
 * in place. A parent has one receipt per child, so the order of the receipts matters in the
 * comparisons.
 */
import { expect } from '@playwright/test'
import type { NewNotice } from '../../school/notices/notice'
import type { SchoolServer } from '../../school/server'
import { Client, test } from '../school/client'

/**
 * `as const` makes this a tuple of fixed length, which can be spread into the parameters of
 * `upload`.
 */
const picture = ['签名.png', 'png', 'image/png'] as const

function publish({ school }: SchoolServer, receipt: NewNotice['receipt']) {
  const { classTeacher, parentOfTwo, parentOfOne } = school.people
  // The receipts follow this order: the two children of one parent, then the child of the other.
  // [false, true, false] therefore means that only the second child has been answered for.
  const to = [parentOfTwo, parentOfOne].flatMap(account => account.identities())
  return school.notices.publish({ to, receipt, publisher: classTeacher.identities()[0] })
}

test('parents answer for their own children alone, with a signature of their own', async ({ server }) => {
  const { people } = server.school
  const notice = publish(server, 'signature')
  const [daughter, son] = people.parentOfTwo.identities()
  const mother = new Client(server)
  const father = new Client(server)
  await mother.as(people.parentOfTwo)
  await father.as(people.parentOfOne)
  const { data: hers } = await mother.upload(...picture)
  const { data: his } = await father.upload(...picture)
  // Without an attachment the field is left out altogether, because spreading `undefined` adds
  // nothing to the object.
  const submit = (client: Client, person: number, attachment?: number) =>
    client.ask('api-notice/class/submitClassNoticeDetail', {
      id: `${notice.id}`,
      user_id: `${person}`,
      ...(attachment && { attachmentsId: `${attachment}` }),
    })

  // Each refusal breaks one rule: answering for another family's child, signing with somebody
  // else's file, and sending no signature.
  expect(await submit(father, daughter!.id, his.id)).toMatchObject({ code: 0, msg: '这条通知不需要您提交' })
  expect(await submit(mother, son!.id, his.id)).toMatchObject({ code: 0, msg: '只能修改自己上传的附件' })
  expect(await submit(mother, son!.id)).toMatchObject({ code: 0, msg: '请先签名' })
  // Checked before the valid attempt, so that a refusal which nevertheless wrote a receipt would
  // be noticed.
  expect(notice.receipts.some(({ given }) => given)).toBe(false)
  // Whichever child is chosen in the app, the mother answers for both.
  expect(await submit(mother, son!.id, hers.id)).toMatchObject({ code: 1 })
  expect(notice.receipts.map(({ given }) => given)).toEqual([false, true, false])
})

test('a signature is shown to its signer and the publisher, a notice to those it concerns', async ({
  server,
}) => {
  const { people } = server.school
  const notice = publish(server, 'signature')
  const id = `${notice.id}`
  const mother = new Client(server)
  await mother.as(people.parentOfTwo)
  const { data: signature } = await mother.upload(...picture)
  const attachmentsId = `${signature.id}`
  await mother.ask('api-notice/class/submitClassNoticeDetail', { id, attachmentsId })

  // Gives three kinds of result: true or false for whether the address of the signature occurs
  // anywhere in the answer, or the message when the notice itself is refused.
  const seen = async (account: keyof typeof people) => {
    const reader = new Client(server)
    await reader.as(people[account])
    const answer = await reader.ask('api-notice/class/classNoticeDetail', { id })
    return answer.code === 1 ? JSON.stringify(answer.data).includes(signature.fileUrl) : answer.msg
  }
  expect(await seen('parentOfTwo')).toBe(true)
  expect(await seen('classTeacher')).toBe(true)
  // The other parent may read the notice, so the answer succeeds, but it must not carry the
  // signature's address.
  expect(await seen('parentOfOne')).toBe(false)
  expect(await seen('subjectTeacher')).toBe('您不在这条通知的接收范围内')
  expect(await mother.ask('api-notice/class/expediting', { id })).toMatchObject({ msg: '只有发布人可以催交' })
})

test('whoever is teacher and parent answers in either role, whichever is chosen', async ({
  server,
  client,
}) => {
  const { people, notices } = server.school
  const [teacher, parent] = people.teacherAndParent.identities()
  const receipt = 'confirmation'
  // One notice goes to each role of the same account. Signed in with 0 the child's notice is
  // answered, with 1 the one for the staff, so the chosen role is crossed both times.
  const toChild = notices.publish({ to: [parent!], receipt })
  const toStaff = notices.publish({
    family: 'school',
    to: [teacher!],
    publisher: people.head.identities()[0],
    receipt,
  })
  const answer = async (path: string, { id }: { id: number }, user_id?: number) =>
    client.ask(path, { id: String(id), ...(user_id && { user_id: String(user_id) }) })

  await client.as(people.teacherAndParent, 0)
  const opened = await answer('api-notice/class/classNoticeDetail', toChild)
  // Opening already marks the child's entry as read, although the confirmation is still to be
  // given.
  expect(opened).toMatchObject({ data: { myTerm: [{ userId: parent!.id, isRead: 1 }] } })
  await answer('api-notice/class/submitClassNoticeDetail', toChild, parent!.id)
  await client.as(people.teacherAndParent, 1)
  await answer('api-notice/school/submitSchoolNoticeDetail', toStaff)
  expect([toChild, toStaff].map(({ receipts }) => receipts.map(({ given }) => given))).toEqual([
    [true],
    [true],
  ])
})

test('who opens a notice has read it, for each child; whoever must confirm it has not answered yet', async ({
  server,
  client,
}) => {
  const toRead = publish(server, 'reading')
  const toConfirm = publish(server, 'confirmation')
  const reader = await client.as(server.school.people.parentOfTwo)
  for (const { id } of [toRead, toConfirm]) {
    await client.ask('api-notice/class/classNoticeDetail', { id: `${id}` })
  }
  // With plain reading, opening counts as the answer for both children at once; the third receipt
  // belongs to the other family and stays open.
  expect(toRead.receipts.map(({ given }) => given)).toEqual([true, true, false])
  expect(toConfirm.receipts.map(({ given }) => given)).toEqual([false, false, false])
  // The message about the notice to be confirmed is read too: an outstanding answer does not keep
  // it unread.
  expect(server.school.messages.unread(reader)).toEqual([])
})
