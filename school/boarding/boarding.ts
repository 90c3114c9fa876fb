import type { Office } from '../office/office'
import { Answer, refuse, type Call, type Operations } from '../office/operation'
import type { LeaveRecords } from '../records/leave'
import type { Identity, Place, SchoolClass, Student } from '../records/types'
import { type BoardingDay, BoardingHouse, type Dormitory, type SignStatus } from './house'

const mostPlaces = 999

/** A few operations say success by this code. */
const done = new Answer(null, 200)

/**
 * Dormitories, who looks after them, who sleeps there and who was there on a day. Supervisors see to the
 * whole house, teachers to the boarders of their class or grade; only the head changes the house itself.
 */
export class Boarding {
  readonly house: BoardingHouse

  constructor(
    private readonly office: Office,
    leave: LeaveRecords,
  ) {
    this.house = new BoardingHouse(office, leave)
  }

  #isHead(identity: Identity): boolean {
    return this.office.directory.holdsPost(identity, 'head')
  }

  #head({ identity }: Call): Identity {
    return this.#isHead(identity) ? identity : refuse('暂无此权限')
  }

  #supervisor({ identity }: Call): Identity {
    return identity.isDormManager || this.#isHead(identity) ? identity : refuse('暂无此权限')
  }

  /** The classes whose boarders concern somebody, within a place. */
  #classes({ identity }: Call, place: Place = {}): SchoolClass[] {
    const classes = this.office.directory
      .addressableClasses(identity)
      .filter(({ classId }) => place.classId === undefined || classId === place.classId)
      .filter(({ gradeNum }) => place.gradeNum === undefined || gradeNum === place.gradeNum)
    return classes.length ? classes : refuse('暂无此权限')
  }

  #dormitories({ schoolId }: Identity): Dormitory[] {
    return this.house.dormitories.filter(dormitory => dormitory.schoolId === schoolId)
  }

  #dormitory(call: Call, name = 'id', identity = this.#supervisor(call)): Dormitory {
    return this.house.dormitory(call.fields.number(name), identity.schoolId)
  }

  #student({ fields }: Call, { schoolId }: Identity): Student {
    const student = this.office.directory.student(fields.number('studentId'))
    return student?.schoolId === schoolId ? student : refuse('学生不存在')
  }

  #counts(students: Student[], day: string) {
    const states = students.map(student => this.house.day(student, day).signStatus)
    const count = (status: SignStatus) => states.filter(state => state === status).length
    return { shouldArrive: states.length, realto: count(1), notArrived: count(2), leave: count(3) }
  }

  #dayOf({ fields }: Call): string {
    return fields.text('signTime') || this.office.today()
  }

  #days(call: Call, students: Student[]): BoardingDay[] {
    const status = call.fields.number('signStatus')
    return students
      .map(student => this.house.day(student, this.#dayOf(call)))
      .filter(({ signStatus }) => status === undefined || signStatus === status)
  }

  /** Classes of a grade, one class, or the grades of the school. */
  #classCounts(call: Call) {
    const { fields, identity } = call
    const day = this.#dayOf(call)
    const place = { classId: fields.number('classId'), gradeNum: fields.number('gradeNum') }
    const classes = this.#classes(call, place)
    const boardersOf = (ones: SchoolClass[]) =>
      this.house.boarders(ones.flatMap(one => this.office.directory.studentsIn(one)))
    if (place.classId !== undefined || place.gradeNum !== undefined) {
      return classes.map(one => ({ ...one, ...this.#counts(boardersOf([one]), day) }))
    }
    const { schoolId } = identity
    return [...new Set(classes.map(({ gradeNum }) => gradeNum))].map(gradeNum => {
      const ofGrade = classes.filter(one => one.gradeNum === gradeNum)
      return {
        gradeNum,
        gradeName: ofGrade[0].gradeName,
        schoolId,
        ...this.#counts(boardersOf(ofGrade), day),
      }
    })
  }

  #correct(call: Call): Answer {
    const { fields, identity } = call
    const id = fields.number('id') ?? 0
    const student = this.house.studentOf(id)
    if (student.schoolId !== identity.schoolId) refuse('暂无此权限')
    if (!identity.isDormManager) this.#classes(call, { classId: student.classId })
    const status = [1, 2, 3].find(one => one === fields.number('status')) as SignStatus | undefined
    this.house.correct(id, status ?? refuse('请选择学生状态'))
    return done
  }

  /** What a form says of a dormitory. */
  #described({ fields }: Call, { schoolId }: Identity, self?: Dormitory) {
    const dormName = fields.text('dormName').trim() || refuse('请填写宿舍名称')
    const users = fields.number('users') ?? 0
    if (!Number.isInteger(users) || users < 1) refuse('宿舍人数不能为0')
    if (users > mostPlaces) refuse(`宿舍人数不能超过${mostPlaces}`)
    const floorId = fields.number('floorId')
    if (!this.house.floors.some(floor => floor.fId === floorId && floor.schoolId === schoolId))
      refuse('请选择宿舍楼层')
    const namesakes = this.house.dormitories.filter(one => one.schoolId === schoolId && one !== self)
    if (namesakes.some(one => one.dormName === dormName)) refuse('宿舍名称已存在')
    if (self && this.house.members(self).length > users) refuse('宿舍人数不能少于已入住人数')
    return { dormName, users, floorId: floorId! }
  }

  #manager(id: number | undefined, { schoolId }: Identity): Identity {
    return this.house.supervisors(schoolId).find(one => one.id === id) ?? refuse('宿管不存在')
  }

  /** Students without a bed: the grades, the classes of one, the children of one. */
  #withoutBed(call: Call) {
    const { schoolId } = this.#supervisor(call)
    const { directory } = this.office
    const gradeNum = call.fields.number('gradeNum')
    const classId = call.fields.number('classId')
    if (gradeNum === undefined) return directory.grades.filter(grade => grade.schoolId === schoolId)
    if (classId === undefined) return directory.classesIn({ schoolId, gradeNum })
    return directory
      .studentsIn({ schoolId, gradeNum, classId })
      .filter(({ studentId }) => !this.house.beds.has(studentId))
      .map(({ studentId, userName }) => ({ stuId: studentId, userName }))
  }

  #moveIn(call: Call): void {
    const identity = this.#supervisor(call)
    const dormitory = this.#dormitory(call, 'dormId')
    const students = call.fields
      .list('ids')
      .map(id => this.office.directory.student(Number(id)) ?? refuse('学生不存在'))
    if (students.some(({ schoolId }) => schoolId !== identity.schoolId)) refuse('学生不存在')
    const placed = students.find(({ studentId }) => this.house.beds.has(studentId))
    if (placed) refuse(`${placed.userName}已有宿舍`)
    const free = dormitory.users - this.house.members(dormitory).length
    if (students.length > free) refuse(`${dormitory.dormName}宿舍只剩${free}个床位`)
    for (const student of students) this.house.place(student, dormitory)
  }

  /** The post goes, and with it the dormitories; the person stays. */
  #dismiss(call: Call): Answer {
    const { id } = this.#manager(call.fields.number('id'), this.#head(call))
    const member = this.office.directory.staffMember(id)!
    member.posts = member.posts.filter(({ kind }) => kind !== 'dormitory')
    for (const dormitory of this.house.dormitories) if (dormitory.managerId === id) dormitory.managerId = 0
    return done
  }

  readonly operations: Operations = {
    'api-dorm/getDormNameList': call =>
      this.#dormitories(this.#supervisor(call)).map(({ id, dormName }) => ({ id, dormName })),
    'api-dorm/getfindcheckdorm': call => {
      const id = call.fields.number('id')
      return this.#dormitories(this.#supervisor(call))
        .filter(dormitory => id === undefined || dormitory.id === id)
        .map(dormitory => ({
          id: dormitory.id,
          dormName: dormitory.dormName,
          ...this.#counts(this.house.members(dormitory), this.#dayOf(call)),
        }))
    },
    'api-dorm/getcheckworkattendance': call => this.#classCounts(call),
    'api-dorm/getfindYDSDWDQJ': call =>
      this.#days(call, this.house.members(this.#dormitory(call))).map(({ student, ...day }) => ({
        ...day,
        studentId: { id: student.studentId, userName: student.userName },
      })),
    'api-dorm/classDormStatus': call => {
      const [one] = this.#classes(call, { classId: call.fields.number('classId') ?? 0 })
      const boarders = this.house.boarders(this.office.directory.studentsIn(one))
      return this.#days(call, boarders).map(({ student, ...day }) => ({
        ...day,
        userName: student.userName,
        dormName: this.house.beds.get(student.studentId)?.dormName,
      }))
    },
    'api-signIn/modifyStatus': call => this.#correct(call),

    'api-dorm/getLookUpAmdinToDormName': call => {
      const identity = this.#head(call)
      const names = new Map(
        this.house.supervisors(identity.schoolId).map(({ id, userName }) => [id, userName]),
      )
      return this.#dormitories(identity).map(({ id, dormName, managerId }) => ({
        id,
        dormName,
        userName: names.get(managerId),
      }))
    },
    'api-dorm/delDorm': call => {
      const dormitory = this.#dormitory(call, 'id', this.#head(call))
      if (this.house.members(dormitory).length) refuse('宿舍内还有学生，请先移出')
      this.house.dormitories.splice(this.house.dormitories.indexOf(dormitory), 1)
      return done
    },
    'api-dorm/getAllFloor': call => {
      const { schoolId } = this.#head(call)
      return this.house.floors.filter(floor => floor.schoolId === schoolId)
    },
    'api-dorm/createdorm': call => {
      const identity = this.#head(call)
      const described = this.#described(call, identity)
      const { schoolId } = identity
      this.house.dormitories.push({ id: this.office.nextId(), schoolId, managerId: 0, ...described })
      return new Answer(null, 200, '创建成功')
    },
    'api-dorm/getadminlist': call =>
      this.house.supervisors(this.#head(call).schoolId).map(({ id, userName }) => ({ id, userName })),
    'api-dorm/findDorm': call => this.#dormitory(call, 'id', this.#head(call)),
    'api-dorm/updateDorm': call => {
      const identity = this.#head(call)
      const dormitory = this.#dormitory(call, 'id', identity)
      const { id: managerId } = this.#manager(call.fields.number('managerId'), identity)
      Object.assign(dormitory, this.#described(call, identity, dormitory), { managerId })
      return new Answer(null, 1, '修改成功')
    },
    'api-dorm/delAdmin': call => this.#dismiss(call),
    'api-dorm/getFloorCorrespondingDorm': call => {
      const identity = this.#head(call)
      const manager = this.#manager(call.fields.number('managerId'), identity)
      return this.house.floors
        .filter(({ schoolId }) => schoolId === identity.schoolId)
        .map(floor => ({
          ...floor,
          dormList: this.#dormitories(identity)
            .filter(({ floorId }) => floorId === floor.fId)
            // Those of others are not offered as this one's.
            .map(({ id, dormName, managerId }) => ({
              id,
              dormName,
              managerId: managerId === manager.id ? managerId : 0,
            })),
        }))
    },
    'api-dorm/updatedormtomanage': call => {
      const identity = this.#head(call)
      const { id } = this.#manager(call.fields.number('managerId'), identity)
      const chosen = new Set(call.fields.list('dormId').map(Number))
      for (const dormitory of this.#dormitories(identity)) {
        if (chosen.has(dormitory.id)) dormitory.managerId = id
        else if (dormitory.managerId === id) dormitory.managerId = 0
      }
    },

    'api-dorm/getfinddormfame': call =>
      this.house.members(this.#dormitory(call, 'dormId')).map(({ studentId, userName, classId }) => ({
        studentId: { id: studentId, userName },
        classId: this.office.directory.class(classId),
      })),
    'api-dorm/updatepeopletodormname': call => {
      const dormitory = this.#dormitory(call, 'dormId')
      this.house.place(this.#student(call, call.identity), dormitory)
    },
    'api-signIn/remove': call => {
      const { studentId } = this.#student(call, this.#supervisor(call))
      if (!this.house.beds.delete(studentId)) refuse('该学生不在宿舍名单中')
      return done
    },
    'api-dorm/getLookUpStudentIsNotDorm': call => this.#withoutBed(call),
    'api-dorm/studentDorm': call => this.#moveIn(call),
  }
}
