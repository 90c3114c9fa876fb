import { School } from '../../school/school'
import { type Phone, test as base } from '../fixtures'

export { expect } from '../fixtures'

interface Day {
  /** At the school and on the phones: a Tuesday, whenever the tests run. */
  time: string
  /** Somebody else's phone. */
  another: () => Promise<Phone>
}

export const test = base.extend<Day>({
  time: ['2026-09-08T10:30:00', { option: true }],

  school: async ({ server, time }, use) => {
    server.school = new School({ now: () => new Date(time), print: () => {} })
    await use(server.school)
  },

  app: async ({ app, time }, use) => {
    await app.page.clock.setFixedTime(time)
    await use(app)
  },

  another: async ({ app, time }, use) => {
    await use(async () => {
      const phone = await app.another()
      await phone.page.clock.setFixedTime(time)
      return phone
    })
  },
})
