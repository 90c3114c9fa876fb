/*
 * Plays a family's part on the kindergarten pages and compares what the screen shows with what the
 * school behind them holds. The page tests act through `app`, while `school` is the state both
 * sides share: the tests read its requests and people, change them directly, and make chosen
 * answers fail. Such a failure has to be set before the tap that sends the request. The last test
 * leaves the pages out and asks the service itself, so its refusals count even where a page would
 * offer no button.
 */
import { test as schoolTest } from '../school/client'
import { expect, test } from '../attendance/school-day'
import type { Phone } from '../fixtures'

const persons = 'pages_kindergarten/stuList/Managementindex'
const own = 'pages_kindergarten/stuList/modifymessage'
const records = 'pages_kindergarten/stuList/pickUpList'
const added = 'api-baby/addBabyRelationship'
const snapshots = 'api-baby/selSnapshot'

const png = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

/**
 * The title matches as a substring of the whole card, so it has to be text that no other card on
 * the page contains.
 */
const card = (app: Phone, title: string) => app.top.locator('.card', { hasText: title })

async function photograph(app: Phone, title: string, opener: string) {
  // The opener may be a label or visible text. Both searches together must lead to one element,
  // since a tap on several matches fails.
  const button = card(app, title).getByLabel(opener).or(card(app, title).getByText(opener))
  await app.choosePictures([button, '相册'], ['face.png'], png)
}

test('a grandmother is entered by the main account, and seen when she comes', async ({ app, school }) => {
  const [parent] = school.people.kindergartenParent.identities()
  const child = school.directory.student(parent!.id)!
  await app.as(school.people.kindergartenParent)
  await app.open(persons)
  await app.tap('家长信息')
  await app.shows(own)
  await app.tap('添加接送人')
  const save = () => app.tap(card(app, '接送人3').getByText('确定'))
  // Tapped with nothing filled in. The checks run in the order relationship, telephone, photo, so
  // each message below appears only once the field before it is right.
  await save()
  await app.toast('请选择关系')
  await app.tap(card(app, '接送人3').getByText('请选择'))
  await app.tap(app.page.getByRole('option', { name: '奶奶', exact: true }))
  // Six digits are too few and twelve too many, and a space or a plus sign is refused as well. The
  // seven digits that follow pass, because the next complaint is about the photo.
  for (const telephone of ['123456', '123456789012', '1380000 000', '+8613800000']) {
    await app.fill('请输入手机号码', telephone)
    await save()
    await app.toast('请输入正确的手机号码')
  }
  await app.fill('请输入手机号码', '1234567')
  await save()
  await app.toast('请上传照片')
  await photograph(app, '接送人3', '上传照片')
  // The stored address replaces the picture only when the upload is through, so this wait keeps
  // the save below from running ahead of it.
  await expect(card(app, '接送人3').getByAltText('').first()).toHaveAttribute('src', /\/files\//)

  // The first step back only warns about the unsent person. The card is still used afterwards, so
  // the page must not have closed.
  await app.back()
  await app.toast(/未提交/)
  school.fail(added, { code: 0, msg: '照片中没有人脸' })
  await save()
  await app.toast('照片中没有人脸')
  // Without this wait the number could be read before a late refresh had the chance to empty the
  // form.
  await app.settles()
  await expect(card(app, '接送人3').getByPlaceholder('请输入手机号码')).toHaveValue('1234567')
  // Its answer gets lost, and the first look for it as well: the second tap finds her there, as she was sent.
  school.fail(added, { lost: true })
  school.fail('api-baby/selUserRelationshipList', { drop: true })
  await save()
  await app.toast('没有收到回应，可能已经成功，请核对后再试')
  // Found by its input instead of its title: once the stored grandmother appears as 接送人3, the
  // unsent form moves on to 接送人4. The locator is resolved anew at each use and follows it there.
  const form = app.top.locator('.card', { has: app.page.getByPlaceholder('请输入手机号码') })
  await app.fill('请输入手机号码', '7654321')
  await app.tap(form.getByText('确定'))
  await app.toast('上次提交的内容已经成功，请核对后再提交')
  await expect(card(app, '接送人3')).toContainText('1234567')
  await app.tap('删除接送人4')

  // The tap with 7654321 sent no second person. The child had three people before, the account
  // itself and two others, so four means she was entered once.
  expect(school.calls(added)).toHaveLength(1)
  expect(school.pickUps.of(child)).toHaveLength(4)
  const grandmother = school.pickUps.of(child).at(-1)!
  expect(grandmother).toMatchObject({ relationship: '奶奶', telephone: '1234567' })
  school.pickUps.come(child, grandmother)
  await app.open(records)
  const latest = app.top.getByRole('listitem').first()
  await expect(latest).toContainText('奶奶2026-09-08于10:30 南门出口摄像头，请关注！')
  // Anchored at the end only, because the page may put a host or a prefix before the stored path.
  await expect(latest.locator('.avatar')).toHaveAttribute('src', new RegExp(`${grandmother.image}$`))
  await expect(latest.getByLabel('查看抓拍照片').locator('img')).toHaveAttribute('src', /girl-woman-out/)

  // Times are compared as text. '2026-09-08 10:29:00' sorts before the limit and stays, while
  // '2026-09-08 10:30:00' is longer with the same beginning, sorts after it and drops out, so her
  // own visit is not among the earlier ones.
  const earlier = school.gateRecords
    .knownDays('2026-08-01', '2026-09-08')
    .flatMap(day => school.gateRecords.passages(child, day))
    .filter(({ time }) => time < '2026-09-08 10:30')
  // Guards the next line, which would pass on an empty list without showing anything.
  expect(earlier.length).toBeGreaterThan(10)
  expect(earlier.map(passage => school.pickUps.with(child, passage))).not.toContain(grandmother)
})

test('of two who are being entered, the second stays while the first is sent', async ({ app, school }) => {
  await app.as(school.people.kindergartenParent)
  await app.open(own)
  await app.tap('添加接送人')
  await app.tap('添加接送人')
  const telephone = (title: string) => card(app, title).getByPlaceholder('请输入手机号码')
  await telephone('接送人3').fill('13900000001')
  await telephone('接送人4').fill('13900000002')
  await app.tap(card(app, '接送人3').getByText('请选择'))
  await app.tap(app.page.getByRole('option', { name: '奶奶', exact: true }))
  await photograph(app, '接送人3', '上传照片')
  await expect(card(app, '接送人3').getByAltText('').first()).toHaveAttribute('src', /\/files\//)
  await app.tap(card(app, '接送人3').getByText('确定'))
  await app.toast('新增成功')
  // The saved card no longer has an input, while the other form keeps both its number 4 and what
  // was typed. Reading the people anew after a save must therefore not rebuild the unsent forms.
  await expect(telephone('接送人3')).toHaveCount(0)
  await expect(telephone('接送人4')).toHaveValue('13900000002')
})

test('the own relationship and photo go out at once; who is deleted stays away', async ({ app, school }) => {
  const [parent] = school.people.kindergartenParent.identities()
  const child = school.directory.student(parent!.id)!
  const [self, mother, grandmother] = school.pickUps.of(child)
  // Changes the school's own object before the page is opened. While the main account has no
  // photo, the page shows a note in place of the button for adding people, and the button appears
  // after the upload below.
  self!.image = ''
  await app.as(school.people.kindergartenParent)
  await app.open(own)
  await app.sees('3.仅限主账号添加接送人。')
  await expect(app.top.getByText('添加接送人', { exact: true })).toHaveCount(0)
  await app.tap(card(app, '当前账号接送人').getByText('爸爸'))
  await app.tap(app.page.getByRole('option', { name: '外公' }))
  await app.toast('修改成功')
  // Compared as a whole, so a photo field sent along with the relationship would fail here.
  expect(school.calls('api-baby/editHostUserImage').at(-1)!.fields).toEqual({ relationship: '外公' })
  await photograph(app, '当前账号接送人', '上传照片')
  await expect(app.top.getByText('添加接送人', { exact: true })).toBeVisible()
  // `self` was taken before the page changed anything. It shows the new values because the school
  // alters the same object.
  expect(self).toMatchObject({
    relationship: '外公',
    image: expect.stringMatching(/^\/schoolApp\/files/) as unknown,
  })

  await app.tap('删除接送人1')
  await app.sees('确认删除该接送人吗')
  await app.tap('确认')
  await app.toast('删除成功')
  // The numbers close up: with the mother gone, the grandmother moves from 接送人2 to 接送人1.
  await expect(card(app, '接送人1')).toContainText('外婆')
  expect(school.pickUps.of(child)).toHaveLength(2)

  // Who fetched the child last week is settled, whoever is deleted or photographed since.
  grandmother!.image = self!.image
  // Five days, Monday to Friday. The set must hold the mother and nobody else, so it also fails if
  // the week had no passages at all.
  const lastWeek = school.gateRecords
    .knownDays('2026-08-31', '2026-09-04')
    .flatMap(day => school.gateRecords.passages(child, day))
  expect(new Set(lastWeek.map(passage => school.pickUps.with(child, passage)))).toEqual(new Set([mother]))
})

test('the other parent sees who comes, and changes nobody', async ({ app, school }) => {
  const { directory, classes } = school
  // Exactly two people fetch this child, so the other parent's page has the own card and one more,
  // which belongs to the main account.
  const child = directory.studentsIn(classes.kindergarten1).find(one => school.pickUps.of(one).length === 2)!
  const [, other] = directory.guardians.filter(({ student }) => student === child)
  await app.as(other!.account)
  await app.open(own)
  await expect(card(app, '接送人1')).toContainText('主账号')
  await expect(card(app, '当前账号接送人')).not.toContainText('主账号')
  // One chance to replace a photo remains on the whole page, while deleting and the notes are
  // absent.
  await expect(app.top.getByText('重新上传')).toHaveCount(1)
  await expect(app.top.getByLabel('删除接送人1')).toHaveCount(0)
  await expect(app.top.getByText('注：')).toHaveCount(0)
})

test('the calendar leads from month to month, and back when a day does not come', async ({ app, school }) => {
  await app.as(school.people.kindergartenParent)
  await app.open(records, { selDate: '2026-08-31' })
  await app.sees('2026年8月')
  const count = app.top.locator('.count')
  // Kept to compare with later: both the way back from September and the refused swipe must end at
  // these same figures.
  const figures = (await count.textContent())!
  expect(figures).toMatch(/^本月签到\d+天，未签到\d+天$/)
  expect(school.calls(snapshots).at(-1)!.fields).toEqual({ snapTime: '2026-08-31' })
  const strip = app.top.locator('.strip')
  // Sends real touch events through the browser's debugging protocol. A swipe of 160 goes in eight
  // steps of 20 pixels, starting at the middle of the strip, and the closing event must carry no
  // touch points.
  const swipe = async (by: number) => {
    const { x, y, width } = (await strip.boundingBox())!
    const hand = await app.page.context().newCDPSession(app.page)
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', away = 0) =>
      hand.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: type === 'touchEnd' ? [] : [{ x: x + width / 2 + away, y: y + 20 }],
      })
    await touch('touchStart')
    for (let part = 1; part <= 8; part++) await touch('touchMove', (by * part) / 8)
    await touch('touchEnd')
  }
  // The folded calendar moves by a week, from 31 August to 7 September. Unfolded, it moves by a
  // month and keeps the day, from 7 September to 7 August.
  await swipe(-160)
  await app.sees('2026年9月')
  await expect.poll(() => school.calls(snapshots).at(-1)?.fields).toEqual({ snapTime: '2026-09-07' })
  await app.tap('展开日历')
  await swipe(160)
  await expect.poll(() => school.calls(snapshots).at(-1)?.fields).toEqual({ snapTime: '2026-08-07' })
  await app.sees('2026年8月')
  await expect(count).toHaveText(figures)

  // The refused swipe would have led to July. Month, figures and the pressed day all have to stay
  // with 7 August.
  school.fail(snapshots, { code: 0, msg: '摄像头正在维护' })
  await swipe(160)
  await app.toast('摄像头正在维护')
  await app.sees('2026年8月')
  await expect(count).toHaveText(figures)
  await expect(app.top.locator('[aria-pressed=true]')).toHaveAttribute('aria-label', '2026-08-07')
})

schoolTest(
  'families see their own child at the gate, and only the main account lets others in',
  async ({ client, server }) => {
    const { school } = server
    const { people, directory, classes } = school
    const [first, second] = directory.studentsIn(classes.kindergarten1)
    const [self, mother] = school.pickUps.of(first!)
    const { data: foreign } = await client
      .as(people.parentOfOne)
      .then(() => client.upload('a.txt', 'words', 'text/plain'))
    const ask = (path: string, fields: Record<string, string>) => client.ask(`api-baby/${path}`, fields)

    await client.as(people.kindergartenParent)
    const person = { relationship: '奶奶', telephone: '13800000000' }
    // An outside address, another account's upload, a path that was made up and no picture at all.
    // The second argument of `expect` names the one that failed.
    for (const image of ['https://example.com/a.png', foreign.fileUrl, '/schoolApp/files/1-2/a.png', '']) {
      expect(await ask('addBabyRelationship', { ...person, image }), image).toMatchObject({ code: 0 })
    }
    // The account's own entry cannot be deleted, not even by the main account.
    expect(await ask('delBabyRelationship', { id: String(self!.id) })).toMatchObject({ code: 0 })
    expect(
      await ask('selSnapshot', { snapTime: school.today(), personCode: second!.personCode }),
    ).toMatchObject({ code: 0 })

    // Takes the first two guardians whose child has exactly two people. The next check makes sure
    // they share one child, since everything below relies on it.
    const [main, partner] = directory.guardians.filter(
      ({ student }) => school.pickUps.of(student).length === 2 && student.classId === 341,
    )
    expect(main!.student).toBe(partner!.student)
    const [mainPerson] = school.pickUps.of(main!.student)
    const send = (personCode: string) => {
      const fields = new FormData()
      fields.append('person_code', personCode)
      fields.append('file', new File([png], 'face.png', { type: 'image/png' }))
      return client.ask('api-public/faceImage', fields)
    }
    await client.as(partner!.account)
    expect(await send(mainPerson!.personCode)).toMatchObject({ code: 0 })
    expect(await send(mother!.personCode)).toMatchObject({ code: 0 })
    expect(await ask('delBabyRelationship', { id: String(mother!.id) })).toMatchObject({ code: 0 })
    await client.as(main!.account)
    // The same upload that was refused to the partner succeeds for the main account, here for the
    // second person of its child.
    expect(await send(school.pickUps.of(main!.student)[1]!.personCode)).toMatchObject({ code: 1 })

    const range = { startTime: school.today(), endTime: school.today() }
    // One question about the second child, put by three accounts; only the kindergarten teacher
    // gets an answer. `as const` keeps the names narrow enough to index `people`.
    for (const [who, code] of [
      ['kindergartenTeacher', 1],
      ['classTeacher', 0],
      ['kindergartenParent', 0],
    ] as const) {
      await client.as(people[who])
      expect(
        await ask('selStatisticsDetails', { ...range, studentId: String(second!.studentId) }),
        who,
      ).toMatchObject({ code })
    }
  },
)
