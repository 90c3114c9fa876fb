/*
 * Renames three children in the directory, publishes a form and a notice that concern them, and
 * then opens five lists as teacher or parent to measure whether both names are shown whole. The
 * two names share their first ten characters, so a list that cuts them early would make them look
 * the same.
 */
import { expect, test } from '../fixtures'
import { pages, publishForm } from '../gathering/forms'

const names = ['阿依古丽·吐尔逊江·买买提', '阿依古丽·吐尔逊江·艾合买提江'] as const

test('children whose long names begin alike can be told apart', async ({ app, school }) => {
  const { people, classes, directory } = school
  const { classTeacher, parentOfTwo } = people
  const { gradeNum, gradeName, className, classId } = classes.grade3class1
  const [child, sibling] = parentOfTwo.identities().map(({ id }) => directory.student(id)!)
  // This must be someone other than the child, or the second name would overwrite the first.
  const classmate = directory.studentsIn(classes.grade3class1).find(one => one !== child)
  child!.userName = names[0]
  sibling!.userName = classmate!.userName = names[1]

  const form = publishForm(school)
  const notice = school.notices.publish({
    to: form.recipients,
    publisher: classTeacher.identities()[0],
    title: '明早升旗',
  })
  for (const receipt of notice.receipts) receipt.given = true
  for (const [reader, route, parameters] of [
    [classTeacher, 'pages_class/teacherClass/studentList', { gradeNum, gradeName, className, classId }],
    [classTeacher, 'pages_manage/checkingIn/checkstatistics', {}],
    [classTeacher, pages.tracking, { termId: form.id, isteacher: 1 }],
    [classTeacher, 'pages_notice/classinform/teacher/lookcondition', { id: notice.id }],
    [parentOfTwo, 'pages_other/setting/childrenList', {}],
  ] as const) {
    await app.as(reader)
    await app.open(route, parameters)
    for (const name of names) {
      const shown = app.top.getByText(name, { exact: true }).first()
      const isWhole = () =>
        shown.evaluate(
          ({ scrollWidth, clientWidth, scrollHeight, clientHeight }) =>
            scrollWidth <= clientWidth && scrollHeight <= clientHeight,
        )
      await expect.poll(isWhole, `${route} should show all of ${name}`).toBe(true)
    }
  }
})
