/*
 * Checks the service's own rules on publishing by sending requests as different accounts and
 * comparing the answers with what the running school holds. Each test takes `server.school` as its
 * state: clients change it through `api-notice` and `api-public` paths, and assertions read either
 * a list over the wire or the notice store directly. Two tests put in a school with a clock of
 * their own before anybody signs in, and move time by assigning to `now`. An answer with code 1
 * means done, and code 0 means refused.
 */
import { expect } from '@playwright/test'
import type { NoticeFamily } from '../../school/notices/notice'
import type { Page } from '../../school/office/operation'
import type { Account } from '../../school/records/types'
import { School } from '../../school/school'
import { Client, test } from '../school/client'

/**
 * The type is only what the tests expect of a list record; nothing checks an answer against it at
 * run time.
 */
interface Row {
  id: number
  title: string
  content: string
  status?: number
}

/**
 * The last part of the list address differs for each family, so 'campus' becomes
 * api-notice/campus/getCampusBulletinList.
 */
const paths = { school: 'getSchoolNoticeList', campus: 'getCampusBulletinList', class: 'classNoticeList' }
/**
 * These fields are spread first into a request, so a case may override them: `{ obj: '1' }`
 * replaces the '3' given here.
 */
const notice = { title: '明天带伞', content: '预报有雨', type: '2', obj: '3' }

/**
 * Reads page 1 alone, so a title further down counts as absent. For the publisher, status 2 holds
 * what is still waiting and 1 what has gone out; the default 0 is what a parent's list is asked
 * with.
 */
async function listed(client: Client, family: NoticeFamily, status = 0): Promise<string[]> {
  const { data } = await client.ask<Page<Row>>(`api-notice/${family}/${paths[family]}`, {
    page: '1',
    status: String(status),
  })
  return data.records.map(({ title }) => title)
}

test('one publishes to those whom one’s post reaches, and to nobody else', async ({ server }) => {
  const { people, notices } = server.school
  const [head] = people.head.identities()
  // The last column decides the kind of case: a number is how many receipts the notice must have,
  // a string is the refusal that must come back.
  const cases: [Account, NoticeFamily, Record<string, string>, number | string][] = [
    [people.classTeacher, 'class', { class_ids: '331' }, 36],
    [people.classTeacher, 'class', { person_ids: '20001' }, 1],
    [people.classTeacher, 'class', { class_ids: '332' }, '所选范围超出了您的发布权限'],
    [people.classTeacher, 'class', { person_ids: '20002' }, '所选人员不在您的发布范围内'],
    [people.gradeLeader, 'campus', { grade_ids: '3' }, 69],
    [people.gradeLeader, 'campus', { grade_ids: '1' }, '所选范围超出了您的发布权限'],
    [people.head, 'campus', { school_id: '101' }, 135],
    // The publisher does not write to herself, nor to another school.
    [people.head, 'school', { school_id: '102', obj: '1' }, 23],
    [people.head, 'school', { grade_ids: '3', obj: '3' }, 2],
    [people.head, 'school', { person_ids: String(head!.id), obj: '1' }, '所选范围内没有接收人'],
    [people.subjectTeacher, 'school', { school_id: '101' }, '您没有发布权限'],
    [people.parentOfOne, 'class', { class_ids: '331' }, '您没有发布权限'],
  ]
  for (const [account, family, to, expected] of cases) {
    const client = new Client(server)
    await client.as(account)
    const { code, msg } = await client.ask(`api-notice/${family}/release`, { ...notice, ...to })
    const what = `${account.userName}, ${JSON.stringify(to)}`
    // A refusal is compared as code and message together, so being turned down for another reason
    // fails as well.
    if (typeof expected === 'string') expect([code, msg], what).toEqual([0, expected])
    else {
      const { data } = await client.ask<Page<Row>>(`api-notice/${family}/${paths[family]}`, { status: '1' })
      // The list lends only the id of its first record, which must be the notice just published;
      // the receipts are counted in the school itself. For class 331 that gives 36.
      expect(notices.find(data.records[0].id)?.receipts, what).toHaveLength(expected)
    }
  }
})

test('a timed notice stays with its publisher until its minute, a repeated one ends on its last day', async ({
  server,
  client,
}) => {
  let now = new Date('2026-09-01T08:00:00+08:00')
  // The school has to be replaced before its accounts are used, since people, messages and to-dos
  // all belong to one school. The clock is a function over `now`, so a later assignment moves the
  // time without building a new school.
  server.school = new School({ now: () => now, print: () => {} })
  const { people, messages, todos } = server.school
  const parent = new Client(server)
  const child = await parent.as(people.parentOfOne)
  await client.as(people.classTeacher)

  await client.ask('api-notice/class/release', {
    ...notice,
    class_ids: '331',
    auto_send: '1',
    send_time: '2026-09-01 10:30:00',
    is_repeat: '1',
    start_time: '2026-09-01',
    end_time: '2026-09-03',
    repeat_type: '1',
  })
  // One second before the sending time, the notice must be among the waiting ones for its
  // publisher and nowhere for the parent.
  now = new Date('2026-09-01T10:29:59+08:00')
  expect(await listed(client, 'class', 2)).toContain('明天带伞')
  expect(await listed(client, 'class', 1)).not.toContain('明天带伞')
  expect(await listed(parent, 'class')).not.toContain('明天带伞')
  expect(messages.of(child)).toEqual([])

  now = new Date('2026-09-01T10:30:00+08:00')
  // Nobody asks: the school looks at its clock by itself.
  await expect.poll(() => messages.of(child)).toMatchObject([{ title: '班级通知', menuKey: 'ClassNotice' }])
  expect(todos.of(child)).toMatchObject([{ type: 8, name: '明天带伞' }])
  expect(await listed(parent, 'class')).toContain('明天带伞')

  // The repetition covers 1, 2 and 3 September, so long after its end exactly three copies have
  // gone out and nothing is left waiting.
  now = new Date('2026-09-09T12:00:00+08:00')
  const all = await listed(client, 'class', 1)
  expect(all.filter(title => title === '明天带伞')).toHaveLength(3)
  expect(await listed(client, 'class', 2)).not.toContain('明天带伞')
})

test('repeated sending begins on its first day', async ({ server, client }) => {
  let now = new Date('2026-09-01T08:00:00+08:00')
  server.school = new School({ now: () => now, print: () => {} })
  await client.as(server.school.people.classTeacher)
  // First and last day are the same, which allows one sending. No sending time is set, so a
  // service that overlooked the start day would already send on 1 September.
  const day = { start_time: '2026-10-01', end_time: '2026-10-01', repeat_type: '1' }
  await client.ask('api-notice/class/release', { ...notice, class_ids: '331', is_repeat: '1', ...day })
  const sent = async () => (await listed(client, 'class', 1)).filter(title => title === notice.title)
  expect(await sent()).toEqual([])
  now = new Date('2026-12-01T08:00:00+08:00')
  expect(await sent()).toHaveLength(1)
})

test('nobody changes or removes what is another’s', async ({ server, client }) => {
  const { people, notices, classes } = server.school
  await client.as(people.classTeacher)
  const colleague = new Client(server)
  await colleague.as(people.gradeLeader)
  // Flag 1 asks for one's own texts and flag 2 for the public templates, as the checks below use
  // them.
  const texts = async (who: Client, list: string, flag = '1') =>
    (await who.ask<Page<Row>>(`api-notice/class/${list}`, { flag })).data.records

  const file = await client.upload('route.pdf', 'route', 'application/pdf')
  const fields = { title: '我的草稿', content: '未完', attachments: String(file.data.id) }
  await client.ask('api-notice/class/saveDraft', fields)
  const [draft] = await texts(client, 'draftList')
  const id = String(draft.id)
  expect(await texts(colleague, 'draftList')).toEqual([])
  // Reading another's draft gives an empty answer and deleting it is refused. That the draft
  // survived shows when its owner opens it further down.
  expect(await colleague.ask('api-notice/class/edit', { id })).toMatchObject({ code: 0, data: null })
  expect(await colleague.ask('api-notice/class/delModel', { id })).toMatchObject({ code: 0 })

  // A file that is taken off the form is still in the stored draft.
  await client.ask('api-public/delAttachment', { id: String(file.data.id) })
  expect(await client.ask('api-notice/class/edit', { id })).toMatchObject({
    data: { title: '我的草稿', attachments: [{ fileName: 'route.pdf' }] },
  })

  const [template] = await texts(colleague, 'modelList', '2')
  // Whoever writes from a public template takes its file off the own form, and it stays in the template.
  const head = new Client(server)
  await head.as(people.head)
  const shared = await head.upload('模板.pdf', 'form', 'application/pdf')
  const attachments = String(shared.data.id)
  const { title, content } = template
  // Title and content are saved unchanged, so that the list row read before still equals the row
  // compared after the colleague's attempt.
  await head.ask('api-notice/class/saveModel', { id: String(template.id), title, content, attachments })
  expect(await client.ask('api-public/delAttachment', { id: attachments })).toMatchObject({ code: 1 })
  expect(await client.ask('api-notice/class/edit', { id: String(template.id) })).toMatchObject({
    data: { attachments: [{ fileName: '模板.pdf' }] },
  })

  // Saving under the id of a public template leaves that template as it was and gives the
  // colleague a copy among the own ones.
  await colleague.ask('api-notice/class/saveModel', { id: String(template.id), title: '改过', content: '新' })
  expect(await texts(client, 'modelList', '2')).toContainEqual(template)
  expect(await texts(colleague, 'modelList')).toMatchObject([{ title: '改过' }])

  const sent = notices.publish({ to: classes.grade3class1 })
  expect(await colleague.ask('api-notice/class/delStore', { id: String(sent.id) })).toMatchObject({ code: 0 })
  // `toBe` asks for the very same object, so a notice removed and put back as a copy would not
  // pass.
  expect(notices.find(sent.id)).toBe(sent)
})

test('a draft is published once, from whichever phone', async ({ server, client }) => {
  const { people } = server.school
  await client.as(people.classTeacher)
  await client.ask('api-notice/class/saveDraft', { title: '春游', content: '周五' })
  const { data } = await client.ask<Page<Row>>('api-notice/class/draftList')
  // The id ties the release to the stored draft. The first release uses the draft up, so the same
  // request sent again finds nothing to publish and is refused.
  const draft = { ...notice, id: String(data.records[0].id), class_ids: '331' }
  expect(await client.ask('api-notice/class/release', draft)).toMatchObject({ code: 1 })
  expect(await client.ask('api-notice/class/release', draft)).toMatchObject({ code: 0 })
  expect((await client.ask<Page<Row>>('api-notice/class/draftList')).data.records).toEqual([])
})
