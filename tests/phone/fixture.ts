import type { Page } from '@playwright/test'
import { test as base } from '../fixtures'

export { expect } from '../fixtures'

/** `phone`: a page that has `window.phone`, the facilities of src/platform without the app above them. */
export const test = base.extend<{ phone: Page }>({
  phone: async ({ page, server }, use) => {
    await page.goto(`${server.url}/phone/index.html`)
    await page.waitForFunction(() => 'phone' in window)
    await use(page)
  },
})
