import type { Account, Identity } from '../records/types'

/** Somebody who writes or is written to: one identity of an account. */
export interface Person {
  /** As the identities have it: the staff member's or the child's. */
  userId: number
  cid: string
  userName: string
  /** A group has none. */
  telephone: string
}

export function personOf({ id, cid, currentName, telephone }: Identity): Person {
  return { userId: id, cid, userName: currentName, telephone }
}

/** The two parents of a child share its id, but no telephone. */
export function isSame(one: Person, other: Person): boolean {
  return one.userId === other.userId && one.telephone === other.telephone
}

/** Which of these people an account is: the one with this id, if it may choose. */
export function ownAmong(people: Person[], account: Account, id?: number): Person | undefined {
  const held = new Set(account.identities().map(identity => identity.id))
  const own = people.filter(({ telephone, userId }) => telephone === account.telephone && held.has(userId))
  return own.find(({ userId }) => userId === id) ?? own[0]
}
