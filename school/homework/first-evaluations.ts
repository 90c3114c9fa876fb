/*
 * Fills the ledger for three classes and adds at most one post of praise to the circle. For each
 * class the paper homework is written first; then all records of the class, those set in the app
 * included, are gone through and given statuses and levels. Apart from the current time, choices
 * follow from positions in the lists, not from random numbers.
 */
import dayjs from 'dayjs'
import type { Office } from '../office/office'
import { newPost, type CircleRecords } from '../records/circle'
import { exercisePageOf } from './exercise-pages'
import { stateOf } from './figures'
import type { EntryStatus, HomeworkLedger } from './ledger'

const tasks: Record<string, string[]> = {
  语文: ['听写', '生字本', '课堂笔记', '阅读记录'],
  数学: ['口算本', '课堂练习', '错题本', '小测订正'],
  英语: ['单词默写', '练习册', '句子仿写', '课文跟读'],
  道德与法治: ['课前调查', '观察记录'],
}

/** A term's account: what was set in the app, and in between what teachers have collected on paper. */
export function seedEvaluations(ledger: HomeworkLedger, circle: CircleRecords, office: Office): void {
  const { classes, directory } = office
  const today = dayjs(office.now())
  for (const one of [classes.grade1class1, classes.grade3class2, classes.grade3class1]) {
    const students = directory.studentsIn({ classId: one.classId })
    // Runs from the oldest week to the current one, 14 in all. Each subject lies one day further
    // back than the one before: in week 1 the third subject falls 7 + 2 = 9 days ago.
    for (let week = 13; week >= 0; week--) {
      Object.entries(tasks).forEach(([subject, titles], at) => {
        const day = today.subtract(7 * week + at, 'day').format('YYYY-MM-DD')
        const title = `${day}${titles[week % titles.length]}`
        ledger.write({ class: one, day, time: `${day} 08:${10 + at}`, subject, title, students })
      })
    }
    for (const [index, record] of ledger.recordsOf(one.classId).entries()) {
      ledger.entriesOf(record).forEach((entry, at) => {
        // Works handed in through the app keep their own status; only paper entries get an
        // invented one.
        const status = entry.work ? entry.status : collected(at, index)
        // Beyond the last level there is none: not all is graded.
        const level = stateOf(status) ? ledger.levels[(at * 3 + index * 5) % 11] : undefined
        // Paper entries are marked in any case, because their status has to be stored; an entry
        // with a work is marked only when there is a level to add.
        if (level || !entry.work) ledger.mark(record, entry, { status, level })
      })
    }
  }
  praise(ledger, circle, office)
}

/**
 * For the first child, record 4 gives 0 (4 % 9 is 4), record 5 gives 6 (5 % 8 is 5) and record 0
 * gives 2. The first test wins where both would match.
 */
function collected(at: number, index: number): EntryStatus {
  if ((at * 5 + index) % 9 === 4) return 0
  return (at * 3 + index) % 8 === 5 ? 6 : 2
}

/** The best of one homework have been shown in the class circle already. */
function praise(ledger: HomeworkLedger, circle: CircleRecords, office: Office): void {
  const { grade3class1 } = office.classes
  const record = ledger
    .recordsOf(grade3class1.classId)
    .find(({ set }) => set?.homework.course === '数学' && set.homework.releaseType === 1)
  const best = record && ledger.entriesOf(record).filter(({ status }) => status === 4)
  // No post is made if there is no such mathematics homework or nobody in it has status 4.
  if (!record?.set || !best?.length) return
  const { audience } = office
  const afternoon = `${dayjs(record.day).add(2, 'day').format('YYYY-MM-DD')} 16:30:00`
  // Whoever looks around in the morning finds nothing of the coming afternoon.
  const time = afternoon < office.time() ? afternoon : office.time()
  const post = newPost({
    id: office.nextId(),
    author: record.set.homework.author,
    time,
    text: `${record.title}优秀作业\n书写工整，步骤清楚，请大家向他们学习。`,
    files: [0, 1].map(page => ({
      id: office.nextId(),
      fileName: `第${page + 1}页.jpg`,
      fileUrl: exercisePageOf('sums', page),
    })),
    audience: [...audience.staff(grade3class1), ...audience.children(grade3class1)],
    reminded: audience
      .children(grade3class1)
      .filter(({ id }) => best.some(({ student }) => student.studentId === id)),
  })
  // Inserts the post before the first older one, which keeps the newest on top. If none is older,
  // findIndex gives -1, which splice would count from the end, so the length is used to append
  // instead.
  const earlier = circle.posts.findIndex(other => other.time < time)
  circle.posts.splice(earlier < 0 ? circle.posts.length : earlier, 0, post)
  ledger.keepPost(record, post)
}
