import dayjs from 'dayjs'
import type { Office } from '../office/office'
import { dice } from '../records/gate'
import type { SchoolClass, Student } from '../records/types'
import {
  type Exam,
  fullMarks,
  type Grading,
  type Level,
  levelOf,
  type Mark,
  type Paper,
  totals,
} from './exams'

interface Plan {
  name: string
  grading: Grading
  subjects: string[]
  /** Graded by stars, whatever the others are. */
  byStars?: string
}

const study: Plan = { name: '学情调研', grading: 1, subjects: ['语文', '数学', '英语'], byStars: '体育' }
const plans: Plan[] = [
  study,
  { name: '学业等级评价', grading: 0, subjects: ['语文', '数学', '英语', '科学', '道德与法治'] },
  study,
  { name: '综合实践评价', grading: 2, subjects: ['科学', '劳动', '美术'] },
  study,
  { name: '计算能力测试', grading: 1, subjects: ['数学'] },
]
const planOf = (index: number) => plans[index % plans.length]

const comments: Record<Level, string> = {
  A: '基础扎实，思路清楚，继续保持。',
  B: '课堂积极，再细心一点会更好。',
  C: '基础题要多练，遇到不懂的及时问老师。',
  D: '请先巩固课本例题，老师会陪着一起补。',
  E: '请和老师约个时间，我们一起找找原因。',
}

/** One every twelve days for most of a school year, the newest first. */
export function firstExams(office: Office): Exam[] {
  const { directory } = office
  const classes = directory.classes.filter(
    ({ schoolId }) => !directory.school(schoolId)?.organizeName.endsWith('幼儿园'),
  )
  const days = examDays(office.today())
  return days.flatMap((day, index) => {
    const plan = planOf(index)!
    const number = days.filter((_, at) => at >= index && planOf(at) === plan).length
    return classes.map(one => examOf(office, plan, `${one.gradeName}第${number}次${plan.name}`, one, day))
  })
}

function examDays(today: string): string[] {
  return Array.from({ length: 30 }, (_, index) => dayjs(today).subtract(2 + 12 * index, 'day'))
    .map(day => day.subtract([2, 0, 0, 0, 0, 0, 1][day.day()]!, 'day').format('YYYY-MM-DD'))
    .filter(day => !isHoliday(day.slice(5)))
    .slice(0, 18)
}

const holidays = [
  ['01-25', '02-20'],
  ['07-10', '09-08'],
  ['10-01', '10-07'],
] as const
const isHoliday = (day: string) => holidays.some(([first, last]) => first <= day && day <= last)

function examOf(office: Office, plan: Plan, title: string, one: SchoolClass, day: string): Exam {
  const students = office.directory.studentsIn(one)
  const paperOf = (name: string, grading: Grading): Paper => {
    const maxScore = grading === 2 ? 5 : 100
    const marks = new Map<Student, Mark>()
    for (const student of students) {
      const mark = markOf(student, name, day, maxScore)
      if (mark) marks.set(student, mark)
    }
    const subject = office.directory.subjects.find(({ subjectName }) => subjectName === name)!
    return { ...subject, detailId: office.nextId(), grading, maxScore, marks }
  }
  const papers = plan.subjects.map(name => paperOf(name, plan.grading))
  const ranks = [...totals(papers)].map(([student, score]): [Student, Level] => [
    student,
    levelOf(score / fullMarks(papers)),
  ])
  return {
    id: office.nextId(),
    round: `${one.schoolId} ${title}`,
    title,
    grading: plan.grading,
    class: one,
    students,
    papers: plan.byStars ? [...papers, paperOf(plan.byStars, 2)] : papers,
    ranks: new Map(ranks),
    tellsPlace: plan === study,
    createByName: office.directory.holders('classTeacher', one)[0]?.userName ?? '教务处',
    createTime: `${day} 16:30`,
  }
}

/** None where the child was not there. */
function markOf({ personCode }: Student, subject: string, day: string, maxScore: number): Mark | undefined {
  const talent = dice(`${personCode} ${subject}`)(42)
  const some = dice(`${personCode} ${subject} ${day}`)
  if (some(40) === 0) return undefined
  const share = Math.min(56 + talent + some(14) - some(9), 100) / 100
  const rank = levelOf(share)
  const score = maxScore === 100 ? Math.round(share * 100) : Math.ceil(share * maxScore)
  return { score, rank, comment: some(3) ? comments[rank] : undefined }
}
