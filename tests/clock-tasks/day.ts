/*
 * Extends the common fixtures so that the school and all phones of a test share one clock, which
 * begins on a Tuesday evening. The school reads that clock whenever it needs the time, while each
 * phone has to be told, so carry registers phones for setTime to reach.
 */
import { School } from '../../school/school'
import { type Phone, test as base } from '../fixtures'

export { expect } from '../fixtures'

export const pages = {
  list: 'pages_clockIn/tea_clock/clockList',
  templates: 'pages_clockIn/tea_clock/addhomework',
  editor: 'pages_clockIn/tea_clock/Createfeedback',
  recipients: 'pages_clockIn/tea_clock/select_manage_new',
  childList: 'pages_clockIn/stu_clock/clockList',
  task: 'pages_clockIn/stu_clock/submitCase',
  clockIn: 'pages_clockIn/stu_clock/clockIn',
} as const

interface Calendar {
  clock: { now: string; phones: Phone[] }
  /** Turns the clocks of the school and of all phones; a Tuesday evening without it. */
  setTime(time: string): Promise<void>
  /** Somebody else's phone. */
  another(): Promise<Phone>
}

export const test = base.extend<Calendar>({
  clock: async ({}, use) => use({ now: '2026-09-08T18:30:00', phones: [] }),

  school: async ({ server, clock }, use) => {
    // The server gets the new school before a test uses it, and both then work on the same one.
    server.school = new School({ now: () => new Date(clock.now), print: () => {} })
    await use(server.school)
  },

  app: async ({ app, clock }, use) => {
    await carry(app, clock)
    await use(app)
  },

  another: async ({ app, clock }, use) => use(async () => carry(await app.another(), clock)),

  setTime: async ({ clock }, use) => {
    await use(async time => {
      // The school's time changes at once, the phones' when the wait is over, so callers have to
      // await it.
      clock.now = time
      await Promise.all(clock.phones.map(phone => phone.page.clock.setFixedTime(time)))
    })
  },
})

async function carry(phone: Phone, clock: Calendar['clock']): Promise<Phone> {
  clock.phones.push(phone)
  // A phone that joins later begins at the present time of the test, not at the starting time.
  await phone.page.clock.setFixedTime(clock.now)
  return phone
}

export async function choosePictures(app: Phone, count: number): Promise<void> {
  const names = Array.from({ length: count }, (_, index) => `${index + 1}.png`)
  await app.choosePictures(['拍照/截屏/上传图片', '相册'], names)
}
