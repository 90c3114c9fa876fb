/*
 * Tests the period rules as plain functions on day texts, and then through a trial page that
 * offers them in several looks. A period has a start and an end, and a semester may also have an
 * id. The page tests run at a fixed time and read the asked element, which gathers a line for each
 * period requested, the newest last. Patterns that end in $ therefore check the latest request,
 * while a plain string checks the whole record.
 */
import {
  daySlots,
  daySlotsByCount,
  halfDayNow,
  kindAt,
  periodOf,
  periodText,
  type Semester,
  semesterIndex,
  semesterPeriod,
  shortDay,
  slotStatus,
  stepped,
  weekOfMonth,
  weeksEndingIn,
} from '@/components/periods/periods'
import { expect, type Phone, test } from '../fixtures'

const semesters = 'api-attendance/getSemesterDate'
const asked = (app: Phone) => app.top.getByTestId('asked')

test.describe('the rules', () => {
  test('a week belongs to the month of its Sunday', () => {
    // September 2024 closes with the week to the 29th; the week from 30 September ends on 6
    // October and is counted in October.
    const months: [month: string, first: string, last: string, count: number][] = [
      ['2024-05', '2024-04-29 2024-05-05', '2024-05-20 2024-05-26', 4],
      ['2024-06', '2024-05-27 2024-06-02', '2024-06-24 2024-06-30', 5],
      ['2024-09', '2024-08-26 2024-09-01', '2024-09-23 2024-09-29', 5],
      ['2025-01', '2024-12-30 2025-01-05', '2025-01-20 2025-01-26', 4],
      ['2026-02', '2026-01-26 2026-02-01', '2026-02-16 2026-02-22', 4],
    ]
    for (const [month, first, last, count] of months) {
      const weeks = weeksEndingIn(month)
      const texts = weeks.map(week => periodText(week, ' '))
      expect([texts[0], texts.at(-1), texts.length], month).toEqual([first, last, count])
    }

    // This is the fifth week of September. October has only four, so its last is taken; December
    // has five, so its fifth is. A wanted day wins if its week belongs to the month, which
    // 2024-09-30 does not do for September.
    const fifth = periodOf('week', '2024-09-29')
    const found: [month: string, wanted: string | undefined, start: string][] = [
      ['2024-10', undefined, '2024-10-21'],
      ['2024-12', undefined, '2024-12-23'],
      ['2024-10', '2024-10-06', '2024-09-30'],
      ['2024-09', '2024-09-30', '2024-09-23'],
    ]
    for (const [month, wanted, start] of found) {
      expect(weekOfMonth(month, fifth, wanted).start, `${month} ${wanted}`).toBe(start)
    }
  })

  test('periods are stepped through and written as their pages need them', () => {
    expect(stepped(periodOf('week', '2024-01-07'), -1)).toMatchObject({
      start: '2023-12-25',
      end: '2023-12-31',
    })
    expect(stepped(periodOf('month', '2024-01-31'), 1)).toMatchObject({
      start: '2024-02-01',
      end: '2024-02-29',
    })
    expect(stepped(periodOf('day', '2024-03-01'), -1)).toMatchObject({
      start: '2024-02-29',
      end: '2024-02-29',
    })
    expect(periodText(periodOf('day', '2024-3-4'))).toBe('2024-03-04')
    expect(periodText(periodOf('week', '2024-03-10'))).toBe('2024-03-04 至 2024-03-10')
    expect(periodText(periodOf('month', '2024-03-10'))).toBe('2024-03')
    // Just the day loses its leading zero; the month keeps it, and 10 and 30 stay whole.
    expect(['2024-03-04', '2025-01-05', '2024-10-10', '2024-10-30'].map(shortDay)).toEqual([
      '2024-03-4',
      '2025-01-5',
      '2024-10-10',
      '2024-10-30',
    ])
    // Numbers and their texts are treated alike. Empty text must not pass for 0, which Number
    // would make of it, but ends up as semester like 7 and undefined.
    expect(['0', 1, '2', 3, '7', '', undefined].map(kindAt)).toEqual([
      'day',
      'week',
      'month',
      'semester',
      'semester',
      'semester',
      'semester',
    ])
  })

  test('a semester is known by its id, or by its days', () => {
    const list: Semester[] = [
      { id: 7, semsterRemark: '第二学期', startTime: '2024-02-19', endTime: '2024-07-05' },
      { semsterRemark: '第一学期', startTime: '2023-09-01', endTime: '2024-01-26' },
    ]
    const [second, first] = list.map(semesterPeriod)
    // Ids match across types, so '7' finds 7. Without an id the days decide; with a wrong one, as
    // with 8 below, equal days do not help.
    expect(
      [second, first, { ...second!, id: '7' }, { ...second!, id: undefined }].map(at =>
        semesterIndex(list, at),
      ),
    ).toEqual([0, 1, 0, 0])
    expect(semesterIndex(list, { ...second!, id: 8 })).toBe(-1)
    expect(semesterIndex([], first)).toBe(-1)
    // A semester is not stepped: it comes back unchanged.
    expect(stepped(first!, 1)).toEqual(first)
  })

  test('the parts of a day follow the school and the hour', () => {
    // Writes text and status together for five places, so a place beyond the end shows up as a
    // bare 3, the same status as 全部.
    const sent = (slots: ReturnType<typeof daySlots>) =>
      [0, 1, 2, 3, 4].map(index => `${slots[index]?.text ?? ''}${slotStatus(slots, index)}`)
    expect(sent(daySlots(1))).toEqual(['3', '3', '3', '3', '3'])
    expect(sent(daySlots('2'))).toEqual(['上午1', '下午2', '全部3', '3', '3'])
    expect(sent(daySlots(3))).toEqual(['上午1', '下午2', '自习4', '全部3', '3'])
    expect([3, '4', 0, undefined].map(count => daySlotsByCount(count).length)).toEqual([3, 4, 0, 0])
    // The half day changes to 1 as soon as the second number reaches the first.
    expect([halfDayNow(12, 11), halfDayNow(12, 12), halfDayNow(13, 12), halfDayNow(13, 13)]).toEqual([
      0, 1, 0, 1,
    ])
  })
})

test.describe('on the page', () => {
  test.beforeEach(async ({ app, school }) => {
    // Early on a Monday, when Greenwich still has Sunday.
    await app.page.clock.setFixedTime('2024-09-30T02:00:00+08:00')
    await app.as(school.people.classTeacher)
  })

  test('one day serves every kind, and a tapped one stays after cancelling', async ({ app }) => {
    await app.openTry('try/periods', { look: 'popup' })
    await expect(asked(app)).toHaveText('day 2024-09-30 2024-09-30')
    await app.tap('2024-09-30')
    // Cancelling leaves the field as it was, but the tapped day is remembered: the week asked for
    // next holds 29 September, whereas 30 September would have given the week after.
    await app.tap('2024-09-29')
    await app.sees('2024年9月29日周日')
    await app.tap('取消')
    await expect(app.top.locator('.period-field')).toHaveText('2024-09-30')
    await app.tap('周统计')
    await expect(asked(app)).toHaveText(/week 2024-09-23 2024-09-29$/)
    await app.tap('月统计')
    await app.tap('2024-09')
    await app.tap('上个月')
    await app.tap('2024-08-31')
    await app.tap('确定')
    await expect(asked(app)).toHaveText(/month 2024-08-01 2024-08-31$/)
    await app.tap('日统计')
    await expect(asked(app)).toHaveText(/day 2024-08-31 2024-08-31$/)
  })

  test('each kind keeps its own choice, and semesters are asked for once', async ({ app, school }) => {
    await app.openTry('try/periods', { look: 'levels' })
    await app.tap('周统计')
    await app.tap('2024-09-30 至 2024-10-06')
    await app.tap('2024-09-24')
    await expect(asked(app)).toHaveText(/week 2024-09-23 2024-09-29$/)
    await app.tap('学期统计')
    await expect(asked(app)).toHaveText(/semester \S+ \S+$/)
    // The day is still 30 September although a week without it was chosen, since the kinds do not
    // share their choice in this look.
    await app.tap('日统计')
    await expect(asked(app)).toHaveText(/day 2024-09-30 2024-09-30$/)
    await app.tap('周统计')
    await expect(asked(app)).toHaveText(/week 2024-09-23 2024-09-29$/)
    await app.tap('学期统计')
    await expect(asked(app)).toHaveText(/semester \S+ \S+$/)
    expect(school.calls(semesters)).toHaveLength(1)
  })

  test('without semesters nothing is asked for, and the user is told', async ({ app, school }) => {
    const none = { body: JSON.stringify({ code: 1, msg: '', data: [] }) }
    // Queued answers are used up in order: first the error, then the empty list, then the usual
    // answer on the third try.
    school.fail(semesters, { code: 0, msg: '学期维护中' })
    school.fail(semesters, none)
    await app.openTry('try/periods', { look: 'levels' })
    await app.tap('学期统计')
    await app.toast('学期维护中')
    await app.tap('请选择')
    await app.toast('暂无学期')
    await expect(asked(app)).toHaveText('day 2024-09-30 2024-09-30')
    await app.tap('请选择')
    await expect(asked(app)).toHaveText(/semester \S+ \S+$/)

    school.fail(semesters, none)
    await app.openTry('try/periods', { look: 'popup' })
    await app.tap('学期统计')
    // With no semester to show, this look falls back to the daily tab.
    await expect(app.top.getByRole('tab', { name: '日统计' })).toHaveAttribute('aria-selected', 'true')
  })

  test('a page that was opened for a semester shows its name', async ({ app, school }) => {
    const data = [
      { semsterRemark: '第一学期', startTime: '2024-09-01', endTime: '2025-01-24' },
      { semsterRemark: '第二学期', startTime: '2024-02-19', endTime: '2024-07-05' },
    ]
    school.fail(semesters, { body: JSON.stringify({ code: 1, msg: '', data }) })
    // Neither row has an id, so the semester the page was opened for has to be found by its days.
    await app.openTry('try/periods', { look: 'given' })
    await app.tap('第二学期')
    await app.tap('第一学期')
    await expect(asked(app)).toHaveText('semester 2024-02-19 2024-07-05\nsemester 2024-09-01 2025-01-24')
  })

  test('weeks and months share the month that is shown', async ({ app }) => {
    await app.openTry('try/periods', { look: 'chips' })
    await app.sees('2024年 09.30 - 10.06')
    await app.tap('上个月')
    await app.tap('第五周')
    await expect(asked(app)).toHaveText(/week 2024-09-23 2024-09-29$/)
    // October has no fifth week, so the step lands on its fourth.
    await app.tap('下个月')
    await expect(asked(app)).toHaveText(/week 2024-10-21 2024-10-27$/)
    await app.tap('月')
    await app.sees('2024年10月')
    await app.tap('2月')
    await expect(asked(app)).toHaveText(/month 2024-02-01 2024-02-29$/)
    // The current month is September, as today is the 30th, even though the current week is
    // counted in October.
    await app.tap('回到本月')
    await expect(asked(app)).toHaveText(/month 2024-09-01 2024-09-30$/)
    await app.tap('日')
    await app.tap('下个月')
    await expect(asked(app)).toHaveText(/day 2024-10-01 2024-10-01$/)
    await expect(app.top.getByRole('heading', { name: '2024年10月' })).toBeVisible()
  })

  test('the arrows leave the week that was tapped', async ({ app }) => {
    await app.openTry('try/periods', { look: 'report' })
    await app.tap('后一段时间')
    await expect(asked(app)).toHaveText(/week 2024-10-07 2024-10-13$/)
    await app.tap('按周查看')
    await app.tap('按学期查看')
    await expect(asked(app)).toHaveText(/semester \S+ \S+$/)
    // Stepping cannot move a semester, so no arrow is offered for it.
    await expect(app.top.getByLabel('后一段时间')).toBeHidden()
  })

  test('a counter card opens what was tapped, and nothing else', async ({ app }) => {
    await app.openTry('try/periods', { look: 'popup' })
    const card = app.top.locator('.counter-card')
    await card.nth(0).getByText('应到校(次)').tap()
    await card.nth(2).getByText('应到校(次)').tap()
    await card.nth(1).getByText('迟到(次)').tap()
    // With force, Playwright skips its checks that the element can take a tap. The four taps may
    // leave just two lines after the first request.
    await card.nth(1).getByText('应到校(次)').tap({ force: true })
    await expect(asked(app)).toHaveText('day 2024-09-30 2024-09-30\n迟到\n三年级')
  })
})
