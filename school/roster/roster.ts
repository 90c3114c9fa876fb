import type { AttachmentItem } from '../office/attachments'
import type { Office } from '../office/office'
import { refuse, type Call, type Operations } from '../office/operation'
import type { Faces } from '../records/faces'
import type { Identity, SchoolClass, Student } from '../records/types'

/** By which bells a child's day goes. */
interface RestSchedule {
  id: number
  name: string
}

/** What the school keeps about a child besides the class register. */
interface Sheet {
  restId: number
  /** The picture of its test code. */
  code?: Pick<AttachmentItem, 'id' | 'fileName' | 'fileUrl'>
}

const atSchool: RestSchedule[] = [
  { id: 1, name: '走读生作息' },
  { id: 2, name: '住校生作息' },
  { id: 3, name: '午托生作息' },
]
const atKindergarten: RestSchedule[] = [
  { id: 11, name: '全日制作息' },
  { id: 12, name: '半日制作息' },
]

const firstCode = { id: 90_001, fileName: '核酸码.png', fileUrl: '/schoolApp/images/roster/test-code.png' }

/**
 * Who goes to the school: the head sees to all children, teachers to those of their class or grade. A
 * child that has just been entered waits for its class, in sight of all of them.
 */
export class Roster {
  readonly #sheets = new Map<Student, Sheet>()
  /** In no class yet, and so in nobody else's lists. */
  readonly #waiting: Student[] = []

  constructor(
    private readonly office: Office,
    private readonly faces: Faces,
  ) {
    const sizes = new Map(
      office.directory.classes.map(one => [one.classId, office.directory.studentsIn(one).length]),
    )
    for (const student of office.directory.students) {
      // The last child of each class came after the others; its sheet isn't filled in yet.
      if (student.number === sizes.get(student.classId)) continue
      const rests = this.#rests(student)
      this.#sheets.set(student, {
        restId: rests[student.number % 5 ? 0 : 1].id,
        ...(student.number % 4 > 0 && { code: firstCode }),
      })
    }
    office.attachments.keepWhile(id => [...this.#sheets.values()].some(({ code }) => code?.id === id))
  }

  #rests({ schoolId }: Pick<Student, 'schoolId'>): RestSchedule[] {
    const { organizeName = '' } = this.office.directory.school(schoolId) ?? {}
    return organizeName.endsWith('幼儿园') ? atKindergarten : atSchool
  }

  #classes(identity: Identity): SchoolClass[] {
    const classes = this.office.directory.addressableClasses(identity)
    return classes.length ? classes : refuse('您没有管理学生的权限')
  }

  /** Those who wait for a class come first, the newest of them at the top. */
  #students(identity: Identity): Student[] {
    const { directory } = this.office
    const classes = this.#classes(identity)
    const waiting = this.#waiting.filter(({ schoolId }) => schoolId === identity.schoolId)
    return [...waiting.reverse(), ...classes.flatMap(one => directory.studentsIn(one))]
  }

  #student({ fields, identity }: Call, name: string): Student {
    const studentId = fields.number(name)
    return (
      this.#students(identity).find(student => student.studentId === studentId) ?? refuse('没有找到该学生')
    )
  }

  #row({ studentId, userName, personCode, image, classId }: Student) {
    const { gradeName = '', className = '' } = this.office.directory.class(classId) ?? {}
    return { studentId, userName, personCode, image, gradeName, className }
  }

  /** What both forms have in common. */
  #fill(student: Student, { fields, account }: Call): void {
    const userName = fields.text('user_name').trim() || refuse('请输入姓名')
    const rest =
      this.#rests(student).find(({ id }) => id === fields.number('rest_id')) ?? refuse('请选择作息')
    const [code] = this.office.attachments.handedIn({ account }, fields.list('attId'))
    student.userName = userName
    this.#sheets.set(student, { restId: rest.id, code: code ?? this.#sheets.get(student)?.code })
  }

  #waitsNoMore(student: Student): void {
    if (this.#waiting.includes(student)) this.#waiting.splice(this.#waiting.indexOf(student), 1)
    this.faces.remove(student)
  }

  readonly operations: Operations = {
    'api-student/isYesOrNoBind': ({ identity }) => {
      const bound = new Set(this.office.directory.guardians.map(({ student }) => student))
      return this.#students(identity).map(student => ({
        ...this.#row(student),
        isBind: bound.has(student) ? 1 : 0,
      }))
    },
    'api-student/getStudent': call => {
      const student = this.#student(call, 'id')
      const { restId, code } = this.#sheets.get(student) ?? {}
      return { ...this.#row(student), classId: student.classId || null, restId, attachmentList: code ?? null }
    },
    'api-student/selSchoolRest': ({ identity }) => this.#rests(identity),
    'api-student/createStudents': call => {
      const [{ schoolId }] = this.#classes(call.identity)
      const studentId = this.office.nextId()
      const student: Student = {
        studentId,
        schoolId,
        gradeNum: 0,
        classId: 0,
        userName: '',
        sex: 0,
        number: 0,
        personCode: `S${studentId}`,
        image: '',
      }
      this.#fill(student, call)
      this.#waiting.push(student)
      this.faces.add(student, identity => this.#students(identity).includes(student))
    },
    // The photo has a way of its own: what the form still holds may be older than the one taken meanwhile.
    'api-student/updateStudent': call => {
      const student = this.#student(call, 'student_id')
      const classId = call.fields.number('class_id')
      const place = this.office.directory.class(classId)
      if (classId && place?.schoolId !== student.schoolId) refuse('没有找到该班级')
      this.#fill(student, call)
      if (!place || place.classId === student.classId) return
      this.#waitsNoMore(student)
      this.office.directory.enrol(student, place)
    },
    'api-student/delStu': call => {
      const student = this.#student(call, 'student_id')
      this.#waitsNoMore(student)
      this.office.directory.release(student)
      this.#sheets.delete(student)
    },
  }
}
