/*
 * Talks to the service directly, without a browser, to prove that rights are kept there and not
 * merely by what the pages offer. Clients sign in as different people, one of them acts, and the
 * answers and feeds of the others show what came of it. The texts and ids of the posts tie an
 * action to what is seen afterwards, so the steps within a test run in order and just the reading
 * happens in parallel.
 */
import { expect } from '@playwright/test'
import type { Page } from '../../school/office/operation'
import type { Account } from '../../school/records/types'
import { Client, test } from '../school/client'

interface Post {
  id: number
  releaseText?: string
}

const path = (name: string) => `api-Circle/${name}`

/**
 * Reads a single page of 50; a post beyond it would count as not seen.
 */
async function feed(client: Client): Promise<(string | undefined)[]> {
  const { data } = await client.ask<Page<Post>>(path('selCircleList'), { page: '1', pagenum: '50' })
  return data.records.map(({ releaseText }) => releaseText)
}

test('a post reaches exactly those whom its author may choose and has chosen', async ({ server }) => {
  const { people } = server.school
  // The position selects one of an account's identities, so the same parent stands here twice,
  // once for each child. The order matters: the expected names below follow it.
  const readers: [name: string, account: Account, position?: number][] = [
    ['陈老师', people.classTeacher],
    ['梁老师', people.gradeLeader],
    ['何老师', people.subjectTeacher],
    ['知夏妈', people.parentOfTwo],
    ['致远妈', people.parentOfTwo, 1],
    ['沐阳爸', people.parentOfOne],
    ['书瑶妈', people.teacherAndParent, 1],
    ['乐瑶爸', people.kindergartenParent],
  ]
  const clients = await Promise.all(
    readers.map(async ([name, account, position]) => {
      const client = new Client(server)
      await client.as(account, position)
      return { name, client }
    }),
  )
  // `expected` holds either the readers who see the post, in the order above and parted by spaces,
  // or the message of a refusal. The parent who sends schoolIdList reaches no further than the own
  // class, just as with class 331.
  const cases: [author: string, fields: Record<string, string>, expected: string][] = [
    ['陈老师', { openType: '1', obj: '3', class_ids: '331' }, '陈老师 知夏妈 沐阳爸'],
    ['陈老师', { openType: '1', obj: '3', person_ids: '20001' }, '陈老师 知夏妈'],
    ['陈老师', { openType: '2' }, '陈老师'],
    ['陈老师', { openType: '1', obj: '3', class_ids: '332' }, '所选范围超出了您的发布权限'],
    ['梁老师', { openType: '1', obj: '3', grade_ids: '3' }, '梁老师 知夏妈 沐阳爸 书瑶妈'],
    ['沐阳爸', { openType: '1', obj: '1', class_ids: '331' }, '陈老师 何老师 知夏妈 沐阳爸'],
    // The class's teachers read along, whoever is chosen; the author always does.
    ['沐阳爸', { openType: '1', obj: '1', person_ids: '20001' }, '陈老师 何老师 知夏妈 沐阳爸'],
    ['沐阳爸', { openType: '1', obj: '1', person_ids: '20004' }, '只能选择本班同学'],
    ['沐阳爸', { openType: '1', obj: '1', class_ids: '311' }, '所选范围超出了您的发布权限'],
    ['沐阳爸', { openType: '1', obj: '1', schoolIdList: '102' }, '陈老师 何老师 知夏妈 沐阳爸'],
    ['何老师', { openType: '1', obj: '1', class_ids: '331' }, '您没有发布权限'],
    [
      '陈老师',
      { openType: '1', obj: '3', person_ids: '20001', remindUserList: '20002' },
      '只能提醒可见范围内的人',
    ],
  ]
  // One case after another, as each number makes a text of its own by which the post is found in
  // the feeds.
  for (const [index, [author, fields, expected]] of cases.entries()) {
    const releaseText = `第${index}条`
    const { client } = clients.find(({ name }) => name === author)!
    const { code, msg } = await client.ask(path('AddCircle'), { releaseText, ...fields })
    // A refusal has to give the expected reason. A post accepted by mistake goes on below, where
    // its readers' names do not match the message and the case fails as well.
    if (code !== 1) {
      expect(msg, `${author}, ${JSON.stringify(fields)}`).toBe(expected)
      continue
    }
    // Everybody's feed is read, the author's too, so a reader too many is noticed like one too
    // few.
    const feeds = await Promise.all(clients.map(async one => ({ ...one, texts: await feed(one.client) })))
    const seeing = feeds.filter(({ texts }) => texts.includes(releaseText)).map(({ name }) => name)
    expect(seeing.join(' '), `${author}, ${JSON.stringify(fields)}`).toBe(expected)
  }
})

test('what one may not see can be neither read, liked nor deleted, and nobody else’s file is posted', async ({
  server,
}) => {
  const { people, circleRecords } = server.school
  const teacher = new Client(server)
  await teacher.as(people.classTeacher)
  const { data: file } = await teacher.upload('合影.jpg', 'x', 'image/jpeg')
  await teacher.ask(path('AddCircle'), { openType: '1', obj: '3', attachmentList: String(file.id) })
  // The newest post stands first in the records, so this is the teacher's.
  const [post] = circleRecords.posts
  const id = String(post!.id)

  const reader = new Client(server)
  await reader.as(people.parentOfOne)
  const stranger = new Client(server)
  await stranger.as(people.kindergartenParent)
  // This parent may see the post, so the refusal names ownership; the stranger below is told about
  // visibility for the same call.
  expect(await reader.ask(path('DelCircle'), { id })).toMatchObject({
    code: 0,
    msg: '只能删除自己发布的圈子',
  })
  for (const name of ['selCircleById', 'Interation/AddInteration', 'ReadCunt', 'DelCircle']) {
    expect(await stranger.ask(path(name), { id }), name).toMatchObject({
      code: 0,
      msg: '您不在这条圈子的可见范围内',
    })
  }
  // A post for oneself needs no rights over readers, which leaves the teacher's file as the reason
  // to refuse.
  const stolen = { openType: '2', attachmentList: String(file.id) }
  expect(await stranger.ask(path('AddCircle'), stolen)).toMatchObject({ code: 0 })
  // Still the same object in first place: neither was the teacher's post deleted nor the
  // stranger's added. The untouched reads and likes show that the refused calls left no trace.
  expect(circleRecords.posts[0]).toBe(post)
  expect(post).toMatchObject({ reads: 0, likes: [] })

  // The child's other identity is told where to look.
  const mother = new Client(server)
  // The other child's identity of the same account. It is refused as well, but the message names
  // the identity that may read the post.
  await mother.as(people.parentOfTwo, 1)
  expect((await mother.ask(path('selCircleById'), { id })).msg).toContain('请先切换到“林知夏的妈妈”')
})

test('homework is open to whom its teacher shows it, and to nobody who names it in a post of their own', async ({
  server,
}) => {
  const { people, homeworkRecords, classes } = server.school
  // Any released homework of this child will do, as long as the child is not the mother's own.
  const [work] = homeworkRecords.works(
    ({ part, student, homework }) =>
      homework.released &&
      part.class.classId === classes.grade3class1.classId &&
      student.userName === '许沐阳',
  )
  const id = String(work!.id)
  const share = { ShareType: '1', ShareList: JSON.stringify([{ id: work!.id, userName: '许沐阳' }]) }
  const read = (client: Client) => client.ask('api-homework/getStudentTaskDesc', { id })

  // Naming the homework in a post for herself must not open it to her.
  const mother = new Client(server)
  await mother.as(people.parentOfTwo)
  await mother.ask(path('AddCircle'), { ...share, releaseText: '看看', openType: '2' })
  expect(await read(mother)).toMatchObject({ code: 0, msg: '这不是您孩子的作业' })

  const teacher = new Client(server)
  await teacher.as(people.classTeacher)
  // The same fields sent by the teacher to the families do open it. The mother, the request and
  // the id are unchanged, so the turn from 0 to 1 comes from this post.
  await teacher.ask(path('AddCircle'), { ...share, releaseText: '优秀', openType: '1', obj: '3' })
  expect(await read(mother)).toMatchObject({ code: 1 })
})
