/*
 * Checks what remains of a child's records once it changes class or leaves the school. Each test
 * puts a new school with a clock it can set into the running server, builds up records on a
 * Monday, then moves or removes the child through the same requests the app's users send. Results
 * are read both from HTTP answers and from the school's own objects. Answers are sorted before
 * they are compared, so the order of lists is not under test.
 */
import { expect } from '@playwright/test'
import { solitaire } from '../../school/gathering/term'
import { School } from '../../school/school'
import type { SchoolServer } from '../../school/server'
import { Client, test } from './client'

const monday = '2026-09-07'
const wednesday = '2026-09-09'

/** Whoever is with the others no more may stand at the end of them. */
function inAnyOrder(answer: unknown): unknown {
  const textOf = (value: unknown) => JSON.stringify(value)
  // The reviver visits inner values first, so nested lists are already sorted when the outer list
  // is compared by its text: [[3,1],[2]] is ordered as [1,3] and [2]. Duplicates stay, so a
  // missing or doubled entry is still noticed.
  return JSON.parse(textOf(answer), (_key, value) =>
    Array.isArray(value) ? value.sort((a, b) => textOf(a).localeCompare(textOf(b))) : value,
  )
}

/** A school on a Monday morning, and a child of 三年级1班 that comes into another class or leaves. */
function openOnMonday(server: SchoolServer) {
  let now = `${monday}T07:40:00`
  // Must come before anything is taken from server.school, since people, classes and records
  // belong to one School. The clock reads the variable now at every call, which lets turnTo change
  // the time later.
  const school = (server.school = new School({ now: () => new Date(now), print: () => {} }))
  const { people, classes, directory } = school
  const [father] = people.parentOfOne.identities()
  const child = directory.student(father!.id)!
  const call = async (who: keyof typeof people, path: string, fields: Record<string, string> = {}) => {
    // A fresh client for every call keeps the sign-ins apart, so calls by different people can run
    // at the same time without overwriting each other's tokens.
    const client = new Client(server)
    await client.as(people[who])
    return client.ask(path, fields)
  }
  const ask = async (...asked: Parameters<typeof call>) => {
    const { code, msg, data } = await call(...asked)
    // Stops at a refused request and names the person and path. Tests that expect a refusal use
    // call instead.
    expect(code, `${asked.slice(0, 2).join(' ')}: ${msg}`).toBe(1)
    return inAnyOrder(data)
  }
  const student = { student_id: String(child.studentId), user_name: child.userName, rest_id: '1' }
  return {
    school,
    child,
    call,
    ask,
    // Only sets the time; work that is due waits for lookAtClock or another look at the clock.
    turnTo: (time: string) => (now = time),
    move: ({ classId } = classes.grade3class2) =>
      ask('gradeLeader', 'api-student/updateStudent', { ...student, class_id: String(classId) }),
    leave: () => ask('gradeLeader', 'api-student/delStu', student),
  }
}

test('what had happened before a child changed its class stays as it was', async ({ server }) => {
  const { school, child, ask, turnTo, move } = openOnMonday(server)
  const { classes, directory, checks, classLife, classFiles, clockTasks, homework, interactiveClass } = school
  // The child is left out here because it is submitted in the other list, as the one with a matter
  // noted.
  const others = directory.studentsIn(classes.grade3class1).filter(one => one !== child)
  await ask('classTeacher', 'api-inspect/submitToday', {
    isStudentIdList: others.map(({ studentId }) => studentId).join(),
    matterStudentIdList: String(child.studentId),
  })
  const praise = { identityId: child.studentId, subjectId: 2, assessmentId: classLife.types[0]!.id }
  await ask('classTeacher', 'api-classroom/addPersonalScore', {
    personalScoreListInfo: JSON.stringify([praise]),
  })
  const [day] = clockTasks.publish({ to: classes.grade3class1, kind: 5 }).days
  const entry = day!.entries.find(({ student }) => student === child)!
  clockTasks.settle(entry, { content: '今天很开心', files: [] })
  // Given but not handed in, so the child still owes this work when it changes class.
  const owed = homework.give({ to: [classes.grade3class1] })
  const [photo] = classFiles.files
  // A copy of an existing file under a new id, now belonging to the child. It is expected in the
  // former class's list as well as in the next one's.
  classFiles.files.unshift({ ...photo!, id: school.nextId(), studentId: child.studentId, fileName: '领奖' })

  // The clock moves before the first round of answers, so that the two rounds differ by the change
  // of class and not by the date.
  turnTo(`${wednesday}T10:00:00`)
  const { classId } = classes.grade3class1
  const [own, ofClass] = [{ studentId: String(child.studentId) }, { id: String(classId) }]
  const course = interactiveClass.courses.find(one => one.class === classes.grade3class1)!
  const stars = { courseId: String(course.id), startTime: '2026-09-01', endTime: wednesday }
  const onMonday = { start_time: monday, end_time: monday, status: '3' }
  const report = { classId: String(classId), subjectId: '2', isType: '2' }
  const cases: [who: keyof typeof school.people, path: string, fields: Record<string, string>][] = [
    ['classTeacher', 'api-inspect/selInspectDetail', { id: String(checks.sheets[0]!.id) }],
    ['classTeacher', 'api-attendance/getStudentAttendance', { ...ofClass, signTime: monday, status: '1' }],
    ['classTeacher', 'api-attendance/getAttendanceCount', { ...ofClass, ...onMonday, type: '1' }],
    ['gradeLeader', 'api-attendance/getAttendanceCount', { ...onMonday, type: '2', id: '3' }],
    ['classTeacher', 'api-classroom/selJournalingHome', report],
    ['classTeacher', 'api-classroom/reportDetail', { ...report, type: '1' }],
    ['classTeacher', 'api-clock/in/getDetailByStoreId', { id: String(day!.id) }],
    ['classTeacher', 'api-feedback/tabulation/selAllTabulation', { classId: String(classId), page: '1' }],
    ['gradeLeader', 'api-notice/class/classNoticeList', { page: '1' }],
    ['classTeacher', 'api-homeworkCount/statisticalList', { ...own, isType: '4' }],
    ['parentOfOne', 'api-homeworkCount/selParentStatistics', { ...own, isType: '4' }],
    ['parentOfOne', 'api-homeworkCount/statisticalList', { ...own, isType: '4' }],
    ['parentOfOne', 'api-homework/getTaskDescShare', { id: String(owed.id) }],
    ['parentOfOne', 'api-personal/score/SelExpression', own],
    ['parentOfOne', 'hdkt/score/personalScoreList', { ...own, ...stars }],
    ['parentOfOne', 'api-shareFiles/selShareFilesList', { classId: String(classId) }],
  ]
  // Promise.all keeps the order of cases, which lets an index pair an answer with its request in
  // both rounds.
  const answers = () => Promise.all(cases.map(one => ask(...one)))
  const before = await answers()
  // Where nobody teaches who has taught it so far.
  const { schoolId, gradeNum, classId: next } = classes.grade1class1
  await move(classes.grade1class1)
  for (const [at, after] of (await answers()).entries())
    expect(after, cases[at]!.slice(0, 2).join(' ')).toEqual(before[at])
  // Two empty answers would also be equal, so the first round has to prove that it held the child:
  // its name in the inspection, its words in the clock-in.
  expect(JSON.stringify(before[0])).toContain(child.userName)
  expect(JSON.stringify(before[6])).toContain('今天很开心')
  const inNextClass: [path: string, fields: Record<string, unknown>, stays: string][] = [
    ['api-shareFiles/selShareFilesList', { classId: next }, '领奖'],
    ['trusteeship-stu/trusteeshipList', { ...own, schoolId, gradeNum, status: 2 }, '三年级晚托班'],
  ]
  for (const [path, fields, stays] of inNextClass) {
    // Form fields are text, while the ids and the status above are partly numbers.
    const sent = Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, String(value)]))
    expect(JSON.stringify(await ask('parentOfOne', path, sent)), path).toContain(stays)
  }
})

test('a new class teacher is told nothing that was written to the former class, a new family all of its group', async ({
  server,
}) => {
  const { school, child, call, ask, move } = openOnMonday(server)
  const { classes, notices, directory, dialogs } = school
  // Addressed to this child's parents alone, while the child is still in the first class.
  const { id } = notices.publish({ to: directory.parentsOf(child), title: '请家长周三到校谈谈' })
  for (const one of [classes.grade3class1, classes.grade3class2])
    dialogs.found(`${one.className}家校群`, one, '欢迎加入')
  const groups = async () =>
    ((await ask('parentOfOne', 'api-msg/msgDialogList')) as { sendUserName: string }[]).map(
      ({ sendUserName }) => sendUserName,
    )
  // Both groups exist by now, but the family sees the one of its present class; after the move the
  // list must have switched to the other without the former one staying behind.
  expect(await groups()).toEqual(['1班家校群'])

  await move()
  const detail = (who: 'classTeacher' | 'gradeLeader') =>
    call(who, 'api-notice/class/classNoticeDetail', { id: String(id) })
  // Uses call because a refusal is expected. The former class teacher can still open the notice
  // after the move, so it was not simply withdrawn.
  expect(await detail('gradeLeader')).toMatchObject({ code: 0, msg: '您不在这条通知的接收范围内' })
  expect(await detail('classTeacher')).toMatchObject({ code: 1 })
  expect(await groups()).toEqual(['2班家校群'])
})

test('whoever has left the school owes nothing any more, and is no teacher', async ({ server }) => {
  const { school, child, ask, turnTo, leave } = openOnMonday(server)
  const { people, classes, terms, notices, homework, homeworkRecords, clockTasks } = school
  const to = classes.grade3class1
  const [publisher] = people.classTeacher.identities()
  const later = { sendTime: '2026-09-08 08:00:00' }
  const ofClass = { publisher: publisher!, toClassIds: [to.classId] }
  // Three forms for the same class: one left open, one the child answers below, and one of the
  // solitaire type.
  const [form, answered, list] = [{}, {}, { type: solitaire }].map(given =>
    terms.publish({ ...ofClass, ...given }),
  )
  const isChild = ({ id }: { id: number }) => id === child.studentId
  // Handed in without any results; having answered is what later keeps the child among this form's
  // recipients.
  school.formAnswers.handIn(answered!, answered!.recipients.find(isChild)!, [])
  // The second notice carries a sendTime on the next day, so it is still waiting when the child
  // leaves.
  const [notice, planned] = [{}, later].map(given => notices.publish({ to, ...given }))
  const set = homework.give({ to: [to] })
  const [day] = clockTasks.publish({ to }).days
  const [by] = people.parentOfOne.identities()
  const request = school.leave.file({ by: by! })
  const slip = school.leaveSlips.students.file({
    by: by!,
    title: '看牙',
    leaveStartTime: `${monday} 14:00`,
    leaveEndTime: `${monday} 16:00`,
  })
  // Shows that the leave request is waiting for the teacher, so the empty list after the departure
  // means something.
  expect(school.todos.of(publisher!)).toMatchObject([{ id: request.id }])
  // Counted before the child leaves, hence the minus one; afterwards the class itself would have
  // this length.
  const others = school.directory.studentsIn(to).length - 1

  await leave()
  expect(form!.recipients).toHaveLength(others)
  // One more than the open form: an answer already given stays, while the unanswered form, notice,
  // homework and clock-in drop the child.
  expect(answered!.recipients).toHaveLength(others + 1)
  expect(notice!.receipts).toHaveLength(others)
  expect(homeworkRecords.worksOf(set)).toHaveLength(others)
  expect(day!.entries).toHaveLength(others)
  expect([request.status, slip.status]).toEqual([3, 4])
  expect([...school.todos.of(publisher!), ...school.messages.unread(publisher!)]).toEqual([])
  for (const term of [answered!, list!])
    expect(terms.groupsOf(term)).toEqual([{ id: to.classId, className: '三年级1班' }])
  const { id } = school.classLife.groupings.find(({ classId }) => classId === to.classId)!
  const groups = await ask('classTeacher', 'api-classroom/getGroupDetail', { groupId: String(id) })
  expect(JSON.stringify(groups)).not.toContain(child.userName)
  turnTo('2026-09-08T08:00:00')
  // The clock now stands exactly at the planned sendTime, and this call lets the school act on it.
  // The receipts must follow the class as it is at sending, not as it was when the notice was
  // written.
  school.lookAtClock()
  expect(planned!.receipts).toHaveLength(others)
})
