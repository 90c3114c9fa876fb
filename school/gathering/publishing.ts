/*
 * Publishes forms and lists, corrects them and moves their times. Each handler reads the fields of
 * a call through small readers that refuse bad input, and only then hands the result to the term
 * book. New terms pass one check of the right to publish and of the deadline, while changes start
 * from a term looked up by its id and the caller's identity. After a change in place the book is
 * made to follow the term again.
 */
import type { Office } from '../office/office'
import { refuse, type Call, type Operations } from '../office/operation'
import type { Identity } from '../records/types'
import type { TermBook } from './book'
import { numbered, questionsIn, staysApart } from './questions'
import { type NewTerm, solitaire, type Term } from './term'

/** Takes forms and lists from those who write them, and changes what has been published. */
export class Publishing {
  constructor(
    private readonly office: Office,
    private readonly book: TermBook,
  ) {}

  /** Those to whom the lists offer the way to the editor. */
  #publisher({ identity }: Call): Identity {
    return this.office.directory.mayAddress(identity) === undefined ? refuse('您没有发布权限') : identity
  }

  /**
   * Times are compared as text, which agrees with their order in time as long as both are written
   * like "2026-09-01 08:00:00". A deadline equal to the present moment is already refused. The
   * assertion on endDateTime holds because both callers refuse an empty one beforehand.
   */
  #publish(call: Call, given: Omit<NewTerm, 'publisher'>): Term {
    const publisher = this.#publisher(call)
    // A form that repeats has a deadline for each day.
    const isOver = !given.loop && given.endDateTime! <= this.office.time()
    return isOver ? refuse('截止时间不能小于当前时间') : this.book.publish({ ...given, publisher })
  }

  #change(call: Call): void {
    const term = this.book.own(call.fields.number('id'), call.identity)
    if (term.halted) refuse('任务已停止或删除，不能修改')
    // The numbers are still those the phone sent. Numbering before the comparison would hide that
    // a question was moved or taken out, since the numbers would then fit the places again.
    const contents = questionsIn(call.fields)
    if (this.book.hasAnswers(term) && !staysApart(term.contents, contents))
      refuse('已有人提交，不能移动、删除原有的填表项和选项，或改变其类型')
    // The readers run before anything is assigned, so a refusal leaves the term as it was.
    Object.assign(term, textsIn(call), timesIn(call), { contents: numbered(contents) })
    this.book.follow(term)
  }

  readonly operations: Operations = {
    'api-infoGather/term/addTerm': call => {
      const term = this.#publish(call, {
        ...textsIn(call),
        ...timesIn(call),
        ...repetitionIn(call),
        ...recipientsIn(call),
        contents: numbered(questionsIn(call.fields)),
      })
      // Nobody answers a master: the phone goes on to the form of today, if there is one.
      return (term.loop ? this.book.terms.find(({ master }) => master === term) : term)?.id
    },
    'api-infoGather/term/update': call => this.#change(call),
    'PUT api-infoGather/term': call => {
      const term = this.book.own(call.fields.number('id'), call.identity)
      this.book.follow(Object.assign(term, timesIn(call)))
    },
    'api-infoGather/term/modify': call => {
      const master = this.book.own(call.fields.number('id'), call.identity)
      // An ordinary form is turned away here too, in the same words as a halted master.
      if (!master.loop || master.halted) refuse('任务已停止或删除，不能修改')
      this.book.repeatAs(master, {
        ...textsIn(call),
        ...timesIn(call),
        ...repetitionIn(call),
        ...recipientsIn(call),
        contents: numbered(questionsIn(call.fields)),
      })
    },
    'api-chains/AddChains': call => {
      // A list travels under other names: title, content and endTime become name, description and
      // endDateTime. It has no loop, so its deadline is checked.
      const { id, name } = this.#publish(call, {
        type: solitaire,
        ...textsIn(call, 'title', 'content'),
        endDateTime: call.fields.text('endTime') || refuse('请选择截止时间'),
        ...recipientsIn(call),
      })
      return { id, title: name }
    },
  }
}

function textsIn({ fields }: Call, title = 'name', description = 'description') {
  if (!fields.text(title).trim()) refuse('请填写标题')
  return { name: fields.text(title), description: fields.text(description) }
}

/** Without a start a form opens at once. */
function timesIn({ fields }: Call) {
  const startDateTime = fields.text('startDateTime')
  const endDateTime = fields.text('endDateTime') || refuse('请选择截止时间')
  // The missing start is left out rather than set to undefined: assigned over an existing term,
  // this keeps the start it had.
  return startDateTime ? { startDateTime, endDateTime } : { endDateTime }
}

/**
 * Days are demanded only of a form that repeats. Empty times become undefined, as the optional
 * fields of a term expect.
 */
function repetitionIn({ fields }: Call) {
  const loop = fields.flag('loop') ? 1 : 0
  const loopDay = fields.text('loopDay')
  if (loop && !loopDay) refuse('请选择循环发布的日期')
  return {
    loop: loop as Term['loop'],
    loopDay,
    endLimit: fields.number('endLimit'),
    startTime: fields.text('startTime') || undefined,
    endTime: fields.text('endTime') || undefined,
  }
}

function recipientsIn({ fields }: Call) {
  return {
    toGradeNums: fields.list('toGradeNums').map(Number),
    toClassIds: fields.list('toClassIds').map(Number),
    toStudentIds: fields.list('toStudentIds'),
  }
}
