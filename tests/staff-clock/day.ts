import gcoord from 'gcoord'
import { School } from '../../school/school'
import type { Point } from '../../school/staff-clock/range'
import { gates } from '../../school/staff-clock/town'
import { test as base } from '../fixtures'

export { expect } from '../fixtures'
export { gates }

interface Day {
  /** Turns the clocks of the school and of the phone; a Tuesday morning without it. */
  setTime(time: string): Promise<void>
  /** Takes the phone to a place, as maps have it, and lets it tell so. */
  standAt(place: Point): Promise<void>
  moment: { now: string }
}

export const test = base.extend<Day>({
  moment: async ({}, use) => use({ now: '2026-09-08T07:50:00' }),

  school: async ({ server, moment }, use) => {
    server.school = new School({ now: () => new Date(moment.now), print: () => {} })
    await use(server.school)
  },

  app: async ({ app, moment }, use) => {
    await app.page.clock.setFixedTime(moment.now)
    await use(app)
  },

  setTime: async ({ app, moment }, use) => {
    await use(async time => {
      moment.now = `2026-09-08T${time}`
      await app.page.clock.setFixedTime(moment.now)
    })
  },

  standAt: async ({ app }, use) => {
    await use(async ({ longitude, latitude }) => {
      const [x, y] = gcoord.transform([longitude, latitude], gcoord.GCJ02, gcoord.WGS84)
      await app.page.context().grantPermissions(['geolocation'])
      await app.page.context().setGeolocation({ longitude: x, latitude: y, accuracy: 10 })
    })
  },
})
