/**
 * A place in a school, as wide as its missing fields. Every record of a school, grade, class or student is
 * itself a place, so `studentsIn(class)` and `parentsOf(student)` read as they should.
 */
export interface Place {
  schoolId?: number
  gradeNum?: number
  classId?: number
  studentId?: number
}

export interface SchoolRecord {
  schoolId: number
  organizeName: string
}

export interface Grade {
  gradeId: number
  schoolId: number
  gradeNum: number
  gradeName: string
}

export interface SchoolClass {
  classId: number
  schoolId: number
  gradeNum: number
  gradeName: string
  classNum: number
  className: string
}

export interface Subject {
  subjectId: number
  subjectName: string
}

export interface Student {
  studentId: number
  schoolId: number
  gradeNum: number
  classId: number
  userName: string
  /** 1 boy, 2 girl. */
  sex: number
  /** Number on the class register. */
  number: number
  personCode: string
  image: string
}

export type PostKind =
  'head' | 'attendance' | 'canteen' | 'dormitory' | 'gradeLeader' | 'classTeacher' | 'subjectTeacher'

export interface Post {
  kind: PostKind
  gradeNum?: number
  classId?: number
  subjectId?: number
}

export interface StaffMember {
  /** Sent by the app as `teacherId`. */
  id: number
  account: Account
  schoolId: number
  userName: string
  sex: number
  personCode: string
  image: string
  posts: Post[]
}

/** A child bound to an account. */
export interface Guardian {
  account: Account
  student: Student
  relation: string
}

export interface Account {
  userId: number
  telephone: string
  /** Upper-case MD5 digest, as the app sends it. */
  password: string
  userName: string
  contact: string
  addr: string
  email: string
  openId: string
  oaOpenId: string
  identities(): Identity[]
}

/** One identity of an account, with the fields that the app's pages read. */
export interface Identity {
  /** A teacher's staff id; a parent's child. */
  id: number
  userId: number
  token: string
  /** 1 teacher, 2 parent. */
  identity: 1 | 2
  userName: string
  currentName: string
  roleName: string
  schoolId: number
  organizeName: string
  gradeNum?: number
  gradeNumId?: number
  gradeName?: string
  classId?: number
  classNum?: number
  className?: string
  isGradeLeader: 0 | 1
  isDormManager: 0 | 1
  cid: string
  telephone: string
  image: string
  personCode: string
  openId: string
  oaOpenId: string
}
