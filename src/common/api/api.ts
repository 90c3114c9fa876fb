import { baseRequest, type ApiResponse, type RequestOptions } from './base-request'
import { integralCalls } from './integral-calls'
import { agreedBy, type ListOperation } from './lists'

export type { ApiResponse }

/** Operations whose path is their group followed by their own name. */
const byGroup = {
  'api-user/': ['login', 'regist', 'getUserRole', 'getMenuPermissions', 'bindWeChatUser', 'wxLogin', 'cancelledUser', 'getUserInfo', 'userInfo', 'removeWXBind', 'updatePassword', 'bindStu', 'removeBindStu', 'setRelationship', 'getMenuLevel', 'bindUserverification', 'sendVerificationCode', 'bindUser'],
  'api-public/': ['forgetPassword', 'getSchoolTeacher', 'getClassStu', 'getSchoolClass', 'delAttachment', 'forceUpgrade', 'forceCheck', 'getSchoolList', 'getGradeList', 'getClassList', 'whistle', 'getLookUpClassInfo', 'test', 'homeworkLevel', 'code'],
  'api-home/': ['selHome', 'getMenuByPhotograph', 'doOUt', 'isLogin'],
  'api-Apply/': ['AddTeacherApply', 'SelSubjectManage', 'SelTeacherApply', 'EditIsType', 'SelOneTeacherApply', 'ApprovalTeacherApply', 'SelScheduleList'],
  'api-atschool/': ['getSchoolStateList'],
  'api-notice/campus/': ['getCampusBulletinList', 'getCampusBulletinDetail', 'submitAnnouncementDetail'],
  'api-notice/class/': ['classNoticeList', 'classNoticeDetail', 'ClassNoticeDetailSignature', 'submitClassNoticeDetail'],
  'api-notice/school/': ['getTopLevel', 'getTch', 'getSchoolNoticeList', 'getSchoolNoticeDetail', 'getSchoolNoticeStateList', 'submitSchoolNoticeDetail', 'expediting'],
  'api-leave/Model/': ['SelLeaveCommitModel', 'SelLeaveType'],
  'api-leave/Commit/': ['AddLeaveCommit', 'SelLeaveCommitList', 'SelLeaveCommitOne', 'SelTeacherClass', 'SelLeaveCommitRevoke', 'SelNewReportNum', 'SelLeaveCommitCc', 'SelLeaveCommitAndModel'],
  'api-leave/': ['selectStatus', 'insertStudentLeaveRecord', 'selectLeaveDesc', 'updateStatusByContinue', 'selectLeaveType', 'updateStatus', 'teacherlookUpstudentLeave', 'updateApprovalDesc', 'ApprovalDesc', 'selectNormalLeave', 'selectGrade', 'selectApprovalStatus'],
  'api-attendance/': ['getStudentAttendance', 'getStudentLeaveDesc', 'getStudentIsLeave', 'getDayGradeCount', 'getDayClassCount', 'getDayPersonalCount', 'getWeekCount', 'selectWeekClassCount', 'getWeekPersonalCount', 'getMonthGradeCount', 'selectMonthClassCount', 'getMonthPersonalCount', 'getSemesterDate', 'pulldownRoleSel', 'getAttendanceCount', 'attendanceDetail', 'lateDetailList', 'selTeacherAttendanceList', 'getTchAttendanceList', 'getTchAttendanceDetail', 'getTchAttendanceDetailByPerson'],
  'api-inspect/': ['selToday', 'submitToday', 'selInspectList', 'submitStatus', 'selInspectDetail', 'delInspect', 'setSessions', 'getSessions'],
  'api-dorm/': ['createdorm', 'getcheckworkattendance', 'getfinddormfame', 'getfindcheckdorm', 'updatepeopletodormname', 'getadminlist', 'getfindYDSDWDQJ', 'delAdmin', 'getFloorAll', 'getAllFloor', 'getAdminStrationToDorm', 'getFloorCorrespondingDorm', 'updatedormtomanage', 'getLookUpStudentIsNotDorm', 'studentDorm', 'classDormStatus', 'getLookUpAmdinToDormName', 'delDorm', 'findDorm', 'updateDorm'],
  'api-signIn/': ['remove', 'modifyStatus'],
  'api-homework/': ['createStudentTask', 'getTeacherReleaseTaskPage', 'getTeacherBeltStudent', 'insertCreateModel', 'getSubjectOption', 'getSubjectOptionSynchronized', 'selectCreateModel', 'getModelDesc', 'getTaskDescStore', 'getStudentTaskList', 'getStudentTaskDesc', 'updateStudentTaskSubmit', 'getCountStudentTaskIsSubmit', 'updateWithdrawTask', 'updateAttachementName', 'upadteStudentTaskStatus', 'insertSubmitSuperior', 'getExpediting', 'getTaskDescShare', 'getOptionClass'],
  'api-homeworkCount/': ['homeworkList', 'addHomeworkRecord', 'statusUpdate', 'bestStu', 'personCount', 'delBatch', 'excel', 'selParentList', 'selParentStatistics', 'selParentHomeWorkDetails', 'selRanking', 'statisticalList', 'notCommitPush'],
  'api-infoGather/type/': ['tempTypeList', 'optionTypeList', 'addTempType', 'typeList', 'typeByClass'],
  'api-infoGather/template/': ['addTemplate'],
  'api-infoGather/term/': ['addTerm', 'termToList', 'contents', 'stopTerm', 'expeditingTerm', 'termToStudentsByClassId', 'moduleContents', 'batchDelete', 'allList', 'stopModuleTerm', 'deleteModuleTerm'],
  'api-infoGather/commit/': ['addCommit', 'reject', 'exportZip', 'exportExcel', 'exportZipUrl', 'exportExcelUrl', 'pics', 'readListInfo', 'commitInfo', 'addCacheCommit', 'selCacheCommit'],
  'api-chains/': ['AddChains', 'SelChainsDetails', 'EditStatusChains', 'RemindChains'],
  'api-chains/store/': ['SelChainsStore', 'CommitChainsDetails'],
  'api-classroom/': ['getClassTeacherList', 'getStuList', 'getSumByClassId', 'addPersonalScore', 'addGroupScore', 'getAssessment', 'getGroup', 'getGroupPull', 'getGroupDetail', 'selJournalingHome', 'reportDetail', 'selJournalingComment', 'addAssessment', 'selAssessmentImg', 'delAssessmentImg', 'selIsGroupDetailToStudent', 'revokePersonalScoreList', 'revokePersonalScoreById'],
  'api-personal/score/': ['selObjectList', 'selOverview', 'SelExpression', 'sleInformation', 'selPercentage', 'selScoreboard', 'selAdvance', 'selEchelon', 'selDailyPerformance', 'selPersonalScoreList'],
  'api-feedback/': ['selFeedback'],
  'api-feedback/fraction/': ['commitFeedback', 'editFeedback', 'selFeedbackTeacher'],
  'api-feedback/tabulation/': ['selList', 'delTabulation', 'selAllTabulation', 'addReminderToFollow'],
  'api-avatar/': ['SelAll', 'editStudentAvatar'],
  'api-shareFiles/': ['addShareFiles', 'selShareFilesList', 'delShareFilesList', 'editShareFilesList'],
  'api-cmsResource/': ['selectResourceList', 'deleteResourceByIds', 'updateResource'],
  'hdkt_pc/': ['delPersonalScore'],
  'api-msg/': ['getSysMsg', 'getSysMsgList', 'sysMsgDetail', 'getStuAddrBook', 'getTchAddrBook', 'msgDialogList', 'msgLookUp', 'sendMsg', 'msgStatus', 'allRead', 'backlog'],
  'api-backlog/': ['backlogType', 'backlogList'],
  'api-Circle/': ['selCircleList', 'AddCircle', 'DelCircle', 'selUserCircle', 'selCircleById', 'ReadCunt'],
  'api-Circle/News/': ['selRemindUserUnreadNumber', 'selAllCircleNews'],
  'api-Circle/Interation/': ['AddInteration'],
  'api-cfm/': ['msgList'],
  'api-clock/in/': ['getClassModelList', 'getModelById', 'addModelStor', 'getModelStoreList', 'getModelStoreDetail', 'getDetailByStoreId', 'delModelById', 'selMyDetail'],
  'api-student/': ['getCountStudentIsBind', 'isYesOrNoBind', 'getStudent', 'delStu', 'selSchoolRest'],
  'api-student/Integral/Shop/Commodity/': ['getPushShopCommodity'],
  'api-grade/': ['gradeList', 'totalGradeInfo', 'subjectGradeInfo', 'tExamList', 'studentsExamScore', 'tTotalGradeInfo', 'tSubjectGradeInfo', 'examGradeAnalysis', 'subjectExamGradeAnalysis'],
  'hdkt/class/': ['getHeadTeacherClassList'],
  'hdkt/score/': ['classCourseScoreInfo', 'studentScoreInfo', 'groupScoreList', 'personalScoreList'],
  'api-baby/': ['getRelationshipList', 'selUserRelationshipList', 'addBabyRelationship', 'selSnapshot', 'delBabyRelationship', 'selStatistics', 'selStatisticsDetails', 'editHostUserImage'],
  'trusteeship-stu/': ['trusteeshipList', 'trusteeshipCourseDetail'],
  'api-trusteeship/': ['selMyTrusteeshipByMonthTime', 'selMyTrusteeshipByDateList', 'selPostRegistration', 'postClock', 'postRegistration', 'selRegistrationDetail', 'selMyTrusteeshipDetail', 'selMyTrusteeshipCuntList'],
  'trusteeship-adjust/': ['getTrusteeshipType', 'getQualityName', 'getCourseDate', 'commitAdjust', 'waitAdjustList', 'waitAdjustDetail', 'updateAdjust', 'adjustedList'],
  'api-Order/': ['AddOrder', 'CancelOrder', 'SelWeekOrder', 'SelOrder', 'OrderDetailed', 'updatStatisticsExcel', 'updatDetailedExcel', 'EditOrder', 'selTeacherAll', 'selOrderRepair'],
  'api-Order/Menu/': ['SelStatistics', 'SelOrderMenu', 'AddOrderMenu', 'EditOrderMenu', 'DelOrderMenu', 'TeacherOrderMenu'],
  'api-Order/Package/': ['SelOrderPackage'],
  'api-Order/EndTime/': ['SelEndTime', 'EditEndTime'],
  'api-Integral/Shop/Commodity/': ['getType'],
  'shop/product/': ['selShopProductPrice', 'selNewProduct'],
} as const

/** Operations whose name had to differ from the end of their path, mostly because that was taken. */
const byPath = {
  ...integralCalls('api-Integral/'),
  logout: 'api-user/wxmpLogout',
  mySelUser: 'api-home/SelUser',
  antiepidemicNotFillCollectList: 'antiepidemic/notFillCollectList',
  campusModelList: 'api-notice/campus/modelList',
  campusSaveModel: 'api-notice/campus/saveModel',
  campusSaveDraft: 'api-notice/campus/saveDraft',
  campusDraftList: 'api-notice/campus/draftList',
  campusAdd: 'api-notice/campus/add',
  campusEdit: 'api-notice/campus/edit',
  campusDelStore: 'api-notice/campus/delStore',
  campusDelModel: 'api-notice/campus/delModel',
  campusRelease: 'api-notice/campus/release',
  campusExpediting: 'api-notice/campus/expediting',
  classNoticeModelList: 'api-notice/class/modelList',
  classNoticeSaveModel: 'api-notice/class/saveModel',
  classNoticeSaveDraft: 'api-notice/class/saveDraft',
  classNoticeDraftList: 'api-notice/class/draftList',
  classNoticeEdit: 'api-notice/class/edit',
  classnoticeDelModel: 'api-notice/class/delModel',
  classnoticeDelStore: 'api-notice/class/delStore',
  classNoticeRelease: 'api-notice/class/release',
  classNoticeIsRead: 'api-notice/class/isRead',
  classExpediting: 'api-notice/class/expediting',
  schoolRelease: 'api-notice/school/release',
  schoolDelStore: 'api-notice/school/delStore',
  schoolEdit: 'api-notice/school/edit',
  schoolSaveDraft: 'api-notice/school/saveDraft',
  schoolDraftList: 'api-notice/school/draftList',
  schoolSaveModel: 'api-notice/school/saveModel',
  schoolModelList: 'api-notice/school/modelList',
  schoolDelModel: 'api-notice/school/delModel',
  attupdateStatus: 'api-attendance/updateStatus',
  inspectSelLeaveCommitModel: 'api-inspect/SelLeaveCommitModel',
  getdormnameList: 'api-dorm/getDormNameList',
  homeworkCommitDetail: 'api-homeworkCount/commitDetail',
  homeworkShare: 'api-homeworkCount/share',
  deltemplate: 'api-infoGather/template',
  deltype: 'api-infoGather/type',
  delterm: 'api-infoGather/term',
  typelist: 'api-infoGather/template/list',
  templateinfo: 'api-infoGather/template/info',
  termlist: 'api-infoGather/term/list',
  termUpdate: 'api-infoGather/term/update',
  commitlist: 'api-infoGather/commit/list',
  commitcontents: 'api-infoGather/commit/contents',
  commitUpdate: 'api-infoGather/commit/update',
  commitDetail: 'api-infoGather/commit/commitDetails',
  fraSelFeedback: 'api-feedback/fraction/selFeedback',
  cfmSendMsg: 'api-cfm/sendMsg',
  clockClassList: 'api-clock/in/getClassList',
  clockCommitDetail: 'api-clock/in/commitDetail',
  createStudentsNoImage: 'api-student/createStudents',
  updateStudentNoImage: 'api-student/updateStudent',
  SelUserStudent: 'api-student/Integral/SelUser',
  getCourseList: 'hdkt/course/list',
  babyAdd: 'api-baby/add',
  truGetStu: 'trusteeship-stu/getStu',
  truRegistered: 'trusteeship-stu/registered',
  truRegister: 'trusteeship-stu/register',
  truRegister2: 'trusteeship-stu/register2',
  truMyOrder: 'trusteeship-stu/myOrder',
  truWxPreOrder: 'trusteeship-stu/wxPreOrder',
  truOrderDetail: 'trusteeship-stu/orderDetail',
  truMyCourse: 'trusteeship-stu/myCourse',
  truQueryOrder: 'trusteeship-stu/queryOrder',
  truCountDetail: 'trusteeship-stu/countDetail',
  truCancelOrder: 'trusteeship-stu/cancelOrder',
  truRefundCourse: 'trusteeship-stu/refundCourse',
  truRefund: 'trusteeship-stu/refund',
  truRefundAmount: 'trusteeship-stu/refundAmount',
  truQueryRefund: 'trusteeship-stu/queryRefund',
  truRefundRecord: 'trusteeship-stu/refundRecord',
  truRefund2: 'trusteeship-stu/refund2',
  dirSelStatistics: 'api-Order/SelStatistics',
  selectMenu: 'api-Order/Menu/SelAllNewSemesterDate',
  getPushShopCommodityTeacher: 'api-Integral/Shop/Commodity/getPushShopCommodity',
  selShopTab: 'shop/tab/SelShopTab',
  getProductList: 'shop/product/SelShopProduct',
  selOneShopProduct: 'shop/product/SelOneShopProduct',
  selShopType: 'shop/product/SelShopType',
  selShopProduct2: 'shop/product/SelShopProduct2',
  selIntegral: 'shop/product/SelIntegral',
  selShopAddress: 'shop/address/SelShopAddress',
  addShopAddress: 'shop/address/AddShopAddress',
  updateShopAddress: 'shop/address/UpdateShopAddress',
  delShopAddress: 'shop/address/DelShopAddress',
  selShopOrder: 'shop/order/SelShopOrder',
  selShopOrderById: 'shop/order/SelShopOrderById',
  addShopOrderBills: 'shop/order/AddShopOrderBills',
  updateOrder: 'shop/order/UpdateOrder',
  companyRedeem: 'shop/order/CompanyRedeem',
  selweixinpay: 'shop/order/Selweixinpay',
  addShopCart: 'shop/cart/AddShopCart',
  selShopCart: 'shop/cart/SelShopCart',
  delShopCart: 'shop/cart/DelShopCart',
  updateShopCart: 'shop/cart/UpdateShopCart',
  selShopCartCount: 'shop/cart/SelShopCartCount',
} as const

const uploads = {
  faceImage: 'api-public/faceImage',
  commonUpload: 'api-public/upload',
  addCmsResource: 'api-cmsResource/addCmsResource',
  createStudents: 'api-student/createStudents',
  updateStudent: 'api-student/updateStudent',
} as const

const jsonCalls = {
  termInfo: 'api-infoGather/term/termInfo',
  addShopOrder: 'shop/order/AddShopOrder',
} as const

type Operation =
  | (typeof byGroup)[keyof typeof byGroup][number]
  | keyof typeof byPath
  | keyof typeof jsonCalls

type ListCall = <T extends readonly unknown[] | null = unknown[]>(
  options: RequestOptions,
) => Promise<ApiResponse<T>>
type OtherCall = <T = unknown>(
  options: [NonNullable<T>] extends [readonly unknown[]] ? 'A call for a list is named in lists.ts' : RequestOptions,
) => Promise<ApiResponse<T>>

/** For what is made for several calls, whatever they answer with. */
export type AnyCall = (options: RequestOptions) => Promise<ApiResponse>

export type Call<Name extends string = ''> = Name extends ListOperation ? ListCall : OtherCall
/** Resolves with the answer as text: `readAnswer` turns it into a record. */
export type Upload = (options: RequestOptions) => Promise<string>

/** Every call to the school's service, by the name that the service gives it. */
export type Api = Readonly<
  { [Name in Operation]: Call<Name> } & Record<keyof typeof uploads, Upload> & { uploadUrl: string }
>

function build(): Api {
  const table: Record<string, unknown> = { uploadUrl: uploads.commonUpload }
  const add = (transport: 'formDataRequest' | 'jsonRequest' | 'doUpload', name: string, path: string) => {
    const call = (options: RequestOptions) => baseRequest[transport](options, path)
    table[name] = transport === 'doUpload' ? call : agreedBy(name, call as ListCall)
  }
  for (const [group, names] of Object.entries(byGroup)) {
    for (const name of names) add('formDataRequest', name, group + name)
  }
  for (const [name, path] of Object.entries(byPath)) add('formDataRequest', name, path)
  for (const [name, path] of Object.entries(uploads)) add('doUpload', name, path)
  for (const [name, path] of Object.entries(jsonCalls)) add('jsonRequest', name, path)
  return Object.freeze(table) as Api
}

export const api = build()
