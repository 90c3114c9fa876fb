import dayjs from 'dayjs'
import type { Office } from '../office/office'
import { refuse, type Call, type Operations } from '../office/operation'
import { isWithin, spanOf } from '../office/spans'
import {
  filesIn,
  type FormModel,
  type LeaveCommit,
  type LeaveResult,
  said,
  shownContents,
} from '../records/leave'
import { type HalfDay, isAway, type RollEntry, type RollRecords } from '../records/roll'
import type { Identity, SchoolClass, Student } from '../records/types'

/** How many days back classes have reported their checks. */
const keptDays = 30

interface Report {
  /** The class as it was then. */
  students: Student[]
  present: number[]
  late: number[]
  personal: number[]
  sick: number[]
  absent: number[]
  /** Of children whom it was the first to find away. */
  leaves: LeaveCommit[]
}

const standings = ['present', 'late', 'personal', 'sick', 'absent'] as const

/** Who came late stands among the present, too. */
function standingIn(report: Report, { studentId }: Student) {
  return standings.findLast(standing => report[standing].includes(studentId))
}

interface SickAnswers {
  modelId: number
  studentId: number
  leaveResultList: LeaveResult[]
}

/** A child that its teacher tells to be away. Without answers the school has only these words. */
interface ToldLeave {
  by: Identity
  student: Student
  form: string
  results?: LeaveResult[]
  matter: string
  startTime: string
  endTime: string
}

/** Nobody has told for how long a child is away: the check answers for its half of the day. */
const hours = { 1: ['08:00', '12:00'], 2: ['13:00', '18:00'] } as const

/** A check that is due, or was reported. */
export interface CheckSheet {
  id: number
  schoolClass: SchoolClass
  day: string
  /** 1 the morning check, 2 the noon check. */
  half: HalfDay
  /** Of earlier days without one, the roll tells what was reported. */
  report?: Report
}

/** The health checks in the morning and at noon, as class teachers report them. */
export class Checks {
  /** What was reported, newest first. */
  readonly sheets: CheckSheet[] = []
  /** Unfinished checks by class, day and half day. */
  readonly #drafts = new Map<string, string>()
  /** Who was the first to give these answers: a colleague may report the check that one has begun. */
  readonly #tellers = new Map<string, Pick<Call, 'account' | 'identity'>>()

  constructor(
    private readonly office: Office,
    private readonly roll: RollRecords,
    /** The form that sick children are asked about with. */
    private readonly form: FormModel,
    private readonly takeDown: (told: ToldLeave) => LeaveCommit,
  ) {
    const today = dayjs(office.today())
    for (let back = 1; back <= keptDays; back++) {
      const day = today.subtract(back, 'day')
      if (day.day() % 6 === 0) continue
      for (const half of [2, 1] as const) {
        for (const schoolClass of office.directory.classes) {
          this.sheets.push({ id: office.nextId(), schoolClass, day: day.format('YYYY-MM-DD'), half })
        }
      }
    }
  }

  /** The check of a class that is due now, reported or not. */
  current(schoolClass: SchoolClass): CheckSheet {
    const day = this.office.today()
    const half = this.office.now().getHours() < 12 ? 1 : 2
    const reported = this.sheets.find(
      sheet => sheet.schoolClass === schoolClass && sheet.day === day && sheet.half === half,
    )
    return reported ?? { id: 0, schoolClass, day, half }
  }

  /** The class that a call is about, the own one without a word; nobody reads those of others. */
  #classOf({ fields, identity }: Call): SchoolClass {
    const classId = fields.number('classId') ?? identity.classId
    if (classId === undefined) refuse('您没有负责的班级')
    return this.#classesOf(identity).find(one => one.classId === classId) ?? refuse('只能查看自己负责的班级')
  }

  #classesOf(identity: Identity): SchoolClass[] {
    return this.office.directory.addressableClasses(identity)
  }

  #sheetOf({ fields, identity }: Call): CheckSheet {
    const sheet = this.sheets.find(({ id }) => id === fields.number('id')) ?? refuse('记录不存在')
    return this.#classesOf(identity).includes(sheet.schoolClass) ? sheet : refuse('只能查看自己负责的班级')
  }

  /** As the roll has it; at noon whoever was away in the morning is so until they are seen, or reported back. */
  #entryOf(student: Student, { day, half }: CheckSheet): RollEntry {
    const entry = this.roll.of(student, day, half)
    if (entry.state !== 'due' && entry.state !== 'free') return entry
    const morning = this.roll.of(student, day, 1)
    if (half === 2 && isAway(morning)) return morning
    return this.roll.isAskedAway(student, day, half) ? { state: 'absent' } : entry
  }

  /** Whoever else may still come is thought to be there: the teacher sees for themselves. */
  #expected(sheet: CheckSheet): Report {
    const students = this.office.directory.studentsIn(sheet.schoolClass, sheet.day)
    const report: Report = { students, present: [], late: [], personal: [], sick: [], absent: [], leaves: [] }
    for (const student of students) {
      const { state, leave } = this.#entryOf(student, sheet)
      if (state === 'leave') report[leave!.model === this.form ? 'sick' : 'personal'].push(student.studentId)
      else if (state === 'absent') report.absent.push(student.studentId)
      else report.present.push(student.studentId)
      if (state === 'late') report.late.push(student.studentId)
    }
    return report
  }

  /** As the app reads a check. */
  #record(sheet: CheckSheet) {
    const report = sheet.report ?? this.#expected(sheet)
    const { students } = report
    const named = (ids: number[]) =>
      students
        .filter(({ studentId }) => ids.includes(studentId))
        .map(({ studentId, userName }) => ({ studentId, userName }))
    const group = (modelName: string, ids: number[]) => ({
      modelName,
      modelList: named(ids),
      LeaveList: students
        .filter(({ studentId }) => ids.includes(studentId))
        .flatMap(student => this.#reason(student, sheet, report) ?? []),
    })
    return {
      countList: { studentNum: students.length },
      studentRealisticToList: named(report.present),
      studentBeLateList: named(report.late),
      studentLeaveList: [group('事假', report.personal), group('病假', report.sick)],
      // The one is read of the check that is due now, the other of those before.
      studentIsList: named(report.absent),
      studentNotList: named(report.absent),
      studentLeaveListNUm: report.personal.length + report.sick.length,
    }
  }

  /** Why a child is away. */
  #reason(student: Student, sheet: CheckSheet, { leaves }: Report): string | undefined {
    const leave = leaves.find(one => one.student === student) ?? this.#entryOf(student, sheet).leave
    if (!leave) return undefined
    const { model, results, startTime, endTime } = leave
    const matter = [5, 3].map(kind => said(model, results, ({ type }) => type === kind))
    return `${student.userName}：${matter.filter(Boolean).join('，')}，${startTime} 至 ${endTime}`
  }

  #title({ day, half, schoolClass }: CheckSheet): string {
    return `${day} ${schoolClass.gradeName}${schoolClass.className}${half === 1 ? '晨检' : '午检'}`
  }

  #draftKey({ schoolClass, day, half }: CheckSheet): string {
    return `${schoolClass.classId} ${day} ${half}`
  }

  #teller(answers: SickAnswers, { account, identity }: Call): Pick<Call, 'account' | 'identity'> {
    const key = JSON.stringify(answers)
    const teller = this.#tellers.get(key) ?? { account, identity }
    this.#tellers.set(key, teller)
    return teller
  }

  #report(call: Call): string {
    const { fields, identity } = call
    const sheet = this.current(this.#classOf(call))
    const before = sheet.report ?? this.#expected(sheet)
    const inClass = new Set(before.students.map(({ studentId }) => studentId))
    const ids = (name: string) => {
      const sent = fields.list(name).map(Number)
      return sent.every(id => inClass.has(id)) ? sent : refuse('名单中有其他班级的学生')
    }
    const answers = (fields.json<SickAnswers[]>('leaveCommitBeanMatter') ?? []).map(one => {
      const teller = this.#teller(one, call)
      this.office.attachments.handedIn(teller, filesIn(this.form, one.leaveResultList))
      return { ...one, by: teller.identity }
    })
    const report: Report = {
      students: before.students,
      present: ids('isStudentIdList'),
      late: ids('beLateStudentIdList'),
      personal: ids('illnessStudentIdList'),
      sick: ids('matterStudentIdList'),
      absent: ids('notStudentIdList'),
      leaves: [],
    }
    this.#spread(sheet, before, report, answers, identity)
    sheet.report = report
    this.#drafts.delete(this.#draftKey(sheet))
    if (this.sheets.includes(sheet)) return '修改成功'
    sheet.id = this.office.nextId()
    this.sheets.unshift(sheet)
    return '上报成功'
  }

  /** What the teacher has found otherwise than it was known holds wherever the roll and the leaves are read. */
  #spread(
    sheet: CheckSheet,
    before: Report,
    report: Report,
    answers: (SickAnswers & { by: Identity })[],
    identity: Identity,
  ): void {
    const { day, half } = sheet
    for (const student of report.students) {
      const told = answers.find(({ studentId }) => studentId === student.studentId)
      const known = before.leaves.find(leave => leave.student === student)
      const standing = standingIn(report, student)
      if (!told && standing === standingIn(before, student)) {
        if (known) report.leaves.push(known)
        // A leave of the morning may go on past its hours.
        const { state, leave } = this.#entryOf(student, sheet)
        if (half === 2 && state === 'leave') this.roll.excuse(student, day, half, leave!)
        continue
      }
      if (known) known.status = 3
      if (standing === 'personal' || standing === 'sick') {
        const form = standing === 'sick' ? '病假' : '事假'
        const [startTime, endTime] = hours[half].map(time => `${day} ${time}`) as [string, string]
        const matter = half === 1 ? '晨检时登记' : '午检时登记'
        const by = told?.by ?? identity
        const results = told?.leaveResultList
        const leave = this.takeDown({ by, student, form, results, matter, startTime, endTime })
        this.roll.excuse(student, day, half, leave)
        report.leaves.push(leave)
      } else if (standing) this.roll.mark(student, day, half, standing)
    }
  }

  #listed(call: Call) {
    const { fields, identity } = call
    const classes = fields.has('classId') ? [this.#classOf(call)] : this.#classesOf(identity)
    const kind = fields.number('amType')
    const span = spanOf(fields, this.office)
    return this.sheets
      .filter(({ schoolClass }) => classes.includes(schoolClass))
      .filter(({ half }) => kind === undefined || half === kind + 1)
      .filter(({ day }) => isWithin(span, day))
      .map(sheet => ({ id: sheet.id, pm: sheet.half - 1, title: this.#title(sheet) }))
  }

  readonly operations: Operations = {
    'api-inspect/selToday': call => {
      const sheet = this.current(this.#classOf(call))
      const { gradeName, className } = sheet.schoolClass
      return {
        title: sheet.half === 1 ? '晨检表' : '午检表',
        type: this.sheets.includes(sheet) ? 1 : 0,
        className: gradeName + className,
        am_pm: sheet.half - 1,
        data: this.#record(sheet),
      }
    },
    'api-inspect/selInspectDetail': call => {
      const sheet = this.#sheetOf(call)
      const { gradeName, className, classId } = sheet.schoolClass
      // Only who asks for today's check of this class next would get this one.
      const asked = call.fields.number('classId') ?? call.identity.classId
      return {
        title: `${sheet.day} ${sheet.half === 1 ? '晨检' : '午检'}`,
        className: gradeName + className,
        snTimeType: asked === classId && this.current(sheet.schoolClass) === sheet ? 1 : 0,
        data: this.#record(sheet),
      }
    },
    'api-inspect/selInspectList': call => this.#listed(call),
    'api-inspect/submitToday': call => this.#report(call),
    'api-inspect/setSessions': call => {
      const { fields } = call
      const sheet = this.current(this.#classOf(call))
      this.#drafts.set(this.#draftKey(sheet), fields.text('result'))
      const draft = fields.json<{ leaveCommitBeanMatter?: SickAnswers[] }>('result')
      for (const answers of draft?.leaveCommitBeanMatter ?? []) this.#teller(answers, call)
    },
    'api-inspect/getSessions': call => this.#drafts.get(this.#draftKey(this.current(this.#classOf(call)))),
    'api-inspect/SelLeaveCommitModel': call => {
      this.#classOf(call)
      return { id: this.form.id, leaveContentBeanList: shownContents(this.form) }
    },
  }
}
