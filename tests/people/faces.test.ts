/*
 * Expects exactly one portrait image and two visible sets of letters, so a broken portrait must
 * not leave its image behind.
 */
import { expect, test } from '../fixtures'

test('a portrait that is gone gives way to the end of the name', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.openTry('try/people/faces')
  await expect(app.top.locator('[data-letters="坏了"]')).toBeVisible()
  await expect(app.top.locator('img.avatar')).toHaveCount(1)
  await expect(app.top.locator('[data-letters="小明"]')).toBeVisible()
})
