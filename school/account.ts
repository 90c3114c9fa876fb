/*
 * Signs people in and out against the school's directory and sessions, and tells whom an account
 * can be. Login finds the account by its user name, compares passwords, and hands back only the
 * token of the session it started.
 */
import { refuse, type Operations } from './operation'
import type { School } from './school'

/** Accounts: signing in and out, registration, binding children, applying as a teacher, personal data. */
export class Accounts {
  constructor(private readonly school: School) {}

  readonly operations: Operations = {
    'api-user/login': ({ fields, cid }) => {
      const account = this.school.directory.account(fields.text('username'))
      if (account?.password !== fields.text('password') || !account) refuse('账号或密码错误')
      return { acctToken: this.school.sessions.start(account, cid).acctToken }
    },
    'api-user/wxmpLogout': ({ account, acctToken }) => account && this.school.sessions.end(acctToken),
    'api-user/getUserRole': ({ account }) => account.identities(),
  }
}
