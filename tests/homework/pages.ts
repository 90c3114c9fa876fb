import type { Homework, Work } from '../../school/records/homework'
import type { School } from '../../school/school'
import { expect, type Phone } from '../fixtures'

const root = 'pages_study/synchronousTraining'

export const pages = {
  editor: `${root}/teacher/createjob`,
  list: `${root}/teacher/Joblist`,
  detail: `${root}/teacher/Jobdetails`,
  templates: `${root}/teacher/addhomework`,
  secondStep: `${root}/teacher/publishjob`,
  statistics: `${root}/teacher/statistics/jobaccount`,
  missing: `${root}/teacher/statistics/no_submit_count`,
  pictures: `${root}/teacher/statistics/checkphoto`,
  tasks: `${root}/Parents/Joblist`,
  work: `${root}/studentHomeworkDetail`,
  canvas: `${root}/imageCanvas`,
  evaluation: 'pages_study/homeworkStatistics/index',
  students: 'pages_study/homeworkStatistics/selectUser',
  record: 'pages_study/homeworkStatistics/customSubmitStatistics',
  childEvaluation: 'pages_study/studentHoneWork/workList',
  childSubject: 'pages_study/studentHoneWork/subject',
  childRecord: 'pages_study/studentHoneWork/jobDetails',
  points: `${root}/jobDetails`,
} as const

export function workOf(school: School, homework: Homework, userName: string): Work {
  return school.homeworkRecords.worksOf(homework).find(({ student }) => student.userName === userName)!
}

/** Chooses pictures from the album and waits until the list has sent them. */
export async function sendPictures(
  app: Phone,
  opener: string,
  names: string[],
  asksKind = false,
): Promise<void> {
  const kind = app.page.getByRole('menuitem', { name: '图片' })
  await app.choosePictures([opener, '相册', ...(asksKind ? [kind] : [])], names)
  await expect(app.top.getByText('上传成功')).toHaveCount(names.length)
  await app.tap('确定')
}
