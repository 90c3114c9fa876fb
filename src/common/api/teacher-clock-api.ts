import type { Call } from './api'
import { baseRequest, type RequestOptions } from './base-request'

const paths = {
  selStoreList: 'store/selStoreList',
  selGradeTeacherList: 'store/selGradeTeacherList',
  selViewTeacherList: 'store/selViewTeacherList',
  addTeacherClockStore: 'store/addTeacherClockStore',
  selClockCommit: 'Commit/selClockCommit',
  addClockCommit: 'Commit/addClockCommit',
  getTeacherStat: 'Commit/getTeacherStat',
  getTeacherStatDetails: 'Commit/getTeacherStatDetails',
  getTeamStatisticsList: 'store/getTeamStatisticsList',
  selStoreById: 'store/selStoreIsById',
  editTeacherClockStore: 'store/editIsStore',
  delTeacherClockStore: 'store/delTeacherClockStore',
  getTeamTeacherDetails: 'store/getTeamTeacherDetails',
  getTeamStatisticsDetails: 'store/getTeamStatisticsDetails',
  getTeamInformation: 'Commit/getTeamInformation',
} as const

/** How the staff clock in. */
export const teacherClockApi = Object.freeze(
  Object.fromEntries(
    Object.entries(paths).map(([name, path]) => [
      name,
      (options: RequestOptions) => baseRequest.formDataRequest(options, `api-teacher/clock/${path}`),
    ]),
  ),
) as Readonly<Record<keyof typeof paths, Call>>
