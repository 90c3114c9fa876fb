import { formCalls } from './form-calls'

/** How the staff clock in. */
export const teacherClockApi = formCalls({
  selStoreList: 'api-teacher/clock/store/selStoreList',
  selGradeTeacherList: 'api-teacher/clock/store/selGradeTeacherList',
  selViewTeacherList: 'api-teacher/clock/store/selViewTeacherList',
  addTeacherClockStore: 'api-teacher/clock/store/addTeacherClockStore',
  selClockCommit: 'api-teacher/clock/Commit/selClockCommit',
  addClockCommit: 'api-teacher/clock/Commit/addClockCommit',
  getTeacherStat: 'api-teacher/clock/Commit/getTeacherStat',
  getTeacherStatDetails: 'api-teacher/clock/Commit/getTeacherStatDetails',
  getTeamStatisticsList: 'api-teacher/clock/store/getTeamStatisticsList',
  selStoreById: 'api-teacher/clock/store/selStoreIsById',
  editTeacherClockStore: 'api-teacher/clock/store/editIsStore',
  delTeacherClockStore: 'api-teacher/clock/store/delTeacherClockStore',
  getTeamTeacherDetails: 'api-teacher/clock/store/getTeamTeacherDetails',
  getTeamStatisticsDetails: 'api-teacher/clock/store/getTeamStatisticsDetails',
  getTeamInformation: 'api-teacher/clock/Commit/getTeamInformation',
})
