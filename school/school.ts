/*
 * Builds the school's shared records and then its features, as fields of one object that features
 * receive as their office. The fields are filled from top to bottom once the base constructor has
 * returned, so a line can pass on only what stands above it. Features that are given the same
 * records object see each other's changes through it, without a copy to keep in step. The
 * constructor's own body runs last and hands all the finished fields to `connect`.
 */
import { Accounts } from './account/accounts'
import { Applications } from './account/applications'
import { Binding } from './account/binding'
import { Portraits } from './account/portraits'
import { Registration } from './account/registration'
import { Releases } from './account/releases'
import { TextCodes } from './account/text-codes'
import { ClassRoll } from './attendance/class-roll'
import { StaffDevices } from './attendance/staff-devices'
import { AttendanceStatistics } from './attendance/statistics'
import { Boarding } from './boarding/boarding'
import { CareBook } from './care/book'
import { LessonExchange } from './care/exchanges'
import { CareForFamilies } from './care/families'
import { CareForTeachers } from './care/teachers'
import { Checks } from './checks/checks'
import { Circle } from './circle/circle'
import { Avatars } from './class-life/avatars'
import { ChildLife } from './class-life/child-life'
import { ClassFiles } from './class-life/class-files'
import { Feedback } from './class-life/feedback'
import { Resources } from './class-life/resources'
import { CommentTypes } from './class-life/comment-types'
import { ClassReport } from './class-life/report'
import { Scoring } from './class-life/scoring'
import { ClockTasks } from './clock-tasks/clock-tasks'
import { Clocking } from './clock-tasks/clocking'
import { ClockTemplates } from './clock-tasks/templates'
import { Gate } from './gate/gate'
import { FormAnswers } from './gathering/answers'
import { TermBook } from './gathering/book'
import { Categories } from './gathering/categories'
import { FormExports } from './gathering/exports'
import { FollowUp } from './gathering/follow-up'
import { TermLists } from './gathering/lists'
import { Publishing } from './gathering/publishing'
import { FormTemplates } from './gathering/templates'
import { Home } from './home/home'
import { ChildEvaluation } from './homework/child-evaluation'
import { HomeworkEvaluation } from './homework/evaluation'
import { HomeworkSetting } from './homework/homework'
import { HomeworkLedger } from './homework/ledger'
import { HomeworkReview } from './homework/review'
import { HomeworkTemplates } from './homework/templates'
import { InteractiveClass } from './interactive-class/interactive-class'
import { PickUps } from './kindergarten/pick-ups'
import { SignIns } from './kindergarten/sign-ins'
import { LeaveDecisions } from './leave/decisions'
import { Leave } from './leave/leave'
import { LeaveSlips } from './leave/slips'
import { StaffLeave } from './leave/staff-leave'
import { MealBook } from './meals/book'
import { Canteen } from './meals/canteen'
import { MealFigures } from './meals/figures'
import { MealOrdering } from './meals/ordering'
import { AddressBook } from './messages/address-book'
import { ChildLine } from './messages/child-line'
import { Dialogs } from './messages/dialogs'
import { Notices } from './notices/notices'
import { NoticeReceipts } from './notices/receipts'
import { NoticeTexts } from './notices/texts'
import type { GroundOptions } from './office/ground'
import { PointsAccounts } from './points/accounts'
import { PointsAddresses } from './points/addresses'
import { Commodities } from './points/commodities'
import { Redemptions } from './points/redemptions'
import { CircleRecords } from './records/circle'
import { ClassLifeRecords } from './records/class-life'
import { Faces } from './records/faces'
import { GateRecords } from './records/gate'
import { HomeworkRecords } from './records/homework'
import { LeaveRecords } from './records/leave'
import { RollRecords } from './records/roll'
import { Results } from './results/results'
import { Roster } from './roster/roster'
import { ShopAddresses } from './shop/addresses'
import { ShopCart } from './shop/cart'
import { ShopOrders } from './shop/orders'
import { ShopWindow } from './shop/window'
import { ClockAdministration } from './staff-clock/administration'
import { StaffClock } from './staff-clock/staff-clock'
import { Switchboard } from './switchboard'

/**
 * The school: an office, and a room for each feature.
 *
 * To add a room, write a class in a folder of its own, `school/<feature>/`, and one line here. The class
 * has `operations`, by their paths; its constructor takes the office and the records that it uses, and
 * fills its own first records. Rooms never use each other: what a second one needs moves to `records/`
 * or into the office. The menu entry that leads there stands in `home/menu-entries.ts`.
 */
export class School extends Switchboard {
  // Records that several rooms use
  readonly leaveRecords = new LeaveRecords()
  /**
   * One instance goes to the portraits, the roster and the pick-ups. The roster adds a child here
   * when it is entered, with a test of who has it in their list, and removes it when the child
   * joins a class or is deleted. A second instance would miss those changes.
   */
  readonly faces = new Faces()
  /**
   * The gate records take the leave records, and the roll below takes both, so these lines can't
   * change places: a field read before its own line has run is still undefined.
   */
  readonly gateRecords = new GateRecords(this, this.leaveRecords)
  readonly roll = new RollRecords(this, this.gateRecords, this.leaveRecords)
  /**
   * The circle and the homework review, ledger and evaluation all hold this one object, so posts
   * are kept once for the four of them.
   */
  readonly circleRecords = new CircleRecords()
  readonly homeworkRecords = new HomeworkRecords()
  /**
   * Shared by scoring, comment types, the class report, the child's view and the avatars. It takes
   * no office, so it can't look anything up there by itself.
   */
  readonly classLife = new ClassLifeRecords()

  readonly account = new Accounts(this)
  /**
   * Registration and binding both take this instance. It has to stand above them, and they have to
   * go on sharing it if a code kept for one is to be known to the other.
   */
  readonly codes = new TextCodes(this)
  readonly registration = new Registration(this, this.codes)
  readonly binding = new Binding(this, this.codes)
  readonly applications = new Applications(this)
  readonly releases = new Releases(this)
  readonly home = new Home(this)
  readonly portraits = new Portraits(this, this.faces)
  readonly classRoll = new ClassRoll(this, this.roll, this.leaveRecords)
  readonly attendance = new AttendanceStatistics(this, this.roll)
  readonly staffDevices = new StaffDevices(this, this.gateRecords, this.leaveRecords)
  readonly gate = new Gate(this, this.gateRecords)
  readonly noticeTexts = new NoticeTexts(this)
  readonly notices = new Notices(this, this.noticeTexts)
  readonly noticeReceipts = new NoticeReceipts(this, this.notices)
  readonly leave = new Leave(this, this.leaveRecords)
  readonly staffLeave = new StaffLeave(this, this.leaveRecords)
  readonly boarding = new Boarding(this, this.leaveRecords)
  /**
   * `this.leave.model('病假')` is called while this line runs, so `leave` must already be built. The
   * arrow function reads `this.leave` only when it is called, which leaves the taking down of a
   * leave to the leave feature itself.
   */
  readonly checks = new Checks(this, this.roll, this.leave.model('病假'), told => this.leave.takeDown(told))
  /**
   * Takes the leave of children and of staff as well as the records under both, so it has to
   * follow all three.
   */
  readonly leaveDecisions = new LeaveDecisions(this, this.leave, this.staffLeave, this.leaveRecords)
  readonly leaveSlips = new LeaveSlips(this)
  readonly staffClock = new StaffClock(this, this.leaveRecords)
  readonly clockAdministration = new ClockAdministration(this, this.staffClock)
  readonly circle = new Circle(this, this.circleRecords)
  readonly classFiles = new ClassFiles(this)
  /**
   * The templates are made in place and have no field of their own. `Object.values(this)` in the
   * constructor therefore doesn't hand them to `connect`; only the homework setting holds them.
   */
  readonly homework = new HomeworkSetting(this, this.homeworkRecords, new HomeworkTemplates(this))
  readonly homeworkReview = new HomeworkReview(this, this.homeworkRecords, this.homework, this.circleRecords)
  readonly homeworkLedger = new HomeworkLedger(this, this.homeworkRecords, this.circleRecords)
  /**
   * Works on the ledger and the setting built above rather than on the homework records directly,
   * so both must come first.
   */
  readonly homeworkEvaluation = new HomeworkEvaluation(
    this,
    this.homeworkLedger,
    this.homework,
    this.circleRecords,
  )
  readonly childEvaluation = new ChildEvaluation(this, this.homeworkLedger)
  readonly scoring = new Scoring(this, this.classLife)
  readonly commentTypes = new CommentTypes(this, this.classLife)
  readonly classReport = new ClassReport(this, this.classLife)
  readonly feedback = new Feedback(this)
  readonly childLife = new ChildLife(this, this.classLife, this.feedback)
  readonly resources = new Resources(this)
  readonly avatars = new Avatars(this, this.classLife)
  /**
   * The one book of published forms. Lists, answers, follow-up, exports and publishing all receive
   * it, so a form that is published into it directly, as `leaveForms` does, is there for the
   * others as well.
   */
  readonly terms = new TermBook(this)
  readonly termLists = new TermLists(this, this.terms)
  readonly formAnswers = new FormAnswers(this, this.terms)
  /**
   * Stands last of the three it depends on: the book, the lists and the answers. Moving it above
   * any of them would pass undefined.
   */
  readonly followUp = new FollowUp(this, this.terms, this.termLists, this.formAnswers)
  readonly formExports = new FormExports(this, this.terms)
  readonly publishing = new Publishing(this, this.terms)
  readonly formTemplates = new FormTemplates(this)
  readonly categories = new Categories()
  readonly clockTemplates = new ClockTemplates(this)
  /**
   * A chain of three: tasks take the templates, and clocking takes the tasks. Their order follows
   * from that.
   */
  readonly clockTasks = new ClockTasks(this, this.clockTemplates)
  readonly clocking = new Clocking(this, this.clockTasks)
  readonly addressBook = new AddressBook(this)
  readonly dialogs = new Dialogs(this, this.addressBook)
  readonly childLine = new ChildLine(this)
  readonly results = new Results(this)
  readonly interactiveClass = new InteractiveClass(this)
  /**
   * The roster's constructor goes through the classes and children of the directory and registers
   * a rule with the attachments at once. Both must therefore be ready when the base constructor
   * returns, not set up by a later field.
   */
  readonly roster = new Roster(this, this.faces)
  readonly pickUps = new PickUps(this, this.gateRecords, this.faces)
  readonly signIns = new SignIns(this, this.gateRecords, this.pickUps)
  /**
   * The families' side, the teachers' side and the lesson exchange work on this one book, so a
   * registration made in it is not tied to the side that made it.
   */
  readonly care = new CareBook(this, this.roll)
  readonly careForFamilies = new CareForFamilies(this, this.care)
  readonly careForTeachers = new CareForTeachers(this, this.care)
  readonly lessonExchange = new LessonExchange(this, this.care)
  readonly meals = new MealBook(this)
  /**
   * The meal features get the book alone and not the office, so whatever they need of the school
   * has to come through `meals`.
   */
  readonly mealOrdering = new MealOrdering(this.meals)
  readonly canteen = new Canteen(this.meals)
  readonly mealFigures = new MealFigures(this.meals)
  readonly shop = new ShopWindow(this)
  readonly shopAddresses = new ShopAddresses(this)
  readonly shopCart = new ShopCart(this, this.shop)
  /**
   * Orders take both the window and the cart, and the cart itself takes the window, which fixes
   * the order of these lines.
   */
  readonly shopOrders = new ShopOrders(this, this.shop, this.shopCart)
  readonly pointsAccounts = new PointsAccounts(this)
  readonly pointsAddresses = new PointsAddresses(this)
  readonly commodities = new Commodities(this)
  readonly redemptions = new Redemptions(this, this.commodities, this.pointsAddresses)

  constructor(options?: GroundOptions) {
    super(options)
    // This must stay in the constructor's body: during `super(options)` none of the fields above
    // exists yet. The list holds the values of all own enumerable fields, records and those of the
    // base class included, so `connect` has to cope with values that have no `operations`. A new
    // feature needs no entry here, only its field.
    this.connect(Object.values(this))
  }
}
