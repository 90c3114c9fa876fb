/*
 * Looks accounts up in the office's directory and keeps their sessions there: login starts one for
 * the caller's cid, logout ends the one whose token came along. An unknown name and a wrong
 * password get the same refusal.
 */
import type { Office } from '../office/office'
import { refuse, type Operations } from '../office/operation'

/** Signing in and out, and whom an account can be. */
export class Accounts {
  constructor(private readonly office: Office) {}

  readonly operations: Operations = {
    'api-user/login': ({ fields, cid }) => {
      const account = this.office.directory.account(fields.text('username'))
      if (account?.password !== fields.text('password') || !account) refuse('账号或密码错误')
      return { acctToken: this.office.sessions.start(account, cid).acctToken }
    },
    'api-user/wxmpLogout': ({ account, acctToken }) => account && this.office.sessions.end(acctToken),
    'api-user/getUserRole': ({ account }) => account.identities(),
  }
}
