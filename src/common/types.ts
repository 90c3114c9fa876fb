/** Records of the service that pages of many features read. Ids come as numbers or digit texts. */

export type Id = number | string

/** One identity of an account in a school: a teacher, or the parent of one child. */
export interface UserRole {
  /** For a parent, the child's student id. */
  id: Id
  userId: Id
  token: string
  /** 1 teacher, 2 parent. */
  identity: 1 | 2
  userName: string
  schoolId: Id
  /** The school's name; a kindergarten's ends in "幼儿园". */
  organizeName: string
  gradeNum?: Id
  gradeNumId?: Id
  gradeName?: string
  classId?: Id
  classNum?: Id
  className?: string
  isGradeLeader?: number
  isDormManager?: number
  cid?: Id
  telephone: string
  image?: string
  personCode?: string
  currentName?: string
  roleName?: string
  oaOpenId?: string
  openId?: string
}

export interface SchoolItem {
  schoolId: Id
  organizeName: string
}

export interface GradeItem {
  id: Id
  gradeNum: Id
  gradeName: string
}

export interface ClassItem {
  id: Id
  gradeName: string
  className: string
  classNum: Id
}

export interface StudentItem {
  studentId: Id
  userName: string
}

export interface TeacherItem {
  teacherId: Id
  userName: string
}

/** A class that the signed-in teacher teaches. */
export interface TeacherClassItem {
  classId: Id
  className: string
}

/** An entry of one of the service's dictionaries. */
export interface LookupItem {
  classId: Id
  classCode: string
  className: string
  status?: number
}

/** What an identity may do under a menu. */
export interface MenuScope {
  /** 0 the whole school, 1 its own grade, 2 its own class. */
  level: number
  add: boolean
}

export interface AttachmentItem {
  id: Id
  fileName: string
  fileUrl: string
  /** A recording's length. */
  remark?: string
}

/** A page of rows. */
export interface Paged<T> {
  records: T[]
  total?: number
}

/** An item that waits for the user. */
export interface BacklogItem {
  id: Id
  /** 1 leave, 2 homework, 3 information, 4 solitaire, 5 clock-in, 6 bulletin, 7 school notice, 8 class notice. */
  type: number
  /** The page that handles it, perhaps with a query; without one it is read as a message. */
  pagePath?: string
  [field: string]: unknown
}

/** The last message of a conversation. */
export interface DialogItem {
  id: Id
  groupId?: Id
  sendTelephone: string
  sendUserName: string
  acceptUserName: string
  updateTime: string
  readFlag: boolean | number
  schoolWxmpImMsg: { content: string }
  /** How long ago, in words. */
  time?: string
}
