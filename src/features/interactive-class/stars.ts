import type { Id } from '@/common/types'

export interface StarClass {
  id: Id
  gradeName: string
  className: string
}

export interface StarCourse {
  id: Id
  name: string
}

export interface StudentStars {
  studentId: Id
  userName: string
  score: number
}

export interface StudentStarRank extends StudentStars {
  rank: number
}

export interface GroupStarRank {
  groupName: string
  score: number
  rank: number
  personalScoreList?: StudentStars[] | null
}

/** What one student's entries in a course are asked by. */
export interface StarQuery {
  /** 0 the student's own, 1 those of the group. */
  selIndex: number
  startTime: string
  endTime: string
  courseId: Id
  studentId: Id
}

export const starDetail = '/pages_study/comprehensiveQuality/classroomPerformanc/classPerfPersDetail'
