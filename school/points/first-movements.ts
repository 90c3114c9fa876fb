import dayjs from 'dayjs'
import type { Office } from '../office/office'
import { dailySignIn, everyDays, streakBonus } from './sign-in'

const praises: [reason: string, points: number][] = [
  ['作业之星', 5],
  ['课堂积极发言', 3],
  ['班级值日认真', 2],
  ['阅读打卡满一周', 8],
  ['帮助同学', 3],
  ['忘带学具', -2],
]

/** What has come together since the semester began: colleagues looked in, children were praised. */
export function seedMovements(office: Office): void {
  const { staff, students } = office.directory
  const days = Array.from({ length: 45 }, (_, daysAgo) =>
    dayjs(office.now()).subtract(daysAgo, 'day').format('YYYY-MM-DD'),
  )

  for (const [index, member] of staff.entries()) {
    // Everybody has missed a day or two; who signed in yesterday can go on today.
    const missed = [((index * 4) % 11) + 4, 25]
    for (let daysAgo = 40, streak = 0; daysAgo > 0; daysAgo--) {
      streak = missed.includes(daysAgo) ? 0 : streak + 1
      if (!streak) continue
      const time = `${days[daysAgo]} 07:${20 + ((daysAgo * 7 + index) % 30)}:00`
      office.points.add(member, everyDays, dailySignIn, time)
      if (streak % 7 === 0) office.points.add(member, streakBonus.points, streakBonus.reason, time)
    }
  }
  for (const [index, student] of students.entries()) {
    for (let daysAgo = 2 + (index % 3); daysAgo < days.length; daysAgo += 3) {
      const [reason, points] = praises[(index + Math.trunc(daysAgo / 3)) % praises.length]
      office.points.add(student, points, reason, `${days[daysAgo]} 15:40:00`)
    }
  }
}
