/*
 * Drives the pickers of people in the browser with the taps a user makes, and reads the outcome
 * from what the page then shows. In the editor tests a tree of recipients goes from the editor to
 * the picker, is ticked there and comes back with 确认. Classes can load on opening, so a test that
 * needs names in them calls answerStudents before it taps the class. The later tests turn to
 * single choice in groups, a roster with a search, and the publishing pages.
 */
import type { RecipientTree } from '@/components/recipient-tree/recipient-tree'
import { expect, type Phone, test } from '../fixtures'
import type { Hands } from '../harness/main'

declare const hands: Hands

const names = '王小明 李华 阿卜杜热西提·买买提江 欧阳娜娜 张伟 刘洋 陈静 杨帆 赵一 黄磊'.split(' ')

/** The students of a class come when it is opened: fifty in each. */
async function answerStudents(app: Phone) {
  // The same names come for whichever class is asked, but the ids carry the class: 李华 is second in
  // the list, so S102-2 in class 102 and S101-2 in class 101.
  await app.page.route('**/termToStudentsByClassId*', route => {
    const classId = new URL(route.request().url()).searchParams.get('classId')!
    const data = Array.from({ length: 50 }, (_, n) => ({
      studentStr: `S${classId}-${n + 1}`,
      userName: names[n] ?? `学生${n + 1}`,
    }))
    return route.fulfill({ json: { code: 1, msg: '', data } })
  })
}

const chosen = (app: Phone) => app.top.getByTestId('chosen')
const box = (app: Phone, name: string) => app.top.getByRole('checkbox', { name, exact: true })

// Tests that need the head sign in again over this.
test.beforeEach(async ({ app, school }) => {
  await app.as(school.people.classTeacher)
})

test('an editor gets back who was ticked, and keeps students whose class was never opened', async ({
  app,
}) => {
  await answerStudents(app)
  await app.openTry('try/people/editor')
  await app.tap('修改任务')
  await app.tap('选择人员')
  await app.shows('try/people/recipients')
  await expect(box(app, '选择六年级')).toHaveCount(0)
  // A tap on the bare name folds a group open or shut and leaves its ticks alone; the tick itself
  // answers to 选择 and the name.
  await app.tap('全部教师')
  await expect(box(app, '老师2')).toBeChecked()
  await app.tap('全部教师')
  await app.tap('一年级')
  await app.tap('2班')
  await expect(box(app, '阿卜杜热西提·买买提江')).toBeChecked()
  await app.tap('李华')
  // Shut and opened again, the class must still have the tick just given to 李华.
  await app.tap('2班')
  await app.tap('2班')
  await expect(box(app, '李华')).toBeChecked()
  await app.tap('确认')
  await app.shows('try/people/editor')
  // S102-2 is 李华, added here, and S102-3 was ticked before. S103-1 belongs to a class that was not
  // opened, so it can only have been carried through from the editor's list.
  await expect(chosen(app)).toContainText(
    '"toClassIds":[101],"toStudentIds":["T2","S102-2","S102-3","S103-1"]',
  )

  // What was open and loaded stays so until the next visit, and nobody who leaves by the arrow changes anything.
  await app.tap('选择目标')
  await expect(box(app, '李华')).toBeChecked()
  await app.tap('选择2班')
  await app.back()
  await app.shows('try/people/editor')
  await expect(chosen(app)).toContainText('"toStudentIds":["T2","S102-2","S102-3","S103-1"]')
})

test('a tree with 3,000 loaded students travels to the picker and back without losing one', async ({
  app,
}) => {
  await app.openTry('try/people/editor')
  await app.page.evaluate(() => {
    // The students are put straight into the tree of the page in front, before the picker opens,
    // so the whole load has to make the journey there and back.
    const tree = hands.pages<{ personList: RecipientTree }>().at(-1)!.page!.personList!
    for (const one of tree.students!.flatMap(({ classList = [] }) => classList)) {
      one.studentList = Array.from({ length: 50 }, (_, n) => ({
        studentStr: `S${one.id}-${n + 1}`,
        userName: `学生${n + 1}`,
      }))
    }
  })
  await app.tap('选择人员')
  for (const name of ['一年级', '二年级', '三年级', '四年级', '五年级']) await app.tap(`选择${name}`)
  // Opening a group makes the list longer, so its end has to be sought again before the next tap.
  await app.top.locator('.long-list').evaluate(list => list.scrollTo(0, list.scrollHeight))
  await app.tap('五年级')
  await app.top.locator('.long-list').evaluate(list => list.scrollTo(0, list.scrollHeight))
  await app.tap('12班')
  await app.top.locator('.long-list').evaluate(list => list.scrollTo(0, list.scrollHeight))
  await app.tap('学生50')
  await app.tap('确认')
  await app.shows('try/people/editor')
  const text = await chosen(app).textContent()
  const { toGradeNums, toClassIds, toStudentIds } = JSON.parse(text!) as Record<string, unknown[]>
  // Five grades of 12 classes are ticked. Grade 3 goes out as a whole, which leaves 48 classes.
  // Without 学生50 the last class dissolves: 47 classes remain, and 49 of its 50 students go one by
  // one.
  expect(toGradeNums).toEqual([3])
  expect(toClassIds).toHaveLength(47)
  expect(toStudentIds).toHaveLength(49)
})

test('a class that could not be loaded is asked again, one without students as well', async ({
  app,
  school,
}) => {
  const students = 'api-infoGather/term/termToStudentsByClassId'
  await app.openTry('try/people/editor')
  await app.tap('选择人员')
  await app.tap('一年级')
  // After a refusal the class has to stay shut, so that the next tap asks again instead of folding
  // it.
  school.fail(students, { body: '{"code":0,"msg":"班级不存在"}' })
  await app.tap('1班')
  await app.toast('班级不存在')
  await expect(app.top.getByRole('button', { name: '1班', exact: true })).toHaveAttribute(
    'aria-expanded',
    'false',
  )
  school.fail(students, { body: '{"code":1,"msg":"","data":[]}' })
  await app.tap('1班')
  await app.sees('没有更多数据了')
  // The empty answer must not be kept as the final one either: the next tap has to bring these
  // names.
  await answerStudents(app)
  await app.tap('1班')
  await expect(box(app, '王小明')).toBeVisible()
})

test('people are chosen one by one in groups that load once', async ({ app }) => {
  await app.openTry('try/people/singles')
  await app.tap('二年级')
  await app.tap('乙班')
  await app.tap('方')
  await app.tap('一年级')
  await app.tap('坏班')
  await app.toast('查询失败')
  // 空班 is tapped twice here and 甲班 three times in all, yet each stands once in the list of loads
  // read at the end.
  for (const name of ['空班', '空班', '甲班']) await app.tap(name)
  await app.tap('安')
  await app.tap('甲班')
  await app.tap('甲班')
  await expect(box(app, '安')).toBeChecked()
  // Groups here offer no tick of their own, since people are chosen singly.
  await expect(app.top.getByRole('checkbox', { name: /选择/ })).toHaveCount(0)
  await app.sees('方,安|二年级,乙班,一年级,坏班,空班,甲班')
})

test('among 3,000 chosen children a part of the name finds those to take out', async ({ app }) => {
  await app.openTry('try/people/roster')
  await app.sees('确认3000')
  await app.fill('请输入', '学生7-1')
  // The search leaves 学生7-1 and 学生7-10 to 学生7-19, which are 11 children. The tick of the class may
  // take out just those it shows: 3000 - 11 = 2989.
  await app.tap(box(app, '7班'))
  await app.sees('确认2989')
  await app.fill('请输入', '没有这个人')
  await app.sees('没有找到')
  await app.fill('请输入', '')
  await expect(box(app, '全部学生')).not.toBeChecked()
  await app.tap('收起全部学生')
  await app.tap('点击显示60个')
  // With 11 missing the group is only partly ticked, so this tap fills it up rather than emptying
  // it.
  await app.tap(box(app, '全部学生'))
  await app.sees('确认3000')
})

test('places stay ticked when one chooses anew who in them is meant, and lost ones are asked for again', async ({
  app,
  school,
}) => {
  await app.as(school.people.head)
  await app.open('pages_notice/campusAdministration/publish')
  await app.sees('全校')
  // Set only once the page stands, so that the failure meets the request made by the tap on 年级.
  school.fail('api-public/getGradeList', { status: 500 })
  await app.tap('年级')
  await app.toast('网络或服务器出错')
  await app.tap('级长')
  await app.tap('选择指定年级：')
  await app.tap(box(app, '三年级'))
  await app.tap('确定')
  await app.tap(app.top.getByRole('group', { name: '对象：' }).getByText('全部'))
  await app.tap('选择指定年级：')
  await expect(box(app, '三年级')).toBeChecked()
})

test('rights without a level let nobody write to the whole school', async ({ app, school }) => {
  await app.as(school.people.head)
  // The code reports success and only the level is null, so the page has to look at the level
  // itself before it publishes.
  school.fail('api-user/getMenuLevel', { body: '{"code":1,"msg":"","data":{"level":null}}', times: 2 })
  await app.open('pages_notice/Campusbulletin/uploadcampusbulletin', { menuId: 2027, isCampus: 1 })
  await app.tap('直接发布')
  await app.toast('权限出错')
})
