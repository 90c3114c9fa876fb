import { expect } from '@playwright/test'
import type { SchoolServer } from '../../school/server'
import { Client, test } from './client'

/** A phone's event stream: what arrived until something new did. */
async function listen({ url }: SchoolServer, cid: string) {
  const response = await fetch(`${url}/schoolApp/push?cid=${cid}`)
  const reader = response.body!.pipeThrough(new TextDecoderStream()).getReader()
  // Kept across calls of hears, so text that arrived earlier still counts, and a message split
  // over several chunks is found once its parts are joined.
  let text = ''
  return {
    async hears(expected: string) {
      while (!text.includes(expected)) text += (await reader.read()).value
      return text
    },
  }
}

test('a message reaches the phones of its receiver, also after a broken line', async ({ server, client }) => {
  const { people, messages, push } = server.school
  const neighbour = new Client(server)
  // Set before signing in, so that the sign-in requests already carry the cid.
  client.headers.cid = 'mother'
  neighbour.headers.cid = 'neighbour'
  const mother = await client.as(people.parentOfTwo)
  const father = await neighbour.as(people.parentOfOne)

  const line = await listen(server, 'mother')
  messages.send({
    to: mother,
    title: '班级通知',
    body: '明天春游',
    openPage: '/pages/notice?id=1',
    menuKey: 'ClassNotice',
  })
  expect(await line.hears('明天春游')).toContain('"openPage":"/pages/notice?id=1"')

  // The next message is sent while no line is open, so the new line has to deliver what was
  // missed.
  push.hangUp()
  messages.send({ to: mother, title: '班级通知', body: '改到周五' })
  await (await listen(server, 'mother')).hears('改到周五')

  messages.send({ to: father, title: '提醒', body: '家长会' })
  const other = await listen(server, 'neighbour')
  // Everything that came before the expected text is returned too, so a message meant for the
  // mother would be seen here if it had arrived first.
  expect(await other.hears('家长会')).not.toContain('春游')
})

test('unread counts fall as messages are read, and as what they are about is withdrawn', async ({
  server,
  client,
}) => {
  const { people, classes, messages, notices, homework, clockTasks, terms } = server.school
  const identity = await client.as(people.classTeacher)
  messages.send({ to: identity, title: '请假', body: '新的请假', menuKey: 'Leave' })
  messages.send({ to: identity, title: '通知', body: '新的通知', menuKey: 'Notice' })

  // Uses whatever identity the client has at the moment of the call, so after the later sign-in it
  // counts for the parent.
  const counts = () => client.ask('api-msg/getSysMsg').then(({ data }) => data)
  expect(await counts()).toEqual({ flag: 1, listSize: 2, Leave: 1, Notice: 1 })
  // The newest message comes first, so data[0] is the notice. Asking for its detail also marks it
  // read: listSize drops from 2 to 1 and the Notice key disappears.
  const { data } = await client.ask<{ id: number }[]>('api-msg/msgStatus', { page: '1', status: '0' })
  expect(await client.ask('api-msg/sysMsgDetail', { id: String(data[0].id) })).toMatchObject({
    data: { body: '新的通知' },
  })
  expect(await counts()).toEqual({ flag: 1, listSize: 1, Leave: 1 })
  messages.markRead(identity, { menuKey: 'Leave' })
  expect(await counts()).toEqual({ flag: 0, listSize: 0 })

  const to = classes.grade3class1
  const [notice, asking] = (['reading', 'confirmation'] as const).map(receipt =>
    notices.publish({ to, receipt }),
  )
  const work = homework.give({ to: [to] })
  homework.remind(work)
  const task = clockTasks.publish({ to })
  const form = terms.publish({ publisher: identity, toClassIds: [to.classId] })
  await client.as(people.parentOfOne)
  // Two notices, a homework plus its reminder, one clock task and one form: 2 + 2 + 1 + 1 = 6.
  const waiting = { ClassNotice: 2, SynchronousTraining: 2, ClockIn: 1, InfoGather: 1 }
  expect(await counts()).toEqual({ flag: 1, listSize: 6, ...waiting })
  // Nothing is read by the parent here; taking back the four kinds of items must clear all six
  // messages.
  for (const one of [notice!, asking!]) notices.remove(one)
  homework.withdraw(work)
  clockTasks.remove(task)
  terms.halt(form, 3)
  expect(await counts()).toEqual({ flag: 0, listSize: 0 })
})

test('what one parent has done no longer waits for the other', async ({ server, client }) => {
  const { directory, todos } = server.school
  const child = directory.students.find(student => directory.parentsOf(student).length === 2)!
  const [mother, father] = directory.parentsOf(child)
  todos.add({ to: [mother, father], id: 7, type: 2, pagePath: '/pages/homework?id=7', content: '口算' })
  todos.add({ to: [mother, father], id: 8, type: 8, pagePath: '', name: '春游' })

  await client.as(directory.account(father.telephone)!)
  const list = (fields = {}) => client.ask('api-backlog/backlogList', fields).then(({ data }) => data)
  expect(await list()).toMatchObject([{ id: 8 }, { id: 7, pagePath: '/pages/homework?id=7' }])
  expect(await list({ type: '2' })).toMatchObject([{ id: 7 }])
  todos.done('/pages/homework?id=7', [mother!])
  expect(await list()).toMatchObject([{ id: 8 }])
})
