/*
 * Asks the meal endpoints directly, without a browser page, as five different accounts. Each
 * request in the table must be refused with a reason, and the orders must stay as they were. After
 * that, two reads show that the teacher does not get the colleague's order while the head does.
 */
import { expect } from '@playwright/test'
import dayjs from 'dayjs'
import { Client, test } from '../school/client'
import { cookOf } from './days'

test('only the canteen runs the kitchen, only the head reads who eats what, and nobody orders for others', async ({
  server,
}) => {
  const { school } = server
  const { meals, people } = school
  const sign = async (account = people.classTeacher) => {
    const client = new Client(server)
    const identity = await client.as(account)
    return { client, identity }
  }
  const [teacher, colleague, parent, cook, head] = await Promise.all(
    [people.classTeacher, people.gradeLeader, people.parentOfOne, cookOf(school), people.head].map(sign),
  )
  // Counted from the school's today, not from the clock of the machine; 25 days stay within the
  // order window, which reaches at least 28 days ahead (see rules.test.ts).
  const day = dayjs(school.today()).add(25, 'day').format('YYYY-MM-DD')
  const menu = meals.offer(teacher!.identity.schoolId, day, 1, '米饭')
  const late = meals.offer(teacher!.identity.schoolId, school.today(), 4, '粥')
  const foreign = meals.offer(102, day, 1, '米饭')
  const theirs = meals.order(colleague!.identity.id, menu)
  const supplement = meals.order(colleague!.identity.id, late, 1, 1)
  // A deep copy, because an order changed in place would change in a mere reference too, and the
  // comparison below would miss it.
  const before = structuredClone(meals.orders)

  const range = { startDateTime: day, endDateTime: day }
  const line = { id: null, num: 1, menuId: menu.id }
  const list = (...lines: object[]) => ({ List: JSON.stringify(lines) })
  // The AddOrder rows vary one good line: the id of a colleague's order, a menu of school 102,
  // today's menu, num 0, or no line at all.
  const refused: [typeof teacher, path: string, fields: Record<string, string>][] = [
    [teacher, 'Menu/AddOrderMenu', { dateTime: day, packageId: '2', menuBody: '面' }],
    [teacher, 'Menu/EditOrderMenu', { id: String(menu.id), menuBody: '面' }],
    [teacher, 'Menu/DelOrderMenu', { id: String(menu.id) }],
    [teacher, 'EndTime/EditEndTime', { endTime: '23:00' }],
    [teacher, 'selTeacherAll', {}],
    [teacher, 'selOrderRepair', { time: school.today() }],
    [teacher, 'AddOrder', { ...list(line), repair: '1', userId: String(colleague!.identity.id) }],
    [teacher, 'CancelOrder', { id: String(theirs.id) }],
    [teacher, 'CancelOrder', { id: String(supplement.id), repair: '1' }],
    [teacher, 'AddOrder', list({ ...line, id: theirs.id })],
    [teacher, 'AddOrder', list({ ...line, menuId: foreign.id })],
    [teacher, 'AddOrder', list({ ...line, menuId: late.id })],
    [teacher, 'AddOrder', list({ ...line, num: 0 })],
    [teacher, 'AddOrder', list()],
    [teacher, 'OrderDetailed', { ...range, type: '1' }],
    [cook, 'OrderDetailed', { ...range, type: '1' }],
    [cook, 'AddOrder', { ...list(line), repair: '1' }],
    [parent, 'Menu/TeacherOrderMenu', range],
    [parent, 'AddOrder', list(line)],
  ]
  for (const [who, path, fields] of refused) {
    const answer = await who!.client.ask(`api-Order/${path}`, fields)
    // The pattern /./ asks for at least one character, so a refusal without words fails too.
    expect(answer, path).toMatchObject({ code: 0, msg: expect.stringMatching(/./), data: null })
  }
  expect(meals.orders).toEqual(before)

  expect((await teacher!.client.ask('api-Order/SelWeekOrder', range)).data).toEqual([])
  // The colleague's second order is for today and so outside the range, which leaves 1.
  expect((await head!.client.ask('api-Order/OrderDetailed', { ...range, type: '1' })).data).toEqual({
    teacherData: [{ userId: colleague!.identity.id, userName: '梁国平', orderCunt: 1 }],
    OrderMeunNumber: 1,
  })
})
