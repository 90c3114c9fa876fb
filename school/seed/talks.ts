/*
 * Fills the dialogs with talks between the known people and a class group, adds a line to a child,
 * and sends a month of messages to everyone. All times are worked out backwards from the school's
 * clock, and each talk is written from its oldest line to its newest.
 */
import dayjs from 'dayjs'
import type { Account, Identity } from '../records/types'
import type { School } from '../school'
import { personOf } from '../messages/person'

const news = [
  ['食堂本周食谱', '本周食谱已经更新，每天两荤两素一汤，欢迎查看。'],
  ['图书漂流活动', '图书角新到 60 本童书，孩子可以借回家读一周。'],
  ['放学时间提醒', '今天放学时间不变，请在校门外的等候区有序等候。'],
  ['天气提醒', '明天有雨降温，请给孩子备好雨具和外套。'],
  ['系统维护通知', '今晚 23:00 至次日 1:00 系统维护，期间部分功能可能打不开。'],
  ['眼保健操评比', '本月眼保健操评比结果已公布，谢谢大家一起爱护眼睛。'],
]

/** What visitors find when they look around: talks that go on, a group, and the messages of a month. */
export function leaveTalks(school: School): void {
  const { people, classes, dialogs, childLine, messages } = school
  const first = (account: Account) => account.identities()[0]!
  // A larger number lies further back, so `3 * day - 8` is eight minutes after `3 * day`.
  const ago = (minutes: number) =>
    dayjs(school.now()).subtract(minutes, 'minute').format('YYYY-MM-DD HH:mm:ss')
  const day = 24 * 60

  // `mine` is seen from `one`: true writes the line as `one`, false as `other`. Swapping the first
  // two arguments swaps all the speakers.
  function talk(one: Identity, other: Identity, lines: [minutes: number, mine: boolean, text: string][]) {
    const dialog = dialogs.between(one, other)
    for (const [minutes, mine, text] of lines)
      dialogs.write(dialog, personOf(mine ? one : other), text, ago(minutes))
  }

  const teacher = first(people.classTeacher)
  const mother = first(people.parentOfTwo)
  const father = first(people.parentOfOne)
  const group = dialogs.found(
    '三年级1班家校群',
    classes.grade3class1,
    '欢迎加入班级群，这里只聊孩子在校的事。',
    ago(40 * day),
  )
  dialogs.write(group, personOf(teacher), '各位家长好，周五下午三点开放课堂，欢迎来听课。', ago(3 * day))
  dialogs.write(group, personOf(father), '收到，我一定到。', ago(3 * day - 8))
  talk(teacher, father, [
    [9 * day, false, '陈老师，沐阳最近上课积极吗？'],
    [9 * day - 30, true, '很积极，口算也快了不少，继续保持。'],
  ])
  talk(mother, teacher, [
    [2 * day, true, '陈老师您好，知夏的水杯好像落在教室了。'],
    [2 * day - 15, false, '找到了，放在她抽屉里，放学会带回去。'],
    [2 * day - 12, true, '太好了，谢谢老师！'],
    [20, false, '知夏今天的作文写得很好，已经贴在班级墙上，您有空可以看看。'],
  ])
  talk(first(people.head), teacher, [[5 * day, true, '静怡，下周的教研课准备得怎么样了？']])
  talk(first(people.gradeLeader), first(people.subjectTeacher), [
    [6 * day, true, '俊峰，三年级2班周三的英语课能和语文换一下吗？'],
    [6 * day - 5, false, '可以，没问题。'],
  ])
  const afterSchool = '放学在东门等妈妈，先把数学作业写完。'
  // The id of a parent's identity serves as the id of the child; `leaveWork` finds a child in the
  // same way.
  childLine.say({ studentId: mother.id }, mother.telephone, { content: afterSchool }, ago(day))

  const guests = Object.values(people).flatMap(account => account.identities())
  // Runs from 30 down to 1, so the oldest message is sent first and none falls on today, where its
  // fixed hour might still lie ahead.
  for (let days = 30; days > 0; days--) {
    // The remainder runs from 0 to 5 and so always hits one of the six entries: day 30 takes the
    // first, day 29 the last.
    const [title, body] = news[days % news.length]!
    // Keeps only the date, the first ten characters, and sets the hour by odd or even days.
    const time = `${ago(days * day).slice(0, 10)} ${days % 2 ? '07:35:00' : '16:20:00'}`
    messages.send({ to: guests, title, body, time })
  }
  // Runs after all the sending, as it needs the full list. The first three messages of each guest
  // keep their flag; the rest get 0.
  for (const guest of guests) for (const message of messages.of(guest).slice(3)) message.readFlag = 0
}
