import { expect, type Phone, test } from '../fixtures'

const names = '王小明 李华 阿卜杜热西提·买买提江 欧阳娜娜 张伟 刘洋 陈静 杨帆 赵一 黄磊'.split(' ')

/** The students of a class come when it is opened: fifty in each. */
async function answerStudents(app: Phone) {
  await app.page.route('**/termToStudentsByClassId*', route => {
    const classId = new URL(route.request().url()).searchParams.get('classId')!
    const data = Array.from({ length: 50 }, (_, n) => ({
      studentStr: `S${classId}-${n + 1}`,
      userName: names[n] ?? `学生${n + 1}`,
    }))
    return route.fulfill({ json: { code: 1, msg: '', data } })
  })
}

test('an editor gets back who was ticked, and keeps students whose class was never opened', async ({
  app,
  school,
}) => {
  await app.as(school.people.classTeacher)
  await answerStudents(app)
  await app.openTry('try/people/editor')
  await app.tap('edit')
  await app.tap('recipients')
  await app.shows('try/people/recipients')
  await app.tap('确认')
  await app.shows('try/people/editor')
  await expect(app.top.getByTestId('chosen')).toContainText('"toStudentIds":["T2","S102-3"]')

  await app.tap('recipients')
  await app.tap('一年级')
  await app.tap('2班')
  await app.tap('李华')
  await app.tap('确认')
  await app.shows('try/people/editor')
  await expect(app.top.getByTestId('chosen')).toContainText('"toStudentIds":["T2","S102-2","S102-3"]')
})
