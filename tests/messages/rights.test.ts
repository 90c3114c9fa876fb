/*
 * Sends requests straight to the service, without the app, to check the rules it enforces itself.
 * Clients sign in as different people against one shared school, and the tests compare the answers
 * with the state held there. Refusals are checked by their message or code, and some also by the
 * absence of any stored trace.
 */
import { expect } from '@playwright/test'
import { Client, test } from '../school/client'

test('nobody writes as somebody else, to strangers, or into the talk of others', async ({
  server,
  client,
}) => {
  const { people, dialogs } = server.school
  const [teacher] = people.classTeacher.identities()
  const [father] = people.parentOfOne.identities()
  const [stranger] = people.kindergartenParent.identities()
  const mother = await client.as(people.parentOfTwo)
  const to = (person = teacher!) => ({
    accept_user_id: String(person.id),
    accept_telephone: person.telephone,
  })

  // These fields name another sender. The answer must still carry the identity of the signed-in
  // mother.
  const forged = {
    send_user_id: String(father!.id),
    send_telephone: father!.telephone,
    send_user_name: '校长',
  }
  const sent = await client.ask('api-msg/sendMsg', { ...forged, ...to(), content: '您好' })
  expect(sent.data).toMatchObject([{ sendUserName: '林知夏的妈妈', sendTelephone: mother.telephone }])
  const refused = await client.ask('api-msg/sendMsg', { ...to(stranger), content: '您好' })
  expect(refused).toMatchObject({ code: 0, msg: '对方不在您的通讯录中' })

  const other = new Client(server)
  await other.as(people.parentOfOne)
  // The talk exists because the mother's first message created it; the father is no member.
  const dialog_id = String(dialogs.dialogs[0]!.id)
  for (const operation of ['msgLookUp', 'sendMsg'])
    expect(await other.ask(`api-msg/${operation}`, { dialog_id, content: '?' })).toMatchObject({
      msg: '对话不存在',
    })
  // The forged fields named this very father, so an empty list also shows that the message was not
  // booked under him.
  expect(await other.ask('api-msg/msgDialogList')).toMatchObject({ data: [] })
})

test('who has left a child hears no more of its class', async ({ server, client }) => {
  const { people, classes, dialogs, directory } = server.school
  const members = directory.parentsOf(classes.grade3class1)
  const group = dialogs.found('家校群', members, '欢迎加入')
  const mother = await client.as(people.parentOfTwo)
  // The id of a parent's identity is that of the child, which is why it serves as the student id
  // here.
  await client.ask('api-user/removeBindStu', { student_id: String(mother.id) })
  dialogs.write(group, group.members.at(-1)!, '名单见附件')
  // Counts telephones instead of members, since a parent with two children in the class would be
  // listed twice but reads on one phone.
  const families = new Set(members.map(({ telephone }) => telephone))
  // Two families' phones are left out: the writer, who is the last member, and the mother who has
  // gone. She has to be unbound before the message is written.
  expect(group.unread.size).toBe(families.size - 2)
  expect(group.unread).not.toContain(mother.telephone)
})

test('only the family speaks to a child, with recordings of its own', async ({ server, client }) => {
  const { people } = server.school
  const mother = await client.as(people.parentOfTwo)
  const studentId = String(mother.id)
  const neighbour = new Client(server)
  await neighbour.as(people.parentOfOne)
  for (const operation of ['msgList', 'sendMsg'])
    expect(await neighbour.ask(`api-cfm/${operation}`, { studentId, content: '?' })).toMatchObject({
      msg: '只能联系自己的孩子',
    })

  const { data: foreign } = await neighbour.upload('a.mp3', 'sound', 'audio/mpeg')
  // One recording was uploaded by the neighbour, the other lies outside the service. Neither may
  // be sent in the mother's name.
  for (const fileUrl of [foreign.fileUrl, 'https://elsewhere.example/a.mp3']) {
    const answer = await client.ask('api-cfm/sendMsg', { studentId, typeFlag: '2', fileUrl, duration: '5' })
    expect(answer.code).toBe(0)
  }
  // Shows that the refused attempts, the neighbour's and the two recordings, left nothing behind.
  expect(await client.ask('api-cfm/msgList', { studentId })).toMatchObject({ data: [] })
})
