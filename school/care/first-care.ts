/*
 * Fills the care book with a term already under way: eight courses with twelve weeks of lessons,
 * their registered children, the rolls of past lessons and a few lessons passed to a colleague.
 * Every date is counted from the office's clock, so the term is equally old whenever this runs.
 * The steps build on each other: courses come first, because the later steps look them up by name,
 * and rolls are marked after all children are entered. Where children or marks vary, the draw is
 * keyed by texts such as the course name and the person code.
 */
import dayjs from 'dayjs'
import { type Colour, drawingOf } from '../office/drawings'
import { weekOf } from '../office/spans'
import { dice } from '../records/gate'
import type { Account, StaffMember, Student } from '../records/types'
import type { CareBook, CareCourse, RollMark } from './book'

/**
 * The picked fields go into the course unchanged. Most of the others are raw material from which
 * open derives dates, lessons, texts and registrations.
 */
type Plan = Pick<
  CareCourse,
  'name' | 'kind' | 'price' | 'room' | 'weekdays' | 'hours' | 'grades' | 'places'
> & {
  /**
   * Also decides the school of the course, through the staff member's schoolId.
   */
  teacher: StaffMember
  /**
   * Left out, it counts as true.
   */
  prepaid?: boolean
  /** Days from now until nobody can be registered any more. */
  open: number
  /** How many children were there from the first lesson on. */
  children: number
  /**
   * Used in turn and started again when they run out, so the list may be shorter than the course.
   */
  titles: string[]
  /**
   * Plain text: open puts it into a paragraph of HTML and adds the teacher's name.
   */
  text: string
  image?: [Colour, glyph: string]
}

/**
 * Together with the twelve weeks below, this puts four weeks in the past, then the present week,
 * then seven to come.
 */
const weeksBefore = 4
const weeks = 12

const notice = `<p>1. 请家长<strong>准时接孩子</strong>，如需他人代接，请提前告诉托管老师。</p>
<p>2. 孩子请假，请在当天 15:00 之前联系老师。</p>
<p>3. 退课请在“退课申请”中提交，费用按剩余课时退回。</p>`

/** A term of care that is a month old, for a school that opens its doors today. */
export function firstCare(book: CareBook): void {
  const { directory, people } = book.office
  // The account is matched by identity and must belong to a staff member. Otherwise the plan has
  // no teacher, and open throws when it reads the school.
  const staffOf = (account: Account) => directory.staff.find(one => one.account === account)!
  // The first staff member with a post in the subject is taken. A subject name the directory does
  // not know throws in the destructuring.
  const teacherOf = (subject: string) => {
    const { subjectId } = directory.subjects.find(one => one.subjectName === subject)!
    return directory.staff.find(({ posts }) => posts.some(post => post.subjectId === subjectId))!
  }
  const evening = '16:20-17:30'
  const [english, chess] = [staffOf(people.subjectTeacher), staffOf(people.gradeLeader)]

  // Prices are in fen for one lesson. The numbers are chosen to give different states: an open of
  // -10 means registration closed ten days ago, and a course with 18 children for 18 places starts
  // full if the school has enough pupils in its grades.
  const plans: Plan[] = [
    {
      name: '三年级晚托班',
      kind: 1,
      teacher: staffOf(people.classTeacher),
      price: 800,
      room: '三年级1班教室',
      weekdays: [1, 2, 3, 4, 5],
      hours: evening,
      grades: [3],
      places: 40,
      open: 20,
      children: 22,
      titles: ['作业辅导', '自主阅读', '作业辅导', '桌面游戏', '作业辅导'],
      text: '老师陪孩子安静地写完作业，再读一会儿书。每周四是桌面游戏时间。',
    },
    {
      name: '一年级晚托班',
      kind: 1,
      teacher: staffOf(people.teacherAndParent),
      prepaid: false,
      price: 800,
      room: '一年级1班教室',
      weekdays: [1, 2, 3, 4, 5],
      hours: evening,
      grades: [1],
      places: 40,
      open: 20,
      children: 18,
      titles: ['听故事', '写字练习', '户外活动', '手工', '听故事'],
      text: '刚上学的孩子坐不住：听故事、做手工、去操场跑一跑，也练一练写字。',
    },
    {
      name: '英语戏剧社',
      kind: 2,
      teacher: english,
      price: 2500,
      room: '小剧场',
      weekdays: [1, 3],
      hours: '17:30-18:20',
      grades: [1, 3],
      places: 24,
      open: 15,
      children: 15,
      titles: ['认识角色', '念台词', '唱一唱', '走位', '排练', '彩排'],
      text: '在《小红帽》和《丑小鸭》里说英语。学期末请家长来看演出。',
      image: ['violet', 'mask-happy'],
    },
    {
      name: '国际象棋入门',
      kind: 2,
      teacher: chess,
      price: 2000,
      room: '三年级2班教室',
      weekdays: [2, 4],
      hours: '17:30-18:20',
      grades: [3],
      places: 16,
      open: 10,
      children: 15,
      titles: ['车与象', '后与王', '马的路线', '兵的升变', '一步将杀', '实战'],
      text: '从认识棋子到下完一整盘棋。每人一副棋，由学校准备。',
      image: ['green', 'castle-turret'],
    },
    {
      name: '书法课',
      kind: 2,
      teacher: staffOf(people.classTeacher),
      price: 3000,
      room: '书法教室',
      weekdays: [4],
      hours: '17:30-18:30',
      grades: [1, 3],
      places: 20,
      open: 12,
      children: 11,
      titles: ['执笔', '横与竖', '撇与捺', '临帖', '写春联'],
      text: '静下心来，写一手端正的字。笔墨纸砚由学校准备。',
      image: ['cyan', 'pen-nib'],
    },
    {
      name: '创意美术',
      kind: 2,
      teacher: teacherOf('美术'),
      price: 2800,
      room: '美术教室',
      weekdays: [3],
      hours: '17:30-18:30',
      grades: [1, 3],
      places: 18,
      open: 10,
      children: 18,
      titles: ['树叶拓印', '黏土小屋', '水彩天空', '废纸雕塑'],
      text: '用树叶、黏土和水彩，把看到的世界画下来。',
      image: ['rose', 'palette'],
    },
    {
      name: '机器人与编程',
      kind: 2,
      teacher: teacherOf('信息科技'),
      price: 3500,
      room: '计算机教室',
      weekdays: [5],
      hours: '17:30-18:30',
      grades: [3],
      places: 12,
      open: -10,
      children: 9,
      titles: ['会走的小车', '跟着线走', '避开障碍', '小组挑战'],
      text: '两人一组搭一辆小车，再用积木式编程让它自己走路。',
      image: ['blue', 'robot'],
    },
    {
      name: '童声合唱团',
      kind: 2,
      teacher: teacherOf('音乐'),
      prepaid: false,
      price: 0,
      room: '音乐教室',
      weekdays: [2],
      hours: '17:30-18:30',
      grades: [1, 3],
      places: 40,
      open: 25,
      children: 26,
      titles: ['发声练习', '《送别》', '《让我们荡起双桨》', '合排'],
      text: '学校的合唱团，每年参加市里的艺术节。',
      image: ['orange', 'music-notes'],
    },
  ]
  for (const plan of plans) open(book, plan)
  fillFamilies(book)
  fillExchanges(book)
}

function open(book: CareBook, plan: Plan): void {
  const { office } = book
  // What remains in given is the picked fields and the teacher, and all of it is spread into the
  // course.
  const { children, open, titles, text, image, prepaid = true, ...given } = plan
  const now = dayjs(office.now())
  const monday = dayjs(weekOf(office, -weeksBefore).start)
  // Registration opens two weeks before the first week of lessons and closes a number of days from
  // now, whatever the length of the term. The times of day are plain digits in the format text,
  // which dayjs copies as they are.
  const course: CareCourse = {
    ...given,
    id: office.nextId(),
    schoolId: plan.teacher.schoolId,
    prepaid,
    addr: `澄翊实验小学${plan.room}`,
    opens: monday.subtract(14, 'day').format('YYYY-MM-DD 08:00:00'),
    closes: now.add(open, 'day').format('YYYY-MM-DD 18:00:00'),
    image: image ? drawingOf('square', ...image) : '',
    introduce: `<p>${text}</p><p>指导老师：<strong>${plan.teacher.userName}</strong></p>`,
    notice,
    lessons: [],
  }
  book.courses.push(course)
  const days = Array.from({ length: weeks * 7 }, (_, at) => monday.add(at, 'day'))
  // The index counts the lessons kept, not calendar days. With two weekdays there are 24 lessons,
  // and with six titles the seventh lesson starts again at the first. Five titles over five
  // weekdays tie each title to a day, which is why the third-grade evening class has its table
  // games every Thursday, as its text says.
  for (const [at, day] of days.filter(one => plan.weekdays.includes(one.day())).entries()) {
    course.lessons.push({
      id: office.nextId(),
      course,
      day: day.format('YYYY-MM-DD'),
      title: titles[at % titles.length]!,
      teacher: plan.teacher,
      marks: new Map(),
    })
  }

  // Children of the accounts that visitors use are kept out of the draw, because fillFamilies
  // enters them itself and they would otherwise be registered twice in some courses.
  const visitors = new Set(office.directory.guardians.filter(isVisitor(book)).map(({ student }) => student))
  const pupils = office.directory
    .studentsIn({ schoolId: course.schoolId })
    .filter(student => course.grades.includes(student.gradeNum) && !visitors.has(student))
    .sort((a, b) => placeIn(course, a) - placeIn(course, b))
  // A school with fewer fitting pupils than planned simply gives a smaller course.
  for (const student of pupils.slice(0, children)) enterBefore(book, course, student)
}

const isVisitor = (book: CareBook) => {
  // Collected once here, so the returned test can run over all guardians without building the list
  // again.
  const accounts = Object.values(book.office.people)
  return ({ account }: { account: Account }) => accounts.includes(account)
}

/**
 * The sort calls this again for each comparison, so it relies on the same text giving the same
 * draw. With the course name in the text, each course gets its own order of pupils.
 */
const placeIn = ({ name }: CareCourse, { personCode }: Student) => dice(`${name} ${personCode}`)(1000)

/** Somebody who was there from the first lesson on. */
function enterBefore(book: CareBook, course: CareCourse, student: Student) {
  // The hour runs from 09 to 18 by the last digit of the pupil's number: 7 gives 16:12:30, and 10
  // gives 09:12:30. This spreads the registrations over the opening day.
  const createTime = `${course.opens.slice(0, 10)} ${String(9 + (student.number % 10)).padStart(2, '0')}:12:30`
  return book.enter({ course, student, status: 2, createTime })
}

/** What the families that visitors sign in as have been through. */
function fillFamilies(book: CareBook): void {
  const { directory, people } = book.office
  // The casts rest on the directory: two children for this account, the third-grader first, and
  // one child for the next account.
  const [older, younger] = directory.childrenOf(people.parentOfTwo) as [Student, Student]
  const [only] = directory.childrenOf(people.parentOfOne) as [Student]
  const course = (name: string) => book.courses.find(one => one.name === name)!

  enterBefore(book, course('三年级晚托班'), older)
  enterBefore(book, course('三年级晚托班'), only)
  enterBefore(book, course('一年级晚托班'), younger)
  enterBefore(book, course('童声合唱团'), older)

  // This child asked a week ago to leave two days later, so the leaving day is five days past.
  // Lessons before it still count the child as taking part.
  const robots = enterBefore(book, course('机器人与编程'), older)
  const lastWeek = dayjs(book.office.now()).subtract(7, 'day')
  const from = lastWeek.add(2, 'day').format('YYYY-MM-DD')
  robots.status = 4
  robots.dropOut = {
    from,
    createTime: lastWeek.format('YYYY-MM-DD 19:20:08'),
    amount: book.refundOf(robots, from),
    outRefundNo: `TK${lastWeek.format('YYYYMMDD')}${robots.id}`,
  }
  // The status is changed after entering. With the order in status 4 above, the family has orders
  // in 3, 4 and 5 to look at.
  enterBefore(book, course('国际象棋入门'), older).status = 3
  enterBefore(book, course('书法课'), younger).status = 5

  // Comes last because the roll is read from the registrations, which must all be in by now.
  // Lessons of today stay without sign-in and roll, so a teacher can still do both.
  for (const lesson of book.lessons.filter(({ day }) => day < book.office.today())) {
    // From hours such as 16:20-17:30 this takes 16:20, giving a sign-in at 16:20:00 and a roll
    // sent at 16:20:40.
    const begin = lesson.course.hours.slice(0, 5)
    lesson.signedIn = `${lesson.day} ${begin}:00`
    lesson.rollTime = `${lesson.day} ${begin}:40`
    for (const [student, mark] of book.roll(lesson)) {
      const some = dice(`${student.personCode} ${lesson.day} ${lesson.course.name}`)(60)
      // Out of 60, a draw of 0 means absent, 1 or 2 on leave, and the rest present.
      const told: RollMark = some === 0 ? 2 : some < 3 ? 1 : 0
      // A mark other than 0 that the roll already gives, such as 3 for a child who has left, wins
      // over the draw.
      lesson.marks.set(student, mark || told)
    }
  }
}

/** Lessons of the last weeks that a colleague was asked to give. */
function fillExchanges(book: CareBook): void {
  const { office, courses } = book
  const { directory, people } = office
  const to = directory.staff.find(({ account }) => account === people.classTeacher)!
  const drama = courses.find(({ name }) => name === '英语戏剧社')!
  // At most the nine latest past lessons, of which the loop takes numbers 0, 3 and 6. Four weeks
  // with two lessons each give eight, enough for all three; the check in the loop covers a shorter
  // past.
  const past = drama.lessons.filter(({ day }) => day < office.today()).slice(-9)
  for (const [at, status] of ([2, 4, 3] as const).entries()) {
    const lesson = past[at * 3]
    if (!lesson) continue
    const createTime = dayjs(lesson.day).subtract(1, 'day').format('YYYY-MM-DD 20:15:00')
    book.exchanges.push({ id: office.nextId(), lesson, from: drama.teacher, to, status, createTime })
    if (status === 2) lesson.teacher = to
  }
}
