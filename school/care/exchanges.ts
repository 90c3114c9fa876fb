import type { Office } from '../office/office'
import { type Call, type Operations, refuse, refuseReader } from '../office/operation'
import { isWithin, spanOf } from '../office/spans'
import type { Identity, StaffMember } from '../records/types'
import { type CareBook, type CareLesson, type Exchange, type ExchangeStatus, weekTimeOf } from './book'
import { lessonRows } from './teachers'

const detail = '/pages_study/trusteeship/management/adjustment/classdetails'

/** Lessons that one teacher hands to another, who has to agree. */
export class LessonExchange {
  constructor(
    private readonly office: Office,
    private readonly book: CareBook,
  ) {}

  readonly operations: Operations = {
    'trusteeship-adjust/getTrusteeshipType': call => {
      const kinds = new Set(this.#free(call).map(({ course }) => course.kind))
      return [...kinds].sort().map(trusteeshipType => ({ trusteeshipType }))
    },
    'trusteeship-adjust/getQualityName': call => {
      const quality = this.#free(call).filter(({ course }) => course.kind === 2)
      return [...new Set(quality.map(({ course }) => course))].map(({ id, name }) => ({
        id,
        trusteeshipName: name,
      }))
    },
    'trusteeship-adjust/getCourseDate': call => {
      const { fields } = call
      const id = fields.number('id')
      return this.#free(call)
        .filter(({ course }) => course.kind === fields.number('trusteeshipType'))
        .filter(({ course }) => id === undefined || course.id === id)
        .map(lesson => ({ id: lesson.id, weekTime: weekTimeOf(lesson), courseTime: lesson.day }))
    },
    'trusteeship-adjust/commitAdjust': call => {
      const { fields, identity } = call
      const to = this.office.directory.staffMember(fields.number('teacherId'))
      if (to?.schoolId !== identity.schoolId) return refuse('被调课老师不存在')
      if (to.id === identity.id) refuse('不能把课调给自己')
      const free = this.#free(call)
      const lessons = fields.list('courseNum').map(id => {
        const lesson = free.find(one => one.id === Number(id))
        return lesson ?? refuse('所选课程已不能调课，请重新选择')
      })
      if (!lessons.length) refuse('请选择调课课程')
      for (const lesson of new Set(lessons)) this.ask(lesson, to)
    },
    'trusteeship-adjust/waitAdjustList': call =>
      this.#concerning(call)
        .filter(({ status }) => status === 1)
        .map(rowOf),
    'trusteeship-adjust/adjustedList': call => {
      const { fields } = call
      const status = fields.number('type')
      const span = spanOf(fields, this.office)
      return this.#concerning(call)
        .filter(one => one.status !== 1 && (status === undefined || one.status === status))
        .filter(({ createTime }) => isWithin(span, createTime))
        .map(rowOf)
    },
    'trusteeship-adjust/waitAdjustDetail': call => {
      const exchange = this.#exchange(call)
      const { lesson, from } = exchange
      const { introduce, notice } = lesson.course
      this.office.messages.markRead(call.identity, { openPage: pageOf(exchange) })
      return {
        ...rowOf(exchange),
        adjustId: from.id,
        trusteeshipDetailList: lessonRows(lesson.course),
        detailId: lesson.id,
        introduce,
        notice,
      }
    },
    'trusteeship-adjust/updateAdjust': call => {
      const { identity, fields } = call
      const exchange = this.#exchange(call)
      const status = ([2, 3, 4] as const).find(one => one === fields.number('status'))
      if (exchange.status !== 1) refuse('该申请已处理')
      if (!status) return refuse('操作无法识别')
      const decider = status === 3 ? exchange.from : exchange.to
      if (decider.id !== identity.id) refuse(status === 3 ? '只有申请人可以撤销' : '只有被调课老师可以处理')
      if (status === 2 && !this.#isAhead(exchange.lesson)) refuse('课程已开始，不能再调课')
      this.#settle(exchange, status)
    },
  }

  /** Asks a colleague to give a lesson. */
  ask(lesson: CareLesson, to: StaffMember): Exchange {
    const { teacher: from, course, day } = lesson
    const exchange: Exchange = {
      id: this.office.nextId(),
      lesson,
      from,
      to,
      status: 1,
      createTime: this.office.time(),
    }
    this.book.exchanges.push(exchange)
    this.#tell(to, exchange, '调课申请', `${from.userName}老师请您代${day}的${course.name}`)
    return exchange
  }

  #settle(exchange: Exchange, status: ExchangeStatus): void {
    const { lesson, from, to } = exchange
    exchange.status = status
    this.office.messages.settle(pageOf(exchange))
    if (status === 2) lesson.teacher = to
    if (status === 3) return
    const answer = status === 2 ? '同意' : '未能同意'
    const about = `${to.userName}老师${answer}代${lesson.day}的${lesson.course.name}`
    this.#tell(from, exchange, status === 2 ? '调课已同意' : '调课已驳回', about)
  }

  #tell(whom: StaffMember, exchange: Exchange, title: string, body: string): void {
    const to = this.office.directory.teacher(whom)
    this.office.messages.send({ to, title, body, openPage: pageOf(exchange) })
  }

  /** Those that can still be handed over. */
  #free({ identity }: Call): CareLesson[] {
    const asked = new Set(this.book.exchanges.flatMap(one => (one.status === 1 ? [one.lesson] : [])))
    return this.book.lessons.filter(
      lesson => isOf(identity, lesson.teacher) && !asked.has(lesson) && this.#isAhead(lesson),
    )
  }

  #isAhead({ day, course }: CareLesson): boolean {
    return `${day} ${course.hours}` > this.office.time()
  }

  /** Newest first. */
  #concerning({ identity }: Call): Exchange[] {
    return this.book.exchanges
      .filter(({ from, to }) => isOf(identity, from) || isOf(identity, to))
      .sort((a, b) => b.createTime.localeCompare(a.createTime) || b.id - a.id)
  }

  #exchange(call: Call): Exchange {
    const exchange = this.book.exchanges.find(({ id }) => id === call.fields.number('id'))
    if (!exchange) return refuse('调课申请不存在')
    const concerns = (identity: Identity) => isOf(identity, exchange.from) || isOf(identity, exchange.to)
    return concerns(call.identity) ? exchange : refuseReader(call, concerns, '只能查看与自己有关的调课')
  }
}

const pageOf = ({ id }: Exchange) => `${detail}?course=${id}`
const isOf = (identity: Identity, { id }: StaffMember) => identity.identity === 1 && identity.id === id

function rowOf({ id, lesson, from, to, status, createTime }: Exchange) {
  const { name, kind, room } = lesson.course
  return {
    id,
    trusteeshipName: name,
    status,
    createTime,
    trusteeshipType: kind,
    startClass: room,
    adjustUser: from.userName,
    beAdjustUser: to.userName,
  }
}
