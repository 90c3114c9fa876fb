/*
 * Lets teachers give comments to children and groups, see the sums and revoke what they gave
 * today. The scores live in ClassLifeRecords, which is shared with the class report, so whatever
 * is given or revoked here changes the counts there. Operations that give comments first resolve
 * the lesson, the recipient and the type, and only then write through #give. Those that show sums
 * read the scores afresh and add them up with sumsOf. The constructor fills the records with the
 * first types and scores before any operation can run.
 */
import { grouped } from '../office/grouped'
import type { Office } from '../office/office'
import { type Call, type Operations, paged, refuse } from '../office/operation'
import {
  type ClassLifeRecords,
  type CommentKind,
  type CommentType,
  type Grouping,
  type Score,
  type StudentGroup,
  sumsOf,
  type WantedScores,
} from '../records/class-life'
import type { Identity, SchoolClass, Student } from '../records/types'
import { seedScores } from './first-scores'
import { firstTypes } from './first-types'
import { type Lesson, lessonOf } from './lessons'
import { spanOf, weekOf } from '../office/spans'

/**
 * The ids may come as text or as numbers, so they go through Number before they are looked up.
 */
interface Entry {
  identityId?: number | string
  classId?: number | string
  subjectId?: number | string
  assessmentId?: number | string
}

/** Teachers praise and remind, children and groups, and take back what they said today. */
export class Scoring {
  constructor(
    private readonly office: Office,
    private readonly records: ClassLifeRecords,
  ) {
    // The types go in first, so the records that seedScores receives already hold them.
    records.types.push(...firstTypes(office))
    seedScores(records, office)
  }

  #lesson(call: Call): Lesson {
    return lessonOf(call, this.office, call.fields.number('classId'), call.fields.number('subjectId'))
  }

  /** What this teacher's lessons in the class have brought, as the class report counts it. */
  #sumsInWeek(identity: Identity, { classId }: SchoolClass) {
    // The choice is by subject and not by teacher, so comments that a colleague gave in the same
    // subject count too.
    const subjects = this.office.directory.subjectsTaughtBy(identity, classId)
    const scores = this.records.scores({ classId, ...weekOf(this.office) })
    return listed(scores.filter(({ subject }) => subjects.includes(subject)))
  }

  /** Ordered as the page asks: 0 by name, 1 by points, 2 by praise, 3 by what is to be improved, 4 by number. */
  #students(call: Call) {
    const { place, subject } = this.#lesson(call)
    const lesson: WantedScores = { classId: place.classId, subjectId: subject.subjectId }
    // Scores for groups have no student and gather under undefined, which no child looks up, so
    // they never enter a child's sums.
    const ever = grouped(this.records.scores(lesson), ({ student }) => student)
    const shown = grouped(
      this.records.scores({ ...lesson, ...spanOf(call.fields, this.office) }),
      ({ student }) => student,
    )
    // Starts from the children of the class and not from the scores, so a child without comments
    // still gets a row, with sums over an empty list.
    const rows = this.office.directory.studentsIn(place).map(student => ({
      student,
      sums: sumsOf(shown.get(student) ?? []),
      row: {
        userName: student.userName,
        avatar: this.records.faceOf(student),
        stuNo: student.number || '',
        classId: student.classId,
        identityId: student.studentId,
        // The badge grows with all that a child has ever got.
        totalScore: sumsOf(ever.get(student) ?? []).total,
        personalScoreInfoList: listed(shown.get(student) ?? []),
      },
    }))
    const orders: Record<string, (a: (typeof rows)[number], b: (typeof rows)[number]) => number> = {
      0: (a, b) => a.row.userName.localeCompare(b.row.userName, 'zh-CN'),
      1: (a, b) => b.sums.total - a.sums.total,
      2: (a, b) => b.sums.praise - a.sums.praise,
      // Ascending, unlike the two above, because the lower figure is the one with more to improve:
      // -5 comes before -2.
      3: (a, b) => a.sums.improve - b.sums.improve,
    }
    const byNumber = rows.sort((a, b) => a.student.number - b.student.number)
    // Sorting is stable, so children who are level stay in the order of their numbers. Type 4 has
    // no comparison in the table; the default sort then sees the same text for each row and leaves
    // the order by number as it is.
    return byNumber.sort(orders[call.fields.text('type')]).map(({ row }) => row)
  }

  #give(
    { identity }: Call,
    given: { lesson: Lesson; type: CommentType; student?: Student; group?: StudentGroup }[],
  ) {
    // Taken once, so all comments given in one call bear the same time.
    const time = this.office.time()
    this.records.give(
      ...given.map(({ lesson, ...rest }) => ({
        id: this.office.nextId(),
        time,
        classId: lesson.place.classId,
        subject: lesson.subject,
        teacher: identity,
        ...rest,
      })),
    )
  }

  /** Whoever has left the class has left its groups. */
  #members({ classId }: Grouping, { students }: StudentGroup): Student[] {
    // The group itself keeps its list of students; whoever is no longer in the class is left out
    // at each reading.
    const here = this.office.directory.studentsIn({ classId })
    return students.filter(student => here.includes(student))
  }

  /** The points are those of the type, whatever the phone sends. */
  #type({ identity }: Call, id: unknown): CommentType {
    // Searches only the types that this teacher may use, so an id outside them is refused in the
    // same way as one that does not exist.
    return (
      this.records.typesFor(identity).find(type => type.id === Number(id)) ?? refuse('这个点评项已被删除')
    )
  }

  /** Today's own ones. */
  #revocable({ identity }: Call, classId?: number): Score[] {
    // Serves both the list of what can be revoked and the revoking itself, so the two follow one
    // rule.
    const today = this.office.today()
    return this.records.scores({ teacherId: identity.id, classId, start: today, end: today })
  }

  readonly operations: Operations = {
    'api-classroom/getClassTeacherList': ({ identity }) =>
      this.office.directory.classesTaughtBy(identity).map(place => ({
        gradeName: place.gradeName,
        className: place.className,
        gradeNum: place.gradeNum,
        classId: place.classId,
        stuList: this.office.directory.studentsIn(place).map(({ studentId }) => ({ studentId })),
        personalScore: this.#sumsInWeek(identity, place),
      })),
    'api-classroom/getSumByClassId': call => {
      const { place, subject } = this.#lesson(call)
      return sumsOf(this.records.scores({ classId: place.classId, subjectId: subject.subjectId })).total
    },
    'api-classroom/getStuList': call => this.#students(call),
    'api-classroom/getGroupPull': call => {
      const { place, subject } = this.#lesson(call)
      return this.records.groupings
        .filter(({ classId, subjectId }) => classId === place.classId && subjectId === subject.subjectId)
        .map(({ id, groupName }) => ({ id, groupName }))
    },
    'api-classroom/getGroupDetail': call => {
      const grouping = this.records.groupings.find(({ id }) => id === call.fields.number('groupId'))
      if (!grouping) refuse('没有找到这个分组')
      // The call names only a grouping, so the class and subject to check come from the grouping
      // itself.
      lessonOf(call, this.office, grouping.classId, grouping.subjectId)
      const span = spanOf(call.fields, this.office)
      return grouping.groups.map(group => {
        const { id, groupDetailName } = group
        const students = this.#members(grouping, group)
        // These are the comments given to the group as a whole; what its members got one by one is
        // shown by selIsGroupDetailToStudent.
        const { praise, improve } = sumsOf(this.records.scores({ groupId: id, ...span }))
        return {
          id,
          groupDetailName,
          groupDetailTos: students.map(({ studentId }) => studentId),
          groupDetailToList: students.map(({ userName }) => ({ userName })),
          groupScoreList: [
            { assessmentType: 1, score: praise },
            { assessmentType: 0, score: improve },
          ],
        }
      })
    },
    'api-classroom/selIsGroupDetailToStudent': call => {
      const { grouping, group } = this.records.group(call.fields.number('id')) ?? refuse('没有找到这个小组')
      lessonOf(call, this.office, grouping.classId, grouping.subjectId)
      const { subjectId } = grouping
      const span = spanOf(call.fields, this.office)
      return {
        groupStudent: this.#members(grouping, group).map(student => {
          const { studentId, userName, number } = student
          const { praise, improve } = sumsOf(this.records.scores({ subjectId, studentId, ...span }))
          return {
            avatar: this.records.faceOf(student),
            userName,
            stuNo: number || '',
            goodScore: praise,
            badScore: improve,
          }
        }),
      }
    },
    'api-classroom/addPersonalScore': call => {
      const entries = call.fields.json<Entry[]>('personalScoreListInfo')
      if (!Array.isArray(entries) || !entries.length) refuse('请选择学生和点评项')
      // The whole list is resolved before #give is entered, so one unknown child or type refuses
      // the call and no comment of the batch is written.
      this.#give(
        call,
        entries.map(({ identityId, subjectId, assessmentId }) => {
          const student = this.office.directory.student(Number(identityId)) ?? refuse('没有找到这个学生')
          // The class is that of the child's own record; the classId in the entry is not used.
          const lesson = lessonOf(call, this.office, student.classId, Number(subjectId))
          return { lesson, student, type: this.#type(call, assessmentId) }
        }),
      )
    },
    'api-classroom/addGroupScore': call => {
      const { grouping, group } =
        this.records.group(call.fields.number('groupDetailId')) ?? refuse('没有找到这个小组')
      const lesson = lessonOf(call, this.office, grouping.classId, grouping.subjectId)
      this.#give(call, [{ lesson, group, type: this.#type(call, call.fields.text('assessmentId')) }])
    },
    'api-classroom/revokePersonalScoreList': call => {
      const rows = paged(this.#revocable(call, call.fields.number('classId')), call, 20).records
      // A comment to a group has no student: identityName stays empty and userName shows the name
      // of the group.
      return rows.map(({ id, type, classId, student, group, time }) => ({
        id,
        assessmentType: type.assessmentType,
        score: type.assessmentScore,
        className: this.office.directory.classNameOf(classId),
        identityName: student?.userName ?? '',
        userName: student?.userName ?? group?.groupDetailName,
        assessmentName: type.assessmentName,
        createTime: time,
      }))
    },
    'api-classroom/revokePersonalScoreById': call => {
      const ids = call.fields.list('ids').map(Number)
      const own = this.#revocable(call).filter(({ id }) => ids.includes(id))
      // One existing comment that is not the teacher's own from today stops the whole call. Ids
      // that no longer exist do not: of 7 and 8, with 8 already revoked, 7 is still taken back.
      const others = this.records.scores().some(score => ids.includes(score.id) && !own.includes(score))
      if (others) refuse('只能撤销自己当天的点评')
      if (!own.length) refuse(ids.length ? '点评已被撤销' : '请选择要撤销的点评')
      this.records.revoke(own)
    },
  }
}

/** By kind, and only the kinds that were given. */
function listed(scores: Score[]): { assessmentType: CommentKind; score: number }[] {
  const { praise, improve } = sumsOf(scores)
  // A kind whose sum is 0 is dropped: praise 3 and improve 0 give a single entry.
  return [
    { assessmentType: 1 as const, score: praise },
    { assessmentType: 0 as const, score: improve },
  ].filter(({ score }) => score)
}
