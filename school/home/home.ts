/*
 * Answers what the home screen asks for and remembers which accounts are signed in on the
 * classroom's large screen. The menu is chosen by menuOf from the identity, its posts and the day,
 * and each entry is then joined with the card data that the office has for its key.
 */
import type { Office } from '../office/office'
import type { Operations } from '../office/operation'
import type { Account, Identity } from '../records/types'
import { menuOf, toItem } from './menu'

/** The home screen: menu, large screen in the classroom. */
export class Home {
  /** Who left the classroom's large screen signed in. */
  readonly #onLargeScreen = new Set<Account>()

  constructor(private readonly office: Office) {
    // This account counts as signed in from the start, until it signs itself out.
    this.signInOnLargeScreen(office.people.gradeLeader)
  }

  signInOnLargeScreen(account: Account): void {
    this.#onLargeScreen.add(account)
  }

  menu(identity: Identity) {
    const groups = menuOf({
      identity,
      kindergarten: identity.organizeName.endsWith('幼儿园'),
      holds: post => this.office.directory.holdsPost(identity, post),
      today: this.office.today(),
    })
    // Groups must keep their order here, because the place of a group decides how it looks.
    return groups.map(({ name, links, entries }) => ({
      groupName: name,
      type: links ? 3 : 1,
      menuList: entries.map(one => toItem(one, this.office.cards.of(one.key ?? '', identity))),
    }))
  }

  readonly operations: Operations = {
    'api-home/selHome': ({ identity }) => {
      const picture = identity.organizeName.endsWith('幼儿园') ? 'kindergarten' : 'school'
      return {
        headData: { classCode: `/schoolApp/images/home/${picture}.svg` },
        data: this.menu(identity),
      }
    },
    'api-home/getMenuByPhotograph': ({ identity }) =>
      identity.identity === 1 && identity.classId !== undefined ? 1 : 0,
    'api-home/isLogin': ({ account }) => (this.#onLargeScreen.has(account) ? 1 : 0),
    'api-home/doOUt': ({ account }) => void this.#onLargeScreen.delete(account),
  }
}
