import { randomUUID } from 'node:crypto'
import type {
  Account,
  Grade,
  Guardian,
  Identity,
  Place,
  Post,
  PostKind,
  SchoolClass,
  SchoolRecord,
  StaffMember,
  Student,
  Subject,
} from './types'

const roleNames: Record<PostKind, string> = {
  head: '校长',
  gradeLeader: '年级组长',
  classTeacher: '班主任',
  subjectTeacher: '任课教师',
  attendance: '考勤管理员',
  canteen: '食堂管理员',
  dormitory: '宿舍管理员',
}

/** Where a child belonged before it came into another class, or left. */
interface FormerPlace {
  student: Student
  place: Place
  /** The day on which it went. */
  until: string
}

/** Who is who in the schools. The lists are plain: features add to them, change and remove as their operations say. */
export class Directory {
  readonly schools: SchoolRecord[] = []
  readonly grades: Grade[] = []
  readonly classes: SchoolClass[] = []
  readonly subjects: Subject[] = []
  readonly students: Student[] = []
  readonly staff: StaffMember[] = []
  /** In the order in which the children were bound, which is the order of the identities. */
  readonly guardians: Guardian[] = []
  readonly accounts: Account[] = []
  /** Of each child its first place first. */
  readonly #former: FormerPlace[] = []
  readonly #tokens = new Map<string, string>()
  readonly #farewells: ((student: Student) => void)[] = []
  #lastUserId = 5000

  constructor(private readonly clock: { today(): string }) {}

  addAccount(telephone: string, userName: string, password: string): Account {
    const account: Account = {
      userId: ++this.#lastUserId,
      telephone,
      password,
      userName,
      contact: telephone,
      addr: '',
      email: '',
      openId: '',
      oaOpenId: '',
      identities: () => this.identitiesOf(account),
    }
    this.accounts.push(account)
    return account
  }

  account(telephone: string): Account | undefined {
    return this.accounts.find(account => account.telephone === telephone)
  }

  school(schoolId: number | undefined): SchoolRecord | undefined {
    return this.schools.find(school => school.schoolId === schoolId)
  }

  grade(schoolId: number | undefined, gradeNum: number | undefined): Grade | undefined {
    return this.grades.find(grade => grade.schoolId === schoolId && grade.gradeNum === gradeNum)
  }

  class(classId: number | undefined): SchoolClass | undefined {
    return this.classes.find(one => one.classId === classId)
  }

  /** "三年级1班", '' for no class. */
  classNameOf(classId: number | undefined): string {
    const { gradeName = '', className = '' } = this.class(classId) ?? {}
    return gradeName + className
  }

  subject(subjectId: number | undefined): Subject | undefined {
    return this.subjects.find(subject => subject.subjectId === subjectId)
  }

  student(studentId: number | undefined): Student | undefined {
    return this.students.find(student => student.studentId === studentId)
  }

  /** For rooms that keep something for a child: what to do when it leaves the school. */
  onFarewell(end: (student: Student) => void): void {
    this.#farewells.push(end)
  }

  /** A child comes into a class, from another one or from outside, as the last on the register. */
  enrol(student: Student, { gradeNum, classId }: SchoolClass): void {
    this.#leave(student)
    const number = Math.max(0, ...this.studentsIn({ classId }).map(other => other.number)) + 1
    Object.assign(student, { gradeNum, classId, number })
    this.students.push(student)
  }

  /** A child leaves the school, and with it those who were its family there. */
  release(student: Student): void {
    this.#leave(student)
    const others = this.guardians.filter(guardian => guardian.student !== student)
    this.guardians.splice(0, Infinity, ...others)
    for (const end of this.#farewells) end(student)
  }

  #leave(student: Student): void {
    const isNew = !this.students.includes(student)
    this.#former.push({ student, place: isNew ? {} : { ...student }, until: this.clock.today() })
    if (!isNew) this.students.splice(this.students.indexOf(student), 1)
  }

  staffMember(id: number | undefined): StaffMember | undefined {
    return this.staff.find(member => member.id === id)
  }

  classesIn(place: Place): SchoolClass[] {
    return this.classes.filter(one => within(one, place, ['schoolId', 'gradeNum', 'classId']))
  }

  /** Those who are there now, or who were there on a day. */
  studentsIn(place: Place, day?: string): Student[] {
    const isThere = (one: Place) => within(one, place, ['schoolId', 'gradeNum', 'classId', 'studentId'])
    if (day === undefined) return this.students.filter(isThere)
    const gone = this.#former.filter(({ until }) => day < until).map(({ student }) => student)
    return [...new Set([...this.students, ...gone])].filter(student => isThere(this.placeOf(student, day)))
  }

  /** Where a child belonged on a day: a change counts from the day on which it is made. */
  placeOf(student: Student, day: string): Place {
    return this.#former.find(one => one.student === student && day < one.until)?.place ?? student
  }

  /** One identity for each child of each guardian. */
  parentsOf(place: Place): Identity[] {
    return this.guardians
      .filter(({ student }) => within(student, place, ['schoolId', 'gradeNum', 'classId', 'studentId']))
      .map(guardian => this.parent(guardian))
  }

  /** In the order in which they were bound. */
  childrenOf(account: Account): Student[] {
    return this.guardians.filter(guardian => guardian.account === account).map(({ student }) => student)
  }

  /** The staff of a school, or those who have a post in a grade or class. */
  staffIn(place: Place): Identity[] {
    const wholeSchool = place.gradeNum === undefined && place.classId === undefined
    return this.staff
      .filter(({ schoolId }) => place.schoolId === undefined || schoolId === place.schoolId)
      .filter(({ posts }) => wholeSchool || posts.some(post => within(post, place, ['gradeNum', 'classId'])))
      .map(member => this.teacher(member))
  }

  /** Who holds a post for a place: `holders('classTeacher', class)`, `holders('gradeLeader', class)`, `holders('head', class)`. */
  holders(kind: PostKind, place: Place): Identity[] {
    return this.staff
      .filter(({ schoolId }) => place.schoolId === undefined || schoolId === place.schoolId)
      .filter(({ posts }) => posts.some(post => post.kind === kind && reaches(post, place)))
      .map(member => this.teacher(member))
  }

  /** The classes that a teacher gives lessons in or leads, the own class first. */
  classesTaughtBy(identity: Identity): SchoolClass[] {
    if (identity.identity !== 1) return []
    const taught = new Set(this.staffMember(identity.id)?.posts.map(({ classId }) => classId))
    return this.classes
      .filter(({ classId }) => taught.has(classId))
      .sort((a, b) => Number(b.classId === identity.classId) - Number(a.classId === identity.classId))
  }

  /** What a teacher teaches in a class. */
  subjectsTaughtBy(identity: Identity, classId: number | undefined): Subject[] {
    if (identity.identity !== 1) return []
    const posts = this.staffMember(identity.id)?.posts.filter(post => post.classId === classId) ?? []
    return posts.flatMap(({ subjectId }) => this.subject(subjectId) ?? [])
  }

  /** Every class that a teacher has to do with, the own class first. */
  classesSeenBy(identity: Identity): SchoolClass[] {
    return [...new Set([...this.classesTaughtBy(identity), ...this.addressableClasses(identity)])]
  }

  /** The classes whose attendance an identity may read, with all that belongs to it. */
  classesWatchedBy(identity: Identity): SchoolClass[] {
    return this.holdsPost(identity, 'attendance')
      ? this.classesIn({ schoolId: identity.schoolId })
      : this.classesSeenBy(identity)
  }

  /** How wide an identity may publish: 0 its school, 1 its grade, 2 its class; nothing for parents and staff without a class. */
  mayAddress(identity: Identity): 0 | 1 | 2 | undefined {
    if (identity.identity !== 1) return undefined
    if (this.holdsPost(identity, 'head')) return 0
    if (identity.isGradeLeader) return 1
    return identity.classId === undefined ? undefined : 2
  }

  /** The classes within `mayAddress`. */
  addressableClasses(identity: Identity): SchoolClass[] {
    const { schoolId, gradeNum, classId } = identity
    const places: Place[] = [{ schoolId }, { schoolId, gradeNum }, { schoolId, classId }]
    const level = this.mayAddress(identity)
    return level === undefined ? [] : this.classesIn(places[level])
  }

  /** One of these. */
  holdsPost({ identity, id }: Identity, ...kinds: PostKind[]): boolean {
    return identity === 1 && !!this.staffMember(id)?.posts.some(({ kind }) => kinds.includes(kind))
  }

  identitiesOf(account: Account): Identity[] {
    return [
      ...this.staff.filter(member => member.account === account).map(member => this.teacher(member)),
      ...this.guardians
        .filter(guardian => guardian.account === account)
        .map(guardian => this.parent(guardian)),
    ]
  }

  teacher(member: StaffMember): Identity {
    const { account, posts, schoolId } = member
    const classId = posts.find(({ kind }) => kind === 'classTeacher')?.classId
    const leads = posts.find(({ kind }) => kind === 'gradeLeader')
    return {
      id: member.id,
      identity: 1,
      userName: member.userName,
      currentName: member.userName,
      roleName: posts.length ? roleNames[posts[0].kind] : '教职工',
      isGradeLeader: leads ? 1 : 0,
      isDormManager: posts.some(({ kind }) => kind === 'dormitory') ? 1 : 0,
      image: member.image,
      personCode: member.personCode,
      // In front of the others, these two would make it forty times as slow.
      ...this.#account(account, `staff-${member.id}`),
      ...this.#place(schoolId, this.class(classId), leads?.gradeNum),
    }
  }

  parent({ account, student, relation }: Guardian): Identity {
    return {
      id: student.studentId,
      identity: 2,
      userName: student.userName,
      currentName: `${student.userName}的${relation}`,
      roleName: '家长',
      isGradeLeader: 0,
      isDormManager: 0,
      image: student.image,
      personCode: student.personCode,
      ...this.#account(account, `child-${student.studentId}`),
      ...this.#place(student.schoolId, this.class(student.classId)),
    }
  }

  #account({ userId, telephone, openId, oaOpenId }: Account, role: string) {
    const key = `${userId}-${role}`
    const token = this.#tokens.get(key) ?? randomUUID()
    this.#tokens.set(key, token)
    return { userId, telephone, openId, oaOpenId, cid: String(userId), token }
  }

  #place(schoolId: number, ownClass: SchoolClass | undefined, ledGrade?: number) {
    const grade = this.grade(schoolId, ownClass?.gradeNum ?? ledGrade)
    return {
      schoolId,
      organizeName: this.school(schoolId)?.organizeName ?? '',
      gradeNum: grade?.gradeNum,
      gradeNumId: grade?.gradeId,
      gradeName: grade?.gradeName,
      classId: ownClass?.classId,
      classNum: ownClass?.classNum,
      className: ownClass?.className,
    }
  }
}

/** A record that lies in the place. */
export function within(record: Place, place: Place, keys: (keyof Place)[]): boolean {
  return keys.every(key => place[key] === undefined || place[key] === record[key])
}

/** A post that covers the place or a part of it. */
function reaches(post: Post, place: Place): boolean {
  return (['gradeNum', 'classId'] as const).every(
    key => post[key] === undefined || place[key] === undefined || post[key] === place[key],
  )
}
