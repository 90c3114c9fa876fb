import type { Id } from '@/common/types'

/** What is handed in, by `releaseType`, as each place words it; any other value reads as the last. */
export const typeLabels = {
  chosen: ['无需线上提交', '图片', '视频', '文字', '录音'],
  short: ['普通', '图片', '视频', '文字', '录音'],
  asked: ['不需提交', '图片', '视频', '文字', '录音'],
} as const

export const kinds = { none: 0, pictures: 1, video: 2, text: 3, sound: 4 } as const

export function typeLabel(place: keyof typeof typeLabels, releaseType: Id | undefined): string {
  return typeLabels[place][Number(releaseType ?? 0)] ?? '录音'
}

/** What tells whose homework it is: a subject, or how far it reaches. */
export interface Headed {
  /** Some records say "null" for none. */
  course?: string | null
  /** 1 the school, 2 a grade, else a class. */
  grade?: number | string | null
}

export function courseOf({ course }: Headed): string {
  return course && course !== 'null' ? course : ''
}

export function titleOf(homework: Headed): string {
  const grade = Number(homework.grade ?? 0)
  const reach = ['', '全校作业', '年级作业'][grade] ?? '班级作业'
  return courseOf(homework) || reach
}

export const routes = {
  list: 'pages_study/synchronousTraining/teacher/Joblist',
  detail: 'pages_study/synchronousTraining/teacher/Jobdetails',
  editor: 'pages_study/synchronousTraining/teacher/createjob',
  statistics: 'pages_study/synchronousTraining/teacher/statistics/jobaccount',
  pictures: 'pages_study/synchronousTraining/teacher/statistics/checkphoto',
  work: 'pages_study/synchronousTraining/studentHomeworkDetail',
} as const
