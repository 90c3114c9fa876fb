/*
 * Puts open tasks before the visitors: notices to answer, leave to decide, homework, a post in the
 * circle, and then what the four helpers add. It calls the same features that serve the visitors,
 * on a school that is already built. Dates are taken from the school's clock, so the work is due
 * today or in the days after.
 */
import dayjs from 'dayjs'
import type { Account } from '../records/types'
import type { School } from '../school'
import { leaveCare } from './care'
import { leaveClockTasks } from './clock-tasks'
import { leaveForms } from './forms'
import { leaveOrders } from './shop'

/** Leaves something for each visitor to do: tests begin with a school where nobody owes anything. */
export function leaveWork(school: School): void {
  const { people, classes, directory, roll, notices, leave, staffLeave, circle, circleRecords, homework } =
    school
  const first = (account: Account) => account.identities()[0]!
  const today = school.today()
  const tomorrow = dayjs(school.now()).add(1, 'day').format('YYYY-MM-DD')
  // Spread into the two children's leaves and the staff leave below, so all three cover tomorrow
  // from 08:00 to 17:30.
  const wholeDay = { startTime: `${tomorrow} 08:00`, endTime: `${tomorrow} 17:30` }

  notices.publish({
    to: classes.grade3class1,
    receipt: 'signature',
    title: '周末安全提醒，请家长签名',
    content:
      '各位家长：\n周末请看护好孩子，不到水边玩耍，骑车戴好头盔，过马路走斑马线。\n请阅读后签名，周日晚上之前完成。',
  })
  notices.publish({
    to: classes.kindergarten1,
    receipt: 'confirmation',
    title: '明天开放日，请确认是否到场',
    content: '各位家长：明天 9:00 是班级开放日，欢迎来看看孩子们的一天。收到请确认。',
  })
  // Addressed by `schoolId` alone, where the two notices above name a class.
  notices.publish({
    to: { schoolId: first(people.head).schoolId },
    family: 'school',
    receipt: 'confirmation',
    title: '下周教研安排',
    content: '各位老师：下周三 14:30 在三楼会议室教研，请带好听课记录。收到请确认。',
  })
  leave.file({ by: first(people.parentOfOne), form: '病假', matter: '有点发烧，明天在家休息', ...wholeDay })
  leave.file({ by: first(people.parentOfTwo), form: '事假', matter: '明天回老家看望奶奶', ...wholeDay })
  // Takes the last parent of the class. The identity's id is the child's id, which is how the
  // child is found in the next line.
  const parentOfSick = directory.parentsOf(classes.grade3class1).at(-1)!
  const sick = directory.student(parentOfSick.id)!
  // Both halves of today are marked absent, except one whose state is `free`. The roll is built on
  // the leave records, so its state is read before the leave for the same day is filed.
  for (const half of [1, 2] as const) {
    if (roll.of(sick, today, half).state !== 'free') roll.mark(sick, today, half, 'absent')
  }
  leave.file({
    by: parentOfSick,
    form: '病假',
    matter: '早上有点咳嗽，今天在家休息',
    startTime: `${today} 07:30`,
    endTime: `${today} 17:30`,
  })
  staffLeave.file({ by: first(people.subjectTeacher), form: '公出', matter: '去市里参加赛课', ...wholeDay })

  homework.give({
    to: [classes.grade3class1, classes.grade3class2],
    author: first(people.classTeacher),
    course: '数学',
    taskName: '口算练习第13页',
    content: '完成口算练习第13页，写好用时，拍照上传。',
  })
  homework.give({
    to: [classes.grade1class1],
    course: '语文',
    taskName: '背诵《江南》',
    content: '背给爸爸妈妈听，录音上传。',
    releaseType: 4,
  })
  // Held back until tomorrow at 16:30. The end is counted from `tomorrow`, not from today, so it
  // falls on the evening after the release.
  homework.give({
    to: [classes.grade3class1],
    author: first(people.classTeacher),
    course: '数学',
    taskName: '预习：面积',
    content: '读课本第60页，量一量自己的课桌。',
    releaseType: 0,
    autoSend: `${tomorrow} 16:30`,
    endTime: `${dayjs(tomorrow).add(1, 'day').format('YYYY-MM-DD')} 21:00:00`,
  })

  const audience = school.audience.children(classes.grade3class1)
  // Cut from the audience itself, so those reminded are always among those who can see the post.
  const reminded = audience.slice(0, 2)
  const text = '手工课的灯笼骨架有点松，两位小朋友的已经带回家，请爸爸妈妈帮忙加固一下。'
  circle.publish({ author: first(people.classTeacher), audience, reminded, text })
  // Identities are compared by token. If this parent has no post yet, nothing is liked and the
  // rest goes on.
  const ownPost = circleRecords.posts.find(({ author }) => author.token === first(people.parentOfTwo).token)
  if (ownPost) circle.like(ownPost, first(people.classTeacher))
  // The helpers receive only the school and look up people and classes again by themselves, so
  // nothing prepared above has to be passed on.
  leaveCare(school)
  leaveClockTasks(school)
  leaveForms(school)
  leaveOrders(school)
}
