import { School } from '../../school/school'
import { test as base } from '../fixtures'

export { expect } from '../fixtures'

interface Clock {
  /** "2026-09-08T15:30:00", at the school and on the phone. */
  time: string
}

/** Tuesday afternoon, whenever the tests run. */
export const test = base.extend<{ clock: Clock }>({
  clock: { time: '2026-09-08T15:30:00' },

  school: async ({ server, clock }, use) => {
    server.school = new School({ now: () => new Date(clock.time), print: () => {} })
    await use(server.school)
  },

  app: async ({ app, clock }, use) => {
    await app.page.clock.setFixedTime(clock.time)
    await use(app)
  },
})
