/*
 * Defines the fixed entries of the home menu, for everybody, for teachers and for parents. Who
 * gets which of them is decided in the menu module, which picks them by name and puts them into
 * groups, so an entry here has no effect until it is named there. Some are kept in small arrays
 * because they are handed out together. Entries that depend on the visitor or the day are built in
 * the menu module with the same helper.
 */
import { menuIds } from '../office/audience'
import type { Colour } from '../office/drawings'

/** What one entry of the home menu leads to, and how it is painted. */
export interface Entry {
  /**
   * Sent to the app as menuId. Lists and the grade's figures take their ids in the menu module
   * from the same range, so look there too before choosing a new one.
   */
  id: number
  name: string
  /** Kind of entry; messages with the same key are counted on it. */
  key?: string
  /**
   * Page of the app with its parameters, passed on as it stands.
   */
  path: string
  /**
   * Sets the colour of the tile and of the larger pictures, and the inks that go with them.
   */
  colour: Colour
  /**
   * Name of the drawing on the tile and on the larger pictures.
   */
  glyph: string
  /**
   * Short line for the card; it is sent as empty text when there is none.
   */
  remark?: string
}

/**
 * Forms and lists share this page, and the type in the query tells it which of them to show.
 */
const gathering = '/pages_task/informationGathering/collection/collectionlist'
/**
 * Shows a web page inside the app; its path parameter names that page.
 */
const web = '/pages_other/weike_webview/weike_webview'

/**
 * Colour and glyph come as a pair, in the order the drawing needs them. What is missing from the
 * last argument stays absent from the entry, and toItem fills in empty text for it.
 */
export const entry = (
  id: number,
  name: string,
  [colour, glyph]: [Colour, string],
  path: string,
  more: Pick<Entry, 'key' | 'remark'> = {},
): Entry => ({ id, name, colour, glyph, path, ...more })

// For everybody

export const messages = entry(2101, '消息中心', ['violet', 'envelope-open'], '/pages_message/sys_msg/sys_msg_list', { key: 'SysMsg' })
/**
 * Teachers and parents both get this entry, although its path speaks of teachers.
 */
export const classNotices = entry(menuIds.classNotice, '班级通知', ['blue', 'megaphone'], '/pages_notice/classinform/teacher/teacherform', { key: 'ClassNotice' })
export const circle = entry(menuIds.circle, '班级圈', ['rose', 'aperture'], '/pages_message/circle/circle', { key: 'Circle', remark: '班级里的新鲜事' })
export const bulletins = entry(menuIds.bulletin, '校园公告', ['green', 'newspaper'], '/pages_notice/Campusbulletin/Campusbulletin', { key: 'CampusAnnouncement', remark: '学校的重要消息' })
/**
 * toItem looks for this very key to leave the glyph out of the larger pictures once there is data,
 * so the key can only be changed in both places together.
 */
export const attendance = entry(2110, '考勤统计', ['green', 'chart-donut'], '/pages_manage/checkingIn/checkstatistics', { key: 'AttendanceStatistics', remark: '到校、请假与迟到' })
/**
 * Type 1 stands for all forms, just as in the list of templates.
 */
export const forms = entry(2158, '信息收集', ['blue', 'clipboard-text'], `${gathering}?type=1`, { key: 'InfoGather', remark: '回执与登记' })
/**
 * Type 11 is the category under which lists that everybody joins are published.
 */
export const solitaire = entry(2159, '接龙', ['orange', 'list-checks'], `${gathering}?type=11`, { key: 'Chains', remark: '快速报名' })
/**
 * It is the only entry of the second group, which is never drawn and only switches things on.
 */
export const shop = entry(2190, '商城', ['orange', 'storefront'], '/pages/tab/shoppingMall/index', { key: 'Shop' })
export const arrivals = entry(2193, '新品上市', ['rose', 'sparkle'], '/pages_other/integral/newArrival')
/**
 * These fill the group marked as links. They have no key, so no messages are counted on them.
 */
export const links = [
  entry(2036, '安全课堂', ['green', 'shield-check'], `${web}?path=/schoolApp/images/lessons/safety.html`, { remark: '每周一课' }),
  entry(2037, '亲子微课', ['orange', 'video'], `${web}?path=/schoolApp/images/lessons/family.html`, { remark: '陪伴有方法' }),
]

// For teachers

export const schoolNotices = entry(2102, '校内通知', ['green', 'bell-ringing'], '/pages_notice/campusAdministration/list', { key: 'SchoolNotice' })
/**
 * This is about the leave of children; that of colleagues has an entry of its own. A head who
 * neither has a class nor leads a grade finds it in the group of the class instead of the top row.
 */
export const leaveApproval = entry(2103, '请假审批', ['orange', 'stamp'], '/pages_manage/leave/leaveApprovalIndex', { key: 'LeaveApproval' })
/**
 * Parents have an entry with the same key but another page, so the key alone does not tell which
 * side is meant; the identity is handed over with it when the card is looked up.
 */
export const classReview = entry(2104, '课堂评价', ['rose', 'star'], '/pages_class/teacherClass/index', { key: 'ClassPerformance', remark: '为孩子的表现点赞' })
export const roll = entry(2111, '课堂点名', ['blue', 'hand-palm'], '/pages_manage/checkingIn/checkindex', { remark: '今日考勤' })
export const check = entry(2112, '晨检午检', ['orange', 'thermometer'], '/pages_manage/examine/examineDetails', { remark: '登记健康状况' })
/**
 * Shown to more people than the entry that registers checks: leaders without a class of their own
 * get this one only.
 */
export const checks = entry(2113, '检查记录', ['orange', 'first-aid-kit'], '/pages_manage/examine/examineIndex')
export const boarding = entry(2114, '宿舍考勤', ['violet', 'bed'], '/pages_manage/dormitorymanag/supervisor/managindex')
export const staffDevices = entry(2115, '教师签到', ['cyan', 'identification-badge'], '/pages_manage/checkingIn/attendance_today')
/**
 * Its key differs from that of the parents' homework entry, so the two are counted apart.
 */
export const homework = entry(2130, '同步训练', ['violet', 'notebook'], '/pages_study/synchronousTraining/teacher/Joblist', { key: 'SynchronousTrainingTeacher', remark: '布置与批改作业' })
export const homeworkTemplates = entry(2131, '作业模板', ['violet', 'files'], '/pages_study/synchronousTraining/teacher/addhomework')
/**
 * What the publishing page is given to start with. It goes into the path unescaped, so its texts
 * must not contain "&" or "#", which would end the parameter early.
 */
const reading = { taskName: '每日阅读', content: '请孩子读一本喜欢的书，不少于二十分钟。', releaseType: 0, excellentNum: 3 }
/**
 * The path is put together once, when the module is loaded, and is the same for each teacher.
 */
export const dailyReading = entry(2136, '每日阅读', ['green', 'book-open'], `/pages_study/synchronousTraining/teacher/publishjob?data=${JSON.stringify(reading)}`, { remark: '一键布置阅读作业' })
export const homeworkReview = entry(2132, '作业评价', ['blue', 'seal-check'], '/pages_study/homeworkStatistics/index')
export const results = entry(2133, '成绩分析', ['green', 'chart-line-up'], '/pages_study/Resultsview/teacher/teacherResultlist')
export const interactive = entry(2134, '互动课堂', ['orange', 'chalkboard-teacher'], '/pages_study/comprehensiveQuality/classroomPerformanc/classroomPerformancManageIndex')
export const inspection = entry(2135, '评比示例', ['rose', 'flag-banner'], '/pages_class/teacherClass/check/index')
export const punch = entry(2140, '教师打卡', ['cyan', 'fingerprint'], '/pages_attendance/teacher/index', { remark: '到校离校，一触即可' })
export const staffLeave = entry(2141, '教师请假', ['violet', 'suitcase-rolling'], '/pages_manage/teacherLeave/leaveApplyIndex', { key: 'StaffLeave', remark: '请假与报备' })
export const meals = entry(2142, '报餐', ['rose', 'bowl-food'], '/pages_task/order/teacher/teaorderindex', { remark: '提前预订午餐' })
/**
 * Leaders find it in the top row, others who hold the attendance post among the office entries.
 */
export const staffLeaveApproval = entry(2144, '教师假审批', ['orange', 'checks'], '/pages_manage/teacherLeave/leaveApprovalIndex', { key: 'StaffLeaveApproval' })
export const punchFigures = entry(2145, '打卡统计', ['blue', 'chart-bar'], '/pages_attendance/Administrator/index')
export const canteen = entry(2146, '食堂管理', ['rose', 'cooking-pot'], '/pages_task/order/logisticsSide/mealQuery')
export const mealFigures = entry(2147, '报餐查询', ['rose', 'fork-knife'], '/pages_task/order/director/mealQuery')
export const applications = entry(2148, '教师审批', ['green', 'user-plus'], '/pages_task/bindClassTeacher/bindClassTeacherApplyList', { key: 'TeacherApply' })
export const care = entry(2149, '课后托管', ['orange', 'puzzle-piece'], '/pages_study/trusteeship/management/index')
export const tasks = entry(2150, '打卡任务', ['green', 'target'], '/pages_clockIn/tea_clock/clockList')
export const roster = entry(2151, '学生管理', ['blue', 'student'], '/pages_manage/studentManagement/Managementindex')
/**
 * Offered in kindergartens only.
 */
export const signIns = entry(2152, '学生签到', ['cyan', 'baby'], '/pages_kindergarten/teaList/studentList', { key: 'BabySignInStatistics', remark: '入园与离园' })
export const points = entry(2191, '积分任务', ['orange', 'coins'], '/pages_other/integral/score', { key: 'TeacherIntegral' })
export const pointsStore = entry(2192, '积分商城', ['rose', 'gift'], '/pages_other/integral/store/index')

// For parents, about their child

export const leave = entry(2203, '请假', ['orange', 'calendar-plus'], '/pages_manage/leave/leaveApplyIndex', { key: 'Leave' })
export const gate = entry(2204, '在校情况', ['green', 'map-pin-line'], '/pages_other/schoolperformance/schoolperindex', { remark: '到校离校的瞬间' })
/**
 * The parents' side of the class review, under the same key.
 */
export const performance = entry(2210, '课堂表现', ['rose', 'star'], '/pages_class/studentClass/index', { key: 'ClassPerformance', remark: '老师的点评' })
/**
 * This one and the three after it are left out in a kindergarten, which empties their group.
 */
export const childHomework = entry(2230, '同步训练', ['violet', 'notebook'], '/pages_study/synchronousTraining/Parents/Joblist', { key: 'SynchronousTraining', remark: '看作业、交作业' })
export const childHomeworkReview = entry(2231, '作业评价', ['blue', 'seal-check'], '/pages_study/studentHoneWork/workList', { remark: '每次作业的等级' })
export const childResults = entry(2232, '成绩查看', ['green', 'exam'], '/pages_study/Resultsview/Resultlist')
export const childInteractive = entry(2233, '互动课堂', ['orange', 'chalkboard-teacher'], '/pages_study/comprehensiveQuality/classroomPerformanc/classroomPerformancPersonalIndex')
export const childTasks = entry(2250, '习惯打卡', ['cyan', 'target'], '/pages_clockIn/stu_clock/clockList', { key: 'ClockIn', remark: '坚持就有收获' })
export const childCare = entry(2251, '课后托管', ['orange', 'puzzle-piece'], '/pages_study/trusteeship/apply/index', { remark: '选课、缴费与请假' })
/**
 * The key begins with a small letter, unlike the others here, and is passed on exactly like that.
 */
export const pickUpPersons = entry(2252, '接送人', ['violet', 'users-three'], '/pages_kindergarten/stuList/Managementindex', { key: 'kindergarten', remark: '谁来接孩子' })
export const pickUps = entry(2253, '接送记录', ['green', 'baby'], '/pages_kindergarten/stuList/pickUpList', { key: 'BabyAttendanceRecord', remark: '入园与离园' })
export const childPoints = entry(2291, '积分任务', ['orange', 'coins'], '/pages_stushop/student/score', { key: 'StudentIntegral' })
export const childPointsStore = entry(2292, '积分商城', ['rose', 'gift'], '/pages_stushop/student/store/index', { remark: '用积分换心愿' })

/** Pages that only show what they will look like. */
export const childSamples = [
  entry(2167, '退课示例', ['orange', 'puzzle-piece'], '/pages_study/trusteeship/apply/applyDetail'),
]

/** Seldom needed: one entry opens them as a list. */
export const childOthers = [
  entry(2260, '简易假条', ['orange', 'folder-open'], '/pages_manage/leave/patriarch/patindex'),
  entry(2261, '绑定孩子', ['green', 'user-plus'], '/pages_other/login/bind/writebind'),
]
/**
 * Kept apart from the entries below because only a head or a grade leader gets it.
 */
export const staffSlips = entry(2162, '教师假条', ['violet', 'files'], '/pages_manage/teacherLeave/teacher/leaveindex')
/**
 * Each teacher finds these on the page of further functions.
 */
export const staffOthers = [
  entry(2160, '学生假条', ['orange', 'folder-open'], '/pages_manage/leave/teacher/leaveindex'),
  entry(2161, '我的假条', ['violet', 'folder-open'], '/pages_manage/teacherLeave/patriarch/patindex'),
  entry(2163, '图片批注', ['rose', 'paint-brush'], '/pages_study/synchronousTraining/imageCanvas?image=/schoolApp/images/homework/sums-1.jpg'),
]
export const staffSamples = [
  entry(2164, '打卡示例', ['green', 'target'], '/pages_task/punchCard/teacherCard/cardList'),
]
/**
 * Kept apart from the other samples because only those who watch over punches get them.
 */
export const punchSamples = [
  entry(2165, '考勤示例', ['cyan', 'clock'], '/pages_attendance/Administrator/setAttendanceTimes'),
  entry(2166, '明细示例', ['cyan', 'clock-user'], '/pages_attendance/Administrator/punchDetail'),
]
