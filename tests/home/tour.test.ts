/*
 * Walks through whatever the menus offer to ten visitors and fails if a page stays blank or the
 * school refuses a request. The addresses come from the simulated school's menu for one identity,
 * widened by the entries of nested list pages and by three tabs. While the browser goes from one
 * address to the next, a listener collects refusals, and these are judged together at the end.
 */
import type { School } from '../../school/school'
import { leaveTalks } from '../../school/seed/talks'
import { leaveWork } from '../../school/seed/waiting'
import { readAddress } from '../../src/platform/screen/address'
import { expect, test } from '../fixtures'

type Person = keyof School['people']

const menuList = '/pages/tab/index/menuList'
const tabs = ['/pages/tab/message/message', '/pages/tab/shoppingMall/index', '/pages/tab/my/my']

const visitors: [Person, identity?: number][] = [
  ['classTeacher'],
  ['gradeLeader'],
  ['head'],
  ['subjectTeacher'],
  ['parentOfTwo'],
  ['parentOfOne'],
  ['teacherAndParent', 0],
  ['teacherAndParent', 1],
  ['kindergartenTeacher'],
  ['kindergartenParent'],
]

/** All that a menu leads to, with what it keeps on pages of their own. */
function addresses(school: School, person: Person, identity: number): string[] {
  const menu = school.home.menu(school.people[person].identities()[identity]!)
  const paths = menu.flatMap(({ menuList: entries }) => entries.map(({ path }) => path))
  // Several entries may share an address; the set has it visited once.
  return [...new Set([...paths.flatMap(withList), ...tabs])]
}

/**
 * A list page carries its entries as JSON in its own address. They may be list pages in turn,
 * hence the recursion; any other path comes back alone.
 */
function withList(path: string): string[] {
  if (!path.startsWith(menuList)) return [path]
  const entries = JSON.parse(readAddress(path).parameters.list!) as { path: string }[]
  return [path, ...entries.flatMap(entry => withList(entry.path))]
}

for (const [person, identity = 0] of visitors) {
  test(`${person} ${identity} finds nothing broken behind any entry`, async ({ app, school }) => {
    leaveTalks(school)
    leaveWork(school)
    await app.page.context().grantPermissions(['geolocation'])
    await app.page.context().setGeolocation({ latitude: 30.25, longitude: 120.16 })

    // Shared with the listener below, so that a refusal names the address being visited when its
    // response comes in.
    let place = ''
    const refused: string[] = []
    app.page.on('response', async response => {
      const [, operation] = /\/schoolApp\/v1\/([^?]+)/.exec(response.url()) ?? []
      const asked = `${place}: ${operation ?? response.url()}`
      if (response.status() >= 400) return refused.push(`${asked} ${response.status()}`)
      if (!operation) return
      // A body that is not JSON counts as no answer and is passed over; otherwise any code but 1
      // is a refusal, even with status 200.
      const answer = (await response.json().catch(() => undefined)) as
        { code: number; msg: string } | undefined
      if (answer && answer.code !== 1) refused.push(`${asked} ${answer.msg}`)
    })

    await app.as(school.people[person], identity)
    await app.open('pages/tab/index/index')
    for (place of addresses(school, person, identity)) {
      await app.page.evaluate(address => (location.hash = address), place)
      await app.shows(place.split('?')[0]!)
      // Requests must be finished before the next address, or their refusals would be noted under
      // the wrong place.
      await app.settles()
      await expect(app.top, `${place} should not be blank`).toHaveText(/\S/)
    }
    expect(refused).toEqual([])
  })
}
