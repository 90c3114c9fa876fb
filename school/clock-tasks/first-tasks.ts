/*
 * Fills the clock-in book with past tasks and makes their entries look handed in. seedClockTasks
 * records each text for one or several classes and passes the new days to fillDays, which picks
 * the children who have done it and lets fill write their work. Everything follows from the date
 * and the child's position instead of chance, so the same day gives the same picture each time.
 * The entries are changed in place.
 */
import dayjs from 'dayjs'
import type { Office } from '../office/office'
import { photographOf } from '../office/photographs'
import { daysAfter, type ClockBook } from './book'
import type { ClockDay, ClockEntry, ClockKind } from './task'

type Text = [category: number, title: string, content: string, kind: ClockKind, daysAgo: number]

/** Newest first; all are over. */
const texts: Text[] = [
  [0, '每天阅读二十分钟', '选一本喜欢的书，安静地读二十分钟，拍下今天读到的那一页。', 2, 9],
  [2, '一分钟跳绳', '热身后跳一分钟，记下跳了多少个。', 6, 17],
  [3, '自己整理书包', '对照课表整理明天的书包，整理好就打卡。', 1, 26],
  [0, '今日好句', '抄下今天读到的最喜欢的一句话。', 5, 40],
  [2, '户外运动一小时', '到户外走一走、跑一跑，拍一张运动的照片。', 2, 55],
  [3, '早睡早起', '晚上九点前睡觉，早上七点前起床，做到了就打卡。', 1, 70],
  [1, '每日一诗', '背诵一首古诗，写下你最喜欢的一句。', 5, 85],
  [2, '仰卧起坐', '一分钟仰卧起坐，记下个数。', 6, 110],
  [4, '假期见闻', '拍下今天最有意思的一件事。', 2, 140],
  [4, '假期作息', '按计划作息，每天打卡。', 1, 160],
  [0, '睡前故事', '和爸爸妈妈一起读一个故事，读完点一下打卡。', 1, 200],
  [3, '今天我做的家务', '写一写今天帮家里做了什么。', 5, 260],
]

const words = [
  '春天来了，柳树的辫子在风里轻轻地摇。',
  '今天帮妈妈洗了碗，还擦了桌子。',
  '读书就像在心里点了一盏灯。',
  '海浪一个追着一个，好像在比谁跑得快。',
]
const photographs = ['library-2', 'garden-2', 'lake-2', 'autumn-3', 'paintings-2', 'football-1', 'library-1']

/** A year's tasks for one class and some for the others, done by nearly all: visitors owe nothing yet. */
export function seedClockTasks(tasks: ClockBook, office: Office, categories: { id: number }[]): void {
  const { grade1class1, grade3class1, grade3class2, kindergarten1 } = office.classes
  const few = [grade1class1, kindergarten1, grade3class2, grade3class1]
  // Runs backwards because the texts stand newest first: the oldest task is thus recorded first.
  for (let index = texts.length - 1; index >= 0; index--) {
    const [category, title, content, kind, daysAgo] = texts[index]!
    const start = daysAfter(office.today(), -daysAgo)
    // The four newest texts go to four classes each, the other eight to one class, which makes 24
    // tasks.
    for (const to of index < 4 ? few : [grade3class1]) {
      // The creation time lies on the day before the start, at a minute from 10 to 49, so it
      // always has two digits: 9 days ago gives 16:19, 40 days ago 16:10.
      const task = tasks.record({
        to,
        title,
        content,
        categoryId: categories[category]!.id,
        kind,
        shared: true,
        start,
        createTime: `${daysAfter(start, -1)} 16:${10 + (daysAgo % 40)}:00`,
      })
      fillDays(task.days, office)
    }
  }
}

/** As if nearly every child had clocked in. What is asked today is left to those whom visitors sign in for. */
export function fillDays(days: ClockDay[], office: Office): void {
  const guests = new Set(
    Object.values(office.people).flatMap(account => account.identities().map(({ id }) => id)),
  )
  const today = office.today()
  for (const { entries, date } of days.filter(day => day.date <= today)) {
    const isOver = date < today
    const number = dayjs(date).date()
    entries.forEach((entry, at) => {
      const isGuest = guests.has(entry.student.studentId)
      // Guests have done every past day and never today's. Of the others, one in nine misses a
      // past day and one in three today's: on the 10th, the child at position 5 gives 35 + 10 =
      // 45, divisible by 9, and stays undone if that day is over.
      if (isGuest ? isOver : (at * 7 + number) % (isOver ? 9 : 3)) fill(entry, at + number)
    })
  }
}

function fill(entry: ClockEntry, number: number): void {
  const { kind } = entry.day.task
  entry.done = true
  if (kind === 5) entry.content = words[number % words.length]!
  // Gives 60 to 169: for 12, 444 % 110 is 4, so the entry says 64.
  if (kind === 6) entry.content = String(60 + ((number * 37) % 110))
  if (kind !== 2) return
  // One to three pictures, taken one after another from the list of seven, so none repeats within
  // an entry.
  entry.files = Array.from({ length: 1 + (number % 3) }, (_, at) => ({
    id: 0,
    fileUrl: photographOf(photographs[(number + at) % photographs.length]!),
  }))
}
