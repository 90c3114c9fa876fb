import type { Directory } from '../records/directory'
import type { Identity, SchoolClass } from '../records/types'
import { type Addressee, toAddressee } from './audience'
import { refuse, type Operations } from './operation'

/** Whom a task was published to: whole grades, whole classes, and people by their `personKey`. */
export interface ChosenRecipients {
  gradeNums?: (string | number)[]
  classIds?: (string | number)[]
  people?: string[]
}

/** One text for staff and children alike, as the app has it in `teacherStr` and `studentStr`. */
function personKey({ id, identity }: Pick<Addressee, 'id' | 'identity'>): string {
  return `${identity === 1 ? 'T' : 'S'}${id}`
}

/** Whom forms, lists and clock-in tasks may go to: every colleague, and the children of the teacher's classes. */
export class TaskRecipients {
  constructor(private readonly directory: Directory) {}

  readonly operations: Operations = {
    'api-infoGather/term/termToList': ({ identity }) => ({
      teachers: this.#colleagues(identity).map(person => ({
        teacherStr: personKey(person),
        userName: person.userName,
      })),
      students: this.#gradesOf(identity),
    }),
    'api-infoGather/term/termToStudentsByClassId': ({ fields, identity }) => {
      const classId = fields.number('classId')
      if (!this.#classesOf(identity).some(one => one.classId === classId)) refuse('您没有该班级的权限')
      return this.#childrenIn([classId!]).map(person => ({
        studentStr: personKey(person),
        userName: person.userName,
      }))
    },
  }

  /** Nobody twice; refuses whoever lies beyond what the publisher may choose from. */
  resolve(
    publisher: Identity,
    { gradeNums = [], classIds = [], people = [] }: ChosenRecipients,
  ): Addressee[] {
    const classes = this.#classesOf(publisher)
    const whole = gradeNums.map(Number)
    const single = classIds.map(Number)
    const allowed =
      whole.every(gradeNum => this.#leads(publisher, gradeNum)) &&
      single.every(classId => classes.some(one => one.classId === classId))
    if (!allowed) refuse('所选范围超出了您的发布权限')

    const chosen = classes.filter(one => whole.includes(one.gradeNum) || single.includes(one.classId))
    const found = byKey(this.#childrenIn(ids(chosen)))
    const offered = people.length ? this.#offered(publisher) : found
    for (const key of people) found.set(key, offered.get(key) ?? refuse('所选人员不在您的发布范围内'))
    return [...found.values()]
  }

  /** Of people who were chosen some time ago: those who may still be. Children leave, and change their class. */
  stillOffered(publisher: Identity, people: string[]): string[] {
    const offered = this.#offered(publisher)
    return people.filter(key => offered.has(key))
  }

  #offered(publisher: Identity): Map<string, Addressee> {
    return byKey([...this.#colleagues(publisher), ...this.#childrenIn(ids(this.#classesOf(publisher)))])
  }

  #gradesOf(identity: Identity) {
    const classes = this.#classesOf(identity)
    return this.directory.grades
      .map(({ schoolId, gradeNum, gradeName }) => ({
        gradeNum,
        gradeName,
        isGradeLeader: schoolId === identity.schoolId && this.#leads(identity, gradeNum) ? 1 : 0,
        classList: classes
          .filter(one => one.schoolId === schoolId && one.gradeNum === gradeNum)
          .map(({ classId, className }) => ({ id: classId, className, gradeName })),
      }))
      .filter(({ classList }) => classList.length)
  }

  #classesOf(identity: Identity): SchoolClass[] {
    const seen = new Set(this.directory.classesSeenBy(identity))
    return this.directory.classes.filter(one => seen.has(one))
  }

  #leads(identity: Identity, gradeNum: number): boolean {
    const level = this.directory.mayAddress(identity)
    return level === 0 || (level === 1 && identity.gradeNum === gradeNum)
  }

  #colleagues({ identity, schoolId }: Identity): Addressee[] {
    if (identity !== 1) refuse('您没有发布权限')
    return this.directory.staffIn({ schoolId }).map(({ id, userName }) => ({ id, userName, identity: 1 }))
  }

  #childrenIn(classIds: number[]): Addressee[] {
    return this.directory.students.filter(({ classId }) => classIds.includes(classId)).map(toAddressee)
  }
}

const ids = (classes: SchoolClass[]) => classes.map(({ classId }) => classId)

const byKey = (people: Addressee[]) => new Map(people.map(person => [personKey(person), person]))
