/*
 * Records clock-in tasks for several classes and one whole grade, with dates counted from the
 * school's today so that they never go stale. The tasks are first recorded as a list; then each
 * one has its days filled and is announced.
 */
import { daysAfter } from '../clock-tasks/book'
import { fillDays } from '../clock-tasks/first-tasks'
import type { School } from '../school'

/** Clock-in tasks that are under way, with something to do today, and one that begins tomorrow. */
export function leaveClockTasks(school: School): void {
  const { clockTasks, clockTemplates, classes, people } = school
  // Taken by position, with the second category skipped. Reordering the template categories would
  // silently put these tasks under other ones.
  const [reading, , sports, habits] = clockTemplates.categories.map(({ id }) => id)
  const { schoolId, gradeNum } = classes.grade3class1
  const [classTeacher] = people.classTeacher.identities()
  const [gradeLeader] = people.gradeLeader.identities()
  // Counts from today, backwards for negative numbers: the first task runs from `day(-8)` to
  // `day(12)` and was created on `day(-9)`, the day before it began.
  const day = (count: number) => daysAfter(school.today(), count)

  const tasks = [
    clockTasks.record({
      to: classes.grade3class1,
      publisher: classTeacher,
      title: '每天阅读二十分钟',
      content: '选一本喜欢的书，安静地读二十分钟，拍下今天读到的那一页。',
      categoryId: reading,
      kind: 2,
      shared: true,
      again: 'always',
      start: day(-8),
      end: day(12),
      createTime: `${day(-9)} 16:20:00`,
    }),
    clockTasks.record({
      to: classes.grade1class1,
      title: '早睡早起',
      content: '晚上九点前睡觉，早上七点前起床，做到了就打卡。',
      categoryId: habits,
      start: day(-3),
      end: day(10),
      createTime: `${day(-4)} 17:05:00`,
    }),
    clockTasks.record({
      to: { schoolId, gradeNum },
      publisher: gradeLeader,
      title: '一分钟跳绳',
      content: '热身后跳一分钟，记下跳了多少个。',
      categoryId: sports,
      kind: 6,
      again: 'sameDay',
      start: day(-5),
      end: day(15),
      createTime: `${day(-6)} 15:40:00`,
    }),
    clockTasks.record({
      to: classes.kindergarten1,
      title: '睡前故事',
      content: '和爸爸妈妈一起读一个故事，拍一张照片。',
      categoryId: reading,
      kind: 2,
      shared: true,
      start: day(-2),
      end: day(6),
      createTime: `${day(-3)} 08:30:00`,
    }),
    clockTasks.record({
      to: classes.grade3class1,
      publisher: classTeacher,
      title: '今日好句',
      content: '抄下今天读到的最喜欢的一句话。',
      categoryId: reading,
      kind: 5,
      shared: true,
      start: day(1),
      end: day(5),
    }),
  ]
  // The days are filled before the task is announced. The last task starts at `day(1)`, so it
  // passes through here before its first day has come.
  for (const task of tasks) {
    fillDays(task.days, school)
    clockTasks.announce(task)
  }
}
