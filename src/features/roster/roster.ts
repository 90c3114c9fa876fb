import type { AttachmentItem, Id } from '@/common/types'

export interface RosterStudent {
  studentId: Id
  userName: string
  personCode: string
  /** Address of the face photo, empty without one. */
  image?: string | null
  /** 1 for a child that is bound to an account. */
  isBind?: number | string
}

export interface StudentRecord extends Pick<RosterStudent, 'userName' | 'personCode' | 'image'> {
  gradeName?: string
  className?: string
  classId?: Id | null
  restId?: Id | null
  /** The picture of the child's test code. */
  attachmentList?: AttachmentItem | null
}

/** What the preview page is opened with. */
export interface PreviewQuery {
  list: readonly Pick<RosterStudent, 'studentId'>[]
  currentIndex: number
  /** The field with the picture's address, of the record or of the object in its field `objectKey`. */
  imageKey: string
  objectKey?: string
}

interface RosterTab {
  text: string
  status: number | ''
  holds(student: RosterStudent): boolean
}

const isBound = ({ isBind }: RosterStudent) => Number(isBind) === 1

export const rosterTabs: readonly RosterTab[] = [
  { text: '全部', status: '', holds: () => true },
  { text: '已绑定', status: 1, holds: isBound },
  { text: '未绑定', status: 2, holds: student => !isBound(student) },
  { text: '有照片', status: 3, holds: ({ image }) => Boolean(image) },
  { text: '没照片', status: 4, holds: ({ image }) => !image },
]

/** The students of each tab whose names hold the text. */
export function sortRoster(students: readonly RosterStudent[], text: string): RosterStudent[][] {
  const found = students.filter(({ userName }) => userName?.includes(text))
  return rosterTabs.map(({ holds }) => found.filter(holds))
}

export const unknownStudent = '/pages_manage/static/img/student/picture.png'
