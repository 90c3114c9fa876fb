import { expect, test } from '../fixtures'

test('a page reads back exactly what it was opened with', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.openTry('try/moves', { a: '1&b=2%#?', b: '换行\n"引号" 😀' })
  await expect(app.top.getByTestId('parameters')).toHaveText(
    JSON.stringify({ a: '1&b=2%#?', b: '换行\n"引号" 😀' }),
  )
})
