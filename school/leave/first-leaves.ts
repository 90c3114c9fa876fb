/*
 * Fills a leave book with sample requests whose outcome is already written in. Each applicant's
 * share goes through book.record, and seed then sets the filing time, status and approver names on
 * the commit itself instead of calling a decision. The book is sorted once at the end, because
 * requests are made person by person and not by date.
 */
import dayjs from 'dayjs'
import type { Office } from '../office/office'
import type { Decision } from '../records/leave'
import type { Identity } from '../records/types'
import type { LeaveBook } from './book'

type Leave = [form: string, matter: string, decision: Decision, reject?: string]

const ofStudents: Leave[] = [
  ['病假', '夜里发烧到 38.5 度，今天去医院检查', 1],
  ['事假', '回老家参加外婆的八十大寿', 1],
  ['外出', '下午去口腔医院复查牙齿', 1],
  ['事假', '想提前一天出发去旅行', 2, '下周有单元测验，请调整出行时间'],
  ['病假', '咳嗽还没有好，再休息一天', 1],
  ['外出', '参加市少年宫的钢琴考级', 3],
]
const ofStaff: Leave[] = [
  ['公出', '市教研中心', 1],
  ['事假', '送孩子去外地报到', 1],
  ['病假', '感冒发烧，需要休息一天', 1],
  ['忘记打卡', '早上护送学生过马路，忘了打卡', 1],
  ['事假', '家里装修验收', 2, '当天有公开课，请另选时间'],
  ['外勤补卡', '带学生参加区运动会', 1],
]

/** A term's requests, all decided: whoever signs in to look around owes nothing yet. */
export function seedLeaves(book: LeaveBook, office: Office): void {
  const { directory, people } = office
  const isGuest = new Set(Object.values(people).map(({ userId }) => userId))
  const student = book.family === 'student'
  const applicants = student ? directory.parentsOf({}) : directory.staffIn({})
  const leaves = student ? ofStudents : ofStaff

  applicants.forEach((by, position) => {
    // A guest gets 14 requests. Among the others, positions 0, 5, 10 and so on get one, the rest
    // none.
    const count = isGuest.has(by.userId) ? 14 : Number(position % 5 === 0)
    for (let index = 0; index < count; index++) {
      // Adding position lets neighbours start at different entries. Position 3 with index 2 takes
      // entry 5 and lies 2 + 3 + 12 = 17 days back.
      seed(by, leaves[(index + position) % leaves.length]!, 2 + (position % 40) + 6 * index)
    }
  })
  book.commits.sort((a, b) => b.commitTime.localeCompare(a.commitTime))

  function seed(by: Identity, [form, matter, status, reject = '']: Leave, daysAgo: number): void {
    const filed = dayjs(office.now()).subtract(daysAgo, 'day')
    // A punch lies behind, a leave ahead.
    const day = filed.add(book.model(form).kind === 'makeUp' ? -1 : 1, 'day').format('YYYY-MM-DD')
    const times = { startTime: `${day} 08:00`, endTime: `${day} 17:30` }
    const commit = book.record({ by, form, matter, ...times })
    const [first, second] = [commit.one[0], commit.two[0]]
    // The remainder gives an hour from 10 to 18, before the decision at 20:10; 17 days back means
    // 18:25.
    commit.commitTime = filed.format(`YYYY-MM-DD 1${daysAgo % 9}:25`)
    if (status === 3) return void (commit.status = status)
    Object.assign(commit, {
      status,
      reject,
      approveName: first?.userName,
      approveTime: filed.format('YYYY-MM-DD 20:10'),
    })
    // A refusal ends at the first level, so the second gets no name.
    if (status === 1 && second) Object.assign(commit, { status2: status, approveName2: second.userName })
  }
}
