/*
 * Creates accounts, changes their passwords and personal data, and removes them with their
 * bindings. Registration and a forgotten password both rest on a code for the telephone, a change
 * on the old password. Whenever a password changes or an account ends, its sessions are ended and
 * the phones told why, except the one that asked.
 */
import type { Office } from '../office/office'
import { refuse, type Operations } from '../office/operation'
import { digest } from '../records/digest'
import type { Account } from '../records/types'
import type { TextCodes } from './text-codes'

const noPassword = digest('')

/** An account from its registration to its end: password and personal data. */
export class Registration {
  constructor(
    private readonly office: Office,
    private readonly codes: TextCodes,
  ) {
    office.people.teacherAndParent.openId = 'wechat-lin'
  }

  /**
   * What `endAll` gives back goes straight to the push service, so sessions end before the reason
   * is sent. Without `butFor` no session is spared.
   */
  #signOut(account: Account, why: string, butFor?: string): void {
    this.office.push.signOut(this.office.sessions.endAll(account, butFor), why)
  }

  #cancel(account: Account, acctToken: string): void {
    const { accounts, guardians } = this.office.directory
    this.#signOut(account, '账号已注销', acctToken)
    // The phone that asked for it knows already.
    this.office.sessions.end(acctToken)
    // Both lists are changed in place, because the directory and everyone who holds them must go
    // on seeing the same arrays. Staff entries aren't touched here.
    accounts.splice(accounts.indexOf(account), 1)
    const others = guardians.filter(guardian => guardian.account !== account)
    guardians.splice(0, Infinity, ...others)
  }

  readonly operations: Operations = {
    'api-user/regist': ({ fields }) => {
      const telephone = fields.text('username')
      // Checked before the code is redeemed, so an empty password is refused without touching the
      // code.
      const password = newPassword(fields.text('password'))
      this.codes.redeem(telephone, fields.text('verification_code'))
      if (this.office.directory.account(telephone)) refuse('该号码已注册，请直接登录')
      // The first name is made from the number: one that ends in 1234 becomes `用户1234`.
      this.office.directory.addAccount(telephone, `用户${telephone.slice(-4)}`, password)
    },
    'api-public/forgetPassword': ({ fields }) => {
      const telephone = fields.text('telephone')
      const password = newPassword(fields.text('password'))
      this.codes.redeem(telephone, fields.text('code'))
      const account = this.office.directory.account(telephone) ?? refuse('该号码还没有注册')
      account.password = password
      // Nobody is signed in for this request, so all sessions go.
      this.#signOut(account, '密码已重置，请重新登录')
    },
    'api-user/updatePassword': ({ fields, account, acctToken }) => {
      if (account.password !== fields.text('old_password')) refuse('旧密码不正确')
      // An empty password throws before the assignment, and the old one stays.
      account.password = newPassword(fields.text('password'))
      this.#signOut(account, '密码已修改，请重新登录', acctToken)
    },
    'api-user/cancelledUser': ({ account, acctToken }) => this.#cancel(account, acctToken),
    'api-user/removeWXBind': ({ account }) => {
      account.openId = ''
    },
    'api-user/getUserInfo': ({ account: { userName, contact, addr, email } }) => ({
      user_name: userName,
      contact,
      addr,
      email,
    }),
    // The telephone that comes along is empty: it is the account's name and stays.
    'api-user/userInfo': ({ fields, account }) => {
      account.userName = fields.text('username')
      for (const member of this.office.directory.staff) {
        // Staff entries hold a name of their own, which follows the account's at every school; an
        // empty name isn't passed on to them.
        if (member.account === account && account.userName) member.userName = account.userName
      }
      account.contact = fields.text('contact')
      account.addr = fields.text('addr')
      account.email = fields.text('email')
    },
  }
}

/** Passwords come as digests, which hide how long they are; only an empty one can be told. */
function newPassword(password: string): string {
  return !password || password === noPassword ? refuse('密码不能为空') : password
}
