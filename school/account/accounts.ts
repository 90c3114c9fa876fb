import { refuse, type Operations } from '../office/operation'
import type { School } from '../school'

/** Signing in and out, and whom an account can be. */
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
