import { randomUUID } from 'node:crypto'
import type { Account, Identity } from '../records/types'
import { refuse } from './operation'

interface Session {
  acctToken: string
  account: Account
  /** Push client id of the phone. */
  cid: string
}

/** Who is signed in where. */
export class Sessions {
  readonly #open = new Map<string, Session>()

  start(account: Account, cid = ''): Session {
    this.#claim(cid)
    const session = { acctToken: randomUUID(), account, cid }
    this.#open.set(session.acctToken, session)
    return session
  }

  /** Refuses without a valid token; remembers the phone, whose push client id may be younger than the sign-in. */
  account(acctToken: string, cid = ''): Account {
    const session = this.#open.get(acctToken) ?? refuse('请先登录', 2001)
    if (cid && cid !== session.cid) {
      this.#claim(cid)
      session.cid = cid
    }
    return session.account
  }

  /** The identity of a role token; nothing without a token. */
  identity(account: Account, token: string): Identity | undefined {
    if (!token) return undefined
    return (
      account.identities().find(identity => identity.token === token) ??
      refuse('当前身份已失效，请重新选择身份')
    )
  }

  end(acctToken: string): void {
    this.#open.delete(acctToken)
  }

  /** On every phone, or on every other than the caller's; gives the phones, so that they can be told. */
  endAll(account: Account, butFor?: string): string[] {
    const ending = [...this.#open.values()].filter(
      session => session.account === account && session.acctToken !== butFor,
    )
    for (const { acctToken } of ending) this.end(acctToken)
    return ending.map(({ cid }) => cid)
  }

  phonesOf(telephone: string): string[] {
    return [...this.#open.values()]
      .filter(({ account, cid }) => cid && account.telephone === telephone)
      .map(({ cid }) => cid)
  }

  /** A phone gets the messages of the account that it used last, nobody else's. */
  #claim(cid: string): void {
    for (const session of this.#open.values()) if (cid && session.cid === cid) session.cid = ''
  }
}
