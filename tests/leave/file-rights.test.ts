/*
 * Asks the service's leave endpoints directly, with no phone in between, and checks who may file,
 * list, withdraw and read requests. A test signs a `Client` in with `as`, sends string fields with
 * `ask`, and compares the answer's `code` (1 for accepted, 0 for refused) with what stands in
 * `server.school` afterwards. Records can be planted there before a request and looked at after
 * it.
 */
import { expect } from '@playwright/test'
import type { LeaveFamily } from '../../school/records/leave'
import { Client, test } from '../school/client'

const add = { student: 'api-leave/Commit/AddLeaveCommit', staff: 'api-teacher/leave/Commit/AddLeaveCommit' }

test('only a child of one’s own, or of one’s own class, is given leave', async ({ server, client }) => {
  const { school } = server
  const { classTeacher, gradeLeader, parentOfOne, parentOfTwo, subjectTeacher } = school.people
  const ofClass1 = school.directory.studentsIn(school.classes.grade3class1)[3]!.studentId
  const ownChild = parentOfOne.identities()[0]!.id
  const strangers = parentOfTwo.identities()[0]!.id
  const form = school.leave.model('事假')
  // Filing one request straight into the school yields answers that fit the form, so a refusal in
  // the loop comes from the child asked for and not from the answers.
  const leaveResultList = JSON.stringify(school.leave.file({ by: parentOfOne.identities()[0]! }).results)

  for (const [who, student_id, code] of [
    [parentOfOne, '', 1],
    [parentOfOne, ownChild, 1],
    [parentOfOne, strangers, 0],
    [classTeacher, ofClass1, 1],
    [gradeLeader, ofClass1, 1],
    [subjectTeacher, ofClass1, 0],
    [classTeacher, '', 0],
  ] as const) {
    await client.as(who)
    const fields = { leaveResultList, modelId: String(form.id), nesting: '1', student_id: String(student_id) }
    // Taken anew in each round, because accepted rounds lengthen the list. `code` then doubles as
    // the number of new requests: 1 makes the length `before + 1`, 0 leaves it at `before`.
    const before = school.leave.commits.length
    expect(await client.ask(add.student, fields), `${who.userName} for ${student_id}`).toMatchObject({ code })
    expect(school.leave.commits).toHaveLength(before + code)
    // The newest request stands first. With an empty id there is nothing to compare the child
    // with, so those rounds end at the count.
    if (code && student_id) expect(school.leave.commits[0]!.student!.studentId).toBe(student_id)
  }
})

test('requests, and the forms within them, stay with those who filed them', async ({ server, client }) => {
  const { school } = server
  const { classTeacher, parentOfOne, parentOfTwo, subjectTeacher } = school.people
  const lists = (family: LeaveFamily) =>
    family === 'student'
      ? 'api-leave/Commit/SelLeaveCommitList'
      : 'api-teacher/leave/Commit/SelLeaveCommitList'
  const doctor = school.leave.record({
    by: parentOfTwo.identities()[0]!,
    form: '就诊情况',
    matter: '市儿童医院',
    nesting: 2,
  })
  const mine = school.staffLeave.file({ by: subjectTeacher.identities()[0]!, matter: '外出培训' })

  await client.as(parentOfOne)
  const { contents, id } = school.leave.model('病假')
  const answers = school.leave.file({ by: parentOfOne.identities()[0]!, form: '病假' }).results
  // Keeps the valid answers and swaps the one of type 7 for a pointer to the other parent's
  // record, so that this reference is what the service has to object to.
  const stolen = answers.map(answer =>
    contents.find(content => content.id === answer.contentId)!.type === 7
      ? { ...answer, result: { nesting: 2, leaveId: doctor.id } }
      : answer,
  )
  const fields = { modelId: String(id), nesting: '1', leaveResultList: JSON.stringify(stolen) }
  expect(await client.ask(add.student, fields)).toMatchObject({ code: 0, msg: '子表单不存在，请重新填写' })
  expect(doctor.partOf).toEqual([])

  const other = new Client(server)
  await other.as(classTeacher)
  const own = { type: '1', page: '1', pagenum: '50' }
  const ids = async (who: Client, family: LeaveFamily) =>
    (await who.ask<{ id: number }[]>(lists(family), own)).data.map(row => row.id)
  expect(await ids(other, 'staff')).not.toContain(mine.id)
  expect(await ids(client, 'student')).not.toContain(doctor.id)
  // The same query by the one who filed does find the request; without this, the check on the
  // staff list above would pass on an empty list too.
  await other.as(subjectTeacher)
  expect(await ids(other, 'staff')).toContain(mine.id)
  // The staff's forms are no business of parents.
  expect(await client.ask(add.staff, { ...fields, modelId: String(mine.model.id) })).toMatchObject({
    code: 0,
  })
})

test('several requests are withdrawn together or not at all', async ({ server, client }) => {
  const { school } = server
  const [by] = school.people.parentOfOne.identities()
  const [teacher] = school.people.classTeacher.identities()
  const [waiting, agreed] = ['看牙', '去外婆家'].map(matter => school.leave.file({ by: by!, matter }))
  school.leaveDecisions.decide(school.leave, agreed!, teacher!, { status: 1 })
  await client.as(school.people.parentOfOne)
  // The waiting request comes first among the ids, so a service that worked through them one by
  // one would have changed it before it met the agreed one. Its status of 0 below shows that it
  // was left alone.
  const both = { id: `${waiting!.id},${agreed!.id}`, status: '3' }
  expect(await client.ask('api-leave/Commit/SelLeaveCommitRevoke', both)).toMatchObject({ code: 0 })
  expect(waiting!.status).toBe(0)
})

test('the slips of staff are read by those who lead them', async ({ server, client }) => {
  const { people, leaveSlips } = server.school
  const slipOf = (name: 'head' | 'classTeacher') =>
    leaveSlips.staff.slips.find(({ applicant }) => applicant.userId === people[name].userId)!.id
  for (const [reader, name, code] of [
    ['classTeacher', 'head', 0],
    ['gradeLeader', 'head', 0],
    ['gradeLeader', 'classTeacher', 1],
    ['head', 'classTeacher', 1],
  ] as const) {
    await client.as(people[reader])
    const answer = await client.ask('api-teacher/leave/ApprovalDesc', { id: String(slipOf(name)) })
    expect(answer, `${reader} reads the slip of ${name}`).toMatchObject({ code })
  }
})
