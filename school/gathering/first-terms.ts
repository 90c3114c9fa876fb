/*
 * Fills the book with sample forms and lists and with answers worked out from each recipient's
 * index, so the same index gives the same answer. Every term goes through the inner `seed`, which
 * has the book record it and then writes the answers straight into the recipients found on it.
 * Dates count back from `office.now()`. Classes, directory and people have to be in place before
 * this runs.
 */
import dayjs from 'dayjs'
import type { Office } from '../office/office'
import type { Identity, SchoolClass } from '../records/types'
import type { TermBook } from './book'
import { numbered, question } from './questions'
import { type Answer, questionTypes, solitaire, type Term } from './term'

const { text, number, single, multiple } = questionTypes

/** How the n-th to answer does it. */
type Writer = (index: number) => Answer['value']

interface Asked {
  name: string
  description: string
  questions: [ReturnType<typeof question>, Writer][]
}

/**
 * Four of five take the first option and each fifth one another: with four options, index 5 gives
 * 1 + 5 % 3 = 3, the last. It needs at least two options, since a remainder by zero is no number.
 */
const choice = (title: string, ...options: string[]): Asked['questions'][number] => [
  question(title, { type: single, options }),
  index => (index % 5 ? 0 : 1 + (index % (options.length - 1))),
]
/**
 * A third write something: with two answers, indexes 0 and 1 of each six get a text and 2 to 5 get
 * null.
 */
const words = (title: string, ...answers: string[]): Asked['questions'][number] => [
  question(title, { type: text, required: 0 }),
  index => answers[index % (3 * answers.length)] ?? null,
]

/**
 * Several choices are joined by `#`, as `answerTexts` splits them. For the activities, index 7
 * gives `1#4`, which reads 合唱、陶艺; the first part is 1 or 2 and the second 3 or 4, so no option
 * comes twice.
 */
const forms: Asked[] = [
  {
    name: '秋季校服尺码登记',
    description: '请按孩子现在的身高选择尺码，偏胖的孩子可以选大一号。',
    questions: [
      choice('尺码', '130', '140', '150', '160'),
      [question('购买套数', { type: number }), index => String(1 + (index % 2))],
      words('备注', '袖子请留长一点', '裤腰要松紧带'),
    ],
  },
  {
    name: '家长会到会回执',
    description: '周五 18:30 在本班教室，每个家庭请来一位家长。',
    questions: [
      choice('是否到会', '到会', '请假'),
      words('想了解的问题', '数学计算总是粗心', '在学校午睡得好吗'),
    ],
  },
  {
    name: '课后兴趣调查',
    description: '下学期开课前，先听听孩子的想法，最多选三项。',
    questions: [
      [
        question('感兴趣的活动', { type: multiple, options: ['足球', '合唱', '书法', '编程', '陶艺'] }),
        index => (index % 3 ? `${index % 3}#${3 + (index % 2)}` : index % 5),
      ],
      words('其他建议', '希望有羽毛球', '周三放学可以晚一点'),
    ],
  },
  {
    name: '午餐过敏情况登记',
    description: '请如实填写，食堂会为孩子单独准备。',
    questions: [choice('是否有食物过敏', '没有', '有'), words('过敏的食物', '花生', '虾和蟹')],
  },
]

const lists = ['周末亲子登山', '图书角换书', '班级打扫志愿者']
const days = [4, 9, 15, 22, 29, 36, 43, 50, 57, 64, 71, 78, 85]

/** A term's forms and lists, answered by nearly all. */
export function seedTerms(book: TermBook, office: Office): void {
  const { classes, directory, people } = office
  const guests = new Set(Object.values(people).flatMap(account => account.identities().map(({ id }) => id)))
  // The time holds no letters, so the date format passes it through as it is. An empty time leaves
  // the date and a space, to which an hour can be added.
  const at = (ago: number, time: string) =>
    dayjs(office.now()).subtract(ago, 'day').format(`YYYY-MM-DD ${time}`)

  function seed(publisher: Identity, place: Partial<Term>, ago: number, asked?: Asked): Term {
    // A term runs for three days from its start. The smallest offset in use is 4, so even the
    // newest one ended yesterday evening.
    const times = { startDateTime: at(ago, '16:20:00'), endDateTime: at(ago - 3, '21:00:00') }
    const {
      name = lists[ago % lists.length]!,
      description = '愿意参加的家庭请接龙。',
      questions = [],
    } = asked ?? {}
    const contents = numbered(questions.map(([one]) => one))
    const type = asked ? 1 : solitaire
    const term = book.record({ publisher, ...place, ...times, type, name, description, contents })
    const answered = at(ago - 1, '')
    term.announced = true
    term.recipients.forEach((one, index) => {
      // Set before the return below, so those who have not answered still count as having opened
      // it.
      one.opened = true
      // Whoever signs in to look around owes nothing yet.
      if ((one.id + ago) % 9 === 0 && !guests.has(one.id)) return
      // Counted from 1, because a `joined` of 0 would read as not joined.
      if (!asked) return void (one.joined = index + 1)
      // Answers fall on the day after the start. Hours run from 18 to 21 and minutes from 10 to
      // 59, so both have two digits without padding: index 7 answers at 21:17.
      one.commit = {
        id: office.nextId(),
        contents: questions.map(([, write], place) => ({ number: place + 1, value: write(index) })),
        createTime: `${answered}${18 + (index % 4)}:${10 + (index % 50)}:00`,
        status: 0,
        reason: '',
        readStatus: ago > 10 ? 1 : 0,
      }
    })
    return term
  }

  // Every class must have a class teacher: the `!` checks nothing when this runs.
  const leaderOf = (one: SchoolClass) => directory.holders('classTeacher', one)[0]!
  for (const one of directory.classes) {
    // The class that most visitors see has had a busy term.
    const some = one === classes.grade3class1 ? days : days.slice(0, 2)
    // The forms repeat after the fourth, so the fifth offset, 29, brings the uniform form again.
    for (const [index, ago] of some.entries()) {
      seed(leaderOf(one), { toClassIds: [one.classId] }, ago, forms[index % forms.length])
    }
    seed(leaderOf(one), { toClassIds: [one.classId] }, 12)
  }
  const { schoolId, gradeNum } = classes.grade3class1
  const [head] = directory.holders('head', { schoolId })
  seed(head!, { toGradeNums: [gradeNum] }, 18, forms[3])
}
