import dayjs from 'dayjs'
import type { Office } from '../office/office'
import { type Call, type Operations, paged, refuse, refuseReader } from '../office/operation'
import type { Identity, Student } from '../records/types'
import { ownChild } from './own-child'
import { isWithin, spanOf } from '../office/spans'

interface GivenStars {
  id: number
  title: string
  /** 1 to 5. */
  result: number
}

export interface FeedbackSheet {
  id: number
  student: Student
  /** For whose teachers it was written. */
  classId: number
  /** 1 how the child does at home; 2 the wish that the teachers keep an eye on it. */
  type: 1 | 2
  createTime: string
  answers: GivenStars[]
}

const questions = [
  '按时起床，自己穿衣整理',
  '按时完成作业，书写认真',
  '每天阅读不少于二十分钟',
  '主动分担力所能及的家务',
  '对长辈有礼貌，说话和气',
  '自己整理书包和房间',
  '合理使用手机和平板',
  '坚持运动，注意用眼',
  '不挑食，吃饭不拖拉',
  '按时睡觉，睡眠充足',
].map((title, index) => ({ id: index + 1, title }))

/** How children do at home: their parents say it once a day, and their teachers read it. */
export class Feedback {
  /** Newest first. */
  sheets: FeedbackSheet[] = []

  constructor(private readonly office: Office) {
    const { classes, directory, people } = office
    const [known] = people.parentOfOne.identities()
    for (let day = 1; day <= 40; day++) {
      const students = directory.studentsIn(classes.grade3class1)
      const writers = new Set([
        students[(day * 7) % students.length]!,
        students[(day * 5) % students.length]!,
      ])
      if (day % 2) writers.add(directory.student(known!.id)!)
      const createTime = dayjs(office.now()).subtract(day, 'day').format('YYYY-MM-DD 20:15:00')
      for (const student of writers) this.#seed(student, createTime, day)
    }
  }

  #seed(student: Student, createTime: string, day: number): void {
    const type = day % 9 ? 1 : 2
    const stars = questions.map((_, at) => 3 + ((at * 5 + day + student.number) % 3))
    this.sheets.push({ ...this.#newSheet(student, type, stars), createTime })
  }

  #newSheet(student: Student, type: 1 | 2, stars: number[] = []): FeedbackSheet {
    const answers = type === 1 ? questions : []
    return {
      id: this.office.nextId(),
      student,
      classId: student.classId,
      type,
      createTime: this.office.time(),
      answers: answers.map(({ title }, at) => ({ id: this.office.nextId(), title, result: stars[at]! })),
    }
  }

  /** What a child's parents have sent today. */
  ofToday(student: Student, type: 1 | 2): FeedbackSheet | undefined {
    const today = this.office.today()
    return this.sheets.find(
      sheet => sheet.student === student && sheet.type === type && sheet.createTime.startsWith(today),
    )
  }

  #teaches(identity: Identity, classId: number | undefined): boolean {
    return this.office.directory.classesTaughtBy(identity).some(one => one.classId === classId)
  }

  #isOwn({ account }: Call, { student }: FeedbackSheet): boolean {
    return account.identities().some(({ identity, id }) => identity === 2 && id === student.studentId)
  }

  #remind(student: Student): string {
    if (this.ofToday(student, 2)) return '今天已经提醒过老师了'
    const sheet = this.#newSheet(student, 2)
    this.sheets.unshift(sheet)
    const { userName, classId } = student
    this.office.messages.send({
      to: this.office.directory.holders('classTeacher', { classId }),
      title: '家长反馈',
      body: `${userName}家长请老师多关注${userName}`,
      openPage: pageOf(sheet),
      menuKey: 'ClassPerformance',
    })
    return '已提醒老师'
  }

  readonly operations: Operations = {
    'api-feedback/selFeedback': () => ({ list: questions }),
    'api-feedback/fraction/commitFeedback': call => {
      const student = ownChild(call, this.office.directory)
      const given = call.fields.json<{ feedbackId: number | string; result: number }[]>('fractionList') ?? []
      const stars = questions.map(({ id }) => given.find(one => Number(one.feedbackId) === id)?.result)
      if (!stars.every(isStars)) refuse('以上问题中存在未填写的问题')
      if (this.ofToday(student, 1)) refuse('今天已经反馈过了，可以在反馈记录里修改')
      this.sheets.unshift(this.#newSheet(student, 1, stars))
    },
    'api-feedback/fraction/selFeedback': call => {
      const sheet = this.sheets.find(({ id }) => id === call.fields.number('id')) ?? refuse('反馈不存在')
      return this.#isOwn(call, sheet) ? sheet.answers : refuse('只能查看自己孩子的反馈')
    },
    'api-feedback/fraction/editFeedback': call => {
      const given = call.fields.json<{ id: number | string; result: number }[]>('fractionList') ?? []
      const sheet = this.sheets.find(({ answers }) => answers.some(({ id }) => id === Number(given[0]?.id)))
      if (!sheet || !this.#isOwn(call, sheet)) refuse('只能修改自己孩子的反馈')
      if (!given.every(({ result }) => isStars(result))) refuse('以上问题中存在未填写的问题')
      for (const answer of sheet.answers) {
        answer.result = given.find(({ id }) => Number(id) === answer.id)?.result ?? answer.result
      }
      return '修改成功'
    },
    'api-feedback/tabulation/selList': call => {
      const student = ownChild(call, this.office.directory)
      const span = spanOf(call.fields, this.office)
      const own = this.sheets.filter(sheet => sheet.student === student && sheet.type === 1)
      const rows = own.filter(({ createTime }) => isWithin(span, createTime))
      return paged(rows, call).records.map(({ id, createTime, type }) => ({ id, createTime, type }))
    },
    'api-feedback/tabulation/delTabulation': call => {
      const ids = call.fields.list('ids').map(Number)
      const gone = this.sheets.filter(({ id }) => ids.includes(id))
      if (!gone.length) refuse('至少选择一条数据')
      if (!gone.every(sheet => this.#isOwn(call, sheet))) refuse('只能删除自己孩子的反馈')
      this.sheets = this.sheets.filter(sheet => !gone.includes(sheet))
      for (const sheet of gone) this.office.messages.settle(pageOf(sheet))
      return '删除成功'
    },
    'api-feedback/tabulation/addReminderToFollow': call =>
      this.#remind(ownChild(call, this.office.directory)),
    'api-feedback/tabulation/selAllTabulation': call => {
      const classId = call.fields.number('classId')
      if (!this.#teaches(call.identity, classId)) refuse('只能查看自己任教班级的反馈')
      const span = spanOf(call.fields, this.office)
      const rows = this.sheets.filter(sheet => sheet.classId === classId && isWithin(span, sheet.createTime))
      return paged(rows, call, 20).records.map(({ id, createTime, type, student }) => ({
        id,
        createTime,
        type,
        userName: student.userName,
      }))
    },
    'api-feedback/fraction/selFeedbackTeacher': call => {
      const { fields, identity } = call
      const sheet = this.sheets.find(({ id }) => id === fields.number('id')) ?? refuse('反馈已被家长删除')
      const concerns = (one: Identity) => this.#teaches(one, sheet.classId)
      if (!concerns(identity)) refuseReader(call, concerns, '只能查看自己任教班级的反馈')
      this.office.messages.markRead(identity, { openPage: pageOf(sheet) })
      return sheet.answers
    },
  }
}

function isStars(result: number | undefined): result is number {
  return result !== undefined && [1, 2, 3, 4, 5].includes(result)
}

/** The app takes each value as it is written here, up to the next "&". */
function pageOf({ id, type, student }: FeedbackSheet): string {
  const name = student.userName.replaceAll('&', '＆')
  return `/pages_class/teacherClass/parentFeedback?id=${id}&studentName=${name}&type=${type}`
}
