/*
 * Sends requests straight to the school's service as different people and expects a refusal to
 * every one, with code 0 and an exact message. One order, one future lesson and one open exchange
 * are set up first, because the cases refer to them by id. A single loop then signs in, asks and
 * compares case by case. At the end the number of registrations and the lesson's teacher must be
 * what they were.
 */
import { expect } from '@playwright/test'
import { test } from '../school/client'
import { courseOf } from './term'

test('care belongs to the child, the lesson to its teacher, and prices to the school', async ({
  server,
  client,
}) => {
  const { school } = server
  const { people } = school
  const drama = courseOf(school, '英语戏剧社')
  const basic = courseOf(school, '三年级晚托班')
  const order = school.care.registrations.find(one => one.student.userName === '林知夏')!
  const lesson = drama.lessons.find(({ day }) => day > school.today())!
  // This has to stand before the table, which uses its id. The applicant may not agree to it, the
  // colleague asked may not withdraw it, and the last case asks for the same lesson again.
  const exchange = school.lessonExchange.ask(lesson, basic.teacher)
  const refundDate = basic.lessons.at(-1)!.day

  const cases: [who: keyof typeof people, path: string, fields: Record<string, unknown>, msg: string][] = [
    ['parentOfOne', 'stu/myCourse', { studentId: 20001 }, '只能查看和报名自己的孩子'],
    ['parentOfOne', 'stu/orderDetail', { id: order.id }, '订单不存在'],
    ['parentOfOne', 'stu/refund', { id: order.id, money: 0, refundDate }, '订单不存在'],
    [
      'parentOfTwo',
      'stu/refund',
      { id: order.id, money: 1, refundDate },
      '退款金额已变化，请重新选择退课时间',
    ],
    [
      'parentOfTwo',
      'stu/refund',
      { id: order.id, money: 0, refundDate: '2999-01-01' },
      '课程在这天之前已结束，请重新选择退课时间',
    ],
    ['parentOfTwo', 'stu/refund', { id: order.id, refundDate: school.today() }, '退课时间不能小于当前时间'],
    [
      'parentOfTwo',
      'stu/wxPreOrder',
      { id: drama.id, studentId: 20001, money: 0.01 },
      '金额已变化，请核对后再支付',
    ],
    ['parentOfTwo', 'stu/register2', { id: drama.id, studentId: 20001 }, '该课程需要先支付'],
    ['parentOfTwo', 'stu/register', { id: basic.id, studentId: 20002 }, '该课程不适合孩子所在的年级'],
    ['gradeLeader', 'api/selPostRegistration', { id: lesson.id }, '只能查看自己的托管课堂'],
    ['subjectTeacher', 'api/postRegistration', { id: lesson.id, studentList: '[]' }, '只能在上课当天操作'],
    ['gradeLeader', 'adjust/waitAdjustDetail', { id: exchange.id }, '只能查看与自己有关的调课'],
    ['subjectTeacher', 'adjust/updateAdjust', { id: exchange.id, status: 2 }, '只有被调课老师可以处理'],
    ['classTeacher', 'adjust/updateAdjust', { id: exchange.id, status: 3 }, '只有申请人可以撤销'],
    [
      'subjectTeacher',
      'adjust/commitAdjust',
      { teacherId: 1001, courseNum: lesson.id },
      '所选课程已不能调课，请重新选择',
    ],
  ]
  const groups = { stu: 'trusteeship-stu', api: 'api-trusteeship', adjust: 'trusteeship-adjust' }
  const before = school.care.registrations.length
  for (const [who, path, fields, msg] of cases) {
    await client.as(people[who])
    const [group, name] = path.split('/') as [keyof typeof groups, string]
    // Fields go out as text, so money 0 is sent as "0" and is not left out.
    const texts = Object.fromEntries(Object.entries(fields).map(([key, value]) => [key, String(value)]))
    const answer = await client.ask(`${groups[group]}/${name}`, texts)
    expect(answer, `${who} ${path}`).toMatchObject({ code: 0, msg })
  }
  // A refusal must also leave nothing behind: an order written before the error was raised would
  // show here.
  expect(school.care.registrations).toHaveLength(before)
  expect(lesson.teacher).toBe(drama.teacher)
})
