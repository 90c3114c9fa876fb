import { strange } from './as-agreed'
import type { ApiResponse } from './base-request'

/** The operations that answer with a list, in every catalogue. */
// prettier-ignore
const names = [
  'adjustedList', 'attendanceDetail', 'backlogList', 'backlogType', 'bestStu', 'bindStu', 'cfmSendMsg',
  'classDormStatus', 'clockClassList', 'commitcontents', 'contents', 'forceUpgrade', 'fraSelFeedback',
  'getadminlist', 'getAllFloor', 'getAssessment', 'getcheckworkattendance', 'getClassList', 'getClassStu',
  'getClassTeacherList', 'getCourseDate', 'getCourseList', 'getDayClassCount', 'getDayPersonalCount',
  'getdormnameList', 'getfindcheckdorm', 'getfinddormfame', 'getfindYDSDWDQJ',
  'getFloorCorrespondingDorm', 'getGradeList', 'getGroupDetail', 'getGroupPull',
  'getHeadTeacherClassList', 'getLookUpAmdinToDormName', 'getLookUpClassInfo',
  'getLookUpStudentIsNotDorm', 'getMonthPersonalCount', 'getOptionClass', 'getQualityName',
  'getRelationshipList', 'getSchoolClass', 'getSchoolList', 'getSchoolStateList', 'getSchoolTeacher',
  'getSemesterDate', 'getStuAddrBook', 'getStudentLeaveDesc', 'getStuList', 'getSubjectOption',
  'getSubjectOptionSynchronized', 'getTch', 'getTchAttendanceDetail', 'getTchAttendanceDetailByPerson',
  'getTeacherBeltStudent', 'getTeacherStatDetails', 'getTeamStatisticsDetails', 'getTrusteeshipType',
  'getUserRole', 'getWeekPersonalCount', 'gradeList', 'groupScoreList', 'homeworkLevel', 'homeworkList',
  'isYesOrNoBind', 'lateDetailList', 'moduleContents', 'msgDialogList', 'msgList', 'msgLookUp',
  'optionTypeList', 'personalScoreList', 'pics', 'revokePersonalScoreList', 'selAllClass', 'selAllTabulation', 'SelChainsStore',
  'selectApprovalStatus', 'selectCreateModel', 'selectGrade', 'selectLeaveType', 'selectMenu',
  'selectMonthClassCount', 'selectNormalLeave', 'selectResourceList', 'selectStatus',
  'selectWeekClassCount', 'selFeedbackTeacher', 'selGradeTeacherList', 'selInspectList', 'SelLeaveCommitList', 'SelLeaveType',
  'selList', 'selMyTrusteeshipByDateList', 'selMyTrusteeshipByMonthTime', 'SelNewShopRedeemList',
  'selObjectList', 'SelOrderMenu', 'selOrderRepair', 'selPersonalScoreList', 'SelScheduleList', 'selSchoolRest', 'selShareFilesList',
  'SelShopAddress', 'selShopAddress', 'selShopCart', 'SelShopClass', 'SelShopCommodity', 'selShopOrder',
  'SelShopRedeem', 'selShopTab', 'selShopType', 'selStoreList', 'SelSubjectManage', 'SelTeacherApply',
  'selTeacherAttendanceList', 'SelTeacherClass', 'selViewTeacherList', 'SelWeekOrder', 'sendMsg',
  'studentScoreInfo', 'studentsExamScore', 'teacherlookUpstudentLeave', 'TeacherOrderMenu',
  'tempTypeList', 'termToStudentsByClassId', 'tExamList', 'truGetStu', 'truMyOrder', 'truRefundCourse',
  'truRefundRecord', 'trusteeshipList', 'typeByClass', 'typeList', 'typelist', 'waitAdjustList',
] as const
const lists = new Set<string>(names)

export type ListOperation = (typeof names)[number]

/**
 * A page that asks for a list gets a list, or nothing; anything else in its place is a failure like others.
 * It is known here which calls those are, so that no page has to look.
 */
export function agreedBy<O extends unknown[]>(
  name: string,
  call: (...options: O) => Promise<ApiResponse>,
): (...options: O) => Promise<ApiResponse> {
  if (!lists.has(name)) return call
  return async (...options) => {
    const answer = await call(...options)
    const isList = Array.isArray(answer.data) || (answer.data ?? null) === null
    return isList || Number(answer.code) !== 1 ? answer : strange
  }
}
