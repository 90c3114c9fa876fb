/*
 * Keeps the talks between two people and the groups, with their messages and unread marks, in
 * memory. A request names a dialog by number or by its two people; sending then goes through
 * `write`, which stores the message, moves the dialog to the front, marks it unread and pushes it
 * to the other readers. People are matched by identity, whereas unread marks and pushes go by
 * telephone. `AddressBook` is asked only before a new talk of two begins.
 */
import type { Office } from '../office/office'
import { refuse, type Call, type Operations } from '../office/operation'
import type { Account, Identity, SchoolClass } from '../records/types'
import type { AddressBook } from './address-book'
import { isSame, ownAmong, personOf, type Person } from './person'

interface Message {
  from: Person
  to: Person
  content: string
  time: string
}

export interface Dialog {
  id: number
  readonly members: Person[]
  /** Of a group: it stands on the receiver's side of what its members write. */
  group?: Person
  messages: Message[]
  /** Telephones of those who have not read it to its end. */
  unread: Set<string>
}

interface Report {
  by: string
  reason: string
  dialogId?: number
  about: string
}

/** Who writes to whom. */
export class Dialogs {
  /** The one with the newest message first. */
  readonly dialogs: Dialog[] = []
  /** What the school was told about what somebody has written. */
  readonly reports: Report[] = []

  constructor(
    private readonly office: Office,
    private readonly book: AddressBook,
  ) {}

  /** The talk of two people, begun where there was none. */
  between(one: Identity, other: Identity): Dialog {
    // Looks for an existing talk first, so two people share one dialog whichever of them begins.
    const members = [personOf(one), personOf(other)]
    return this.#find(members) ?? this.#add(() => members)
  }

  /**
   * A group greets its members by itself. That of a class has its class teacher and its families, whoever they
   * are by then.
   */
  found(name: string, of: SchoolClass | Identity[], greeting: string, time?: string): Dialog {
    const { directory } = this.office
    const group = { userId: this.office.nextId(), cid: '', userName: name, telephone: '' }
    // A given list of identities stays fixed, while for a class the holders and parents are looked
    // up anew on each call.
    const members = () =>
      Array.isArray(of) ? of : [...directory.holders('classTeacher', of), ...directory.parentsOf(of)]
    const dialog = this.#add(() => members().map(personOf), group)
    // Stored without `write`, so the greeting causes neither a push nor an unread mark.
    dialog.messages.push({ from: group, to: group, content: greeting, time: time ?? this.office.time() })
    return dialog
  }

  write(dialog: Dialog, from: Person, content: string, time = this.office.time()): void {
    const { id, members, group, messages, unread } = dialog
    // A group receives its own messages; otherwise it is the other member, or the sender where no
    // other is found.
    const to = group ?? members.find(member => !isSame(member, from)) ?? from
    messages.push({ from, to, content, time })
    // The dialog must already be in the list: an index of -1 would remove the last one instead.
    this.dialogs.splice(this.dialogs.indexOf(dialog), 1)
    this.dialogs.unshift(dialog)

    const openPage = `/pages_message/chat/chat?dialogId=${id}${group ? `&groupId=${group.userId}` : ''}`
    const title = group ? `${from.userName}（${group.userName}）` : from.userName
    // A Set of telephones, so somebody who is in a group both as teacher and as parent gets one
    // push.
    const receivers = new Set(members.filter(this.#stillReads).map(({ telephone }) => telephone))
    receivers.delete(from.telephone)
    // Whoever writes counts as having read the dialog.
    unread.delete(from.telephone)
    for (const telephone of receivers) {
      unread.add(telephone)
      this.office.push.send({ telephone }, { dialogId: id, openPage, title, content })
    }
  }

  /** Newest first. */
  of(account: Account): Dialog[] {
    // Dialogs without messages are left out, which `rowOf` relies on. `filter` makes a new array,
    // so the sort leaves `dialogs` as it stands.
    return this.dialogs
      .filter(({ members, messages }) => messages.length && ownAmong(members, account))
      .sort((a, b) => b.messages.at(-1)!.time.localeCompare(a.messages.at(-1)!.time))
  }

  /** A parent who has left a child hears no more of its class. */
  readonly #stillReads = (member: Person): boolean => {
    // A telephone without an account yields false, so it gets no push and no unread mark.
    const account = this.office.directory.account(member.telephone)
    return Boolean(account && ownAmong([member], account))
  }

  #add(members: () => Person[], group?: Person): Dialog {
    const dialog: Dialog = {
      id: this.office.nextId(),
      // A getter, so each read sees the current members of a class group. Copying the dialog with
      // a spread would freeze them.
      get members() {
        return members()
      },
      group,
      messages: [],
      unread: new Set(),
    }
    this.dialogs.unshift(dialog)
    return dialog
  }

  /**
   * Groups are passed over, so two people who share one still get a talk of their own.
   */
  #find([one, other]: Person[]): Dialog | undefined {
    const holds = ({ members }: Dialog, person?: Person) =>
      members.some(member => person && isSame(member, person))
    return this.dialogs.find(dialog => !dialog.group && holds(dialog, one) && holds(dialog, other))
  }

  /** By its number, only for its members. */
  #named({ fields, account }: Call): Dialog | undefined {
    // Without a number the callers fall back on the pair of people. A number that is unknown, or
    // of a dialog the account is not in, is refused.
    if (!fields.has('dialog_id')) return undefined
    const id = fields.number('dialog_id')
    return this.of(account).find(dialog => dialog.id === id) ?? refuse('对话不存在')
  }

  /** Who asks, and whom they want to talk to. The name and the telephone of the sender count for nothing. */
  #pair({ fields, account, identity }: Call): [Identity, Identity] {
    const named = fields.number('send_user_id')
    // An id that is not one of the account's own identities falls back to the one in use, so
    // nobody can send under another's id.
    const own = account.identities().find(({ id }) => id === named) ?? identity
    const receiver = this.office.directory
      .account(fields.text('accept_telephone'))
      ?.identities()
      .find(({ id }) => id === fields.number('accept_user_id'))
    return [own, receiver ?? refuse('找不到收信人')]
  }

  #begun(call: Call): Dialog {
    const [own, receiver] = this.#pair(call)
    // A talk that exists goes on even if the two no longer stand in each other's address book.
    const isNew = !this.#find([personOf(own), personOf(receiver)])
    if (isNew && !this.book.reaches(own, receiver)) refuse('对方不在您的通讯录中')
    return this.between(own, receiver)
  }

  readonly operations: Operations = {
    'api-msg/msgDialogList': ({ account }) => this.of(account).map(dialog => rowOf(dialog, account)),
    'api-msg/msgLookUp': call => {
      // Looking up a pair that has no talk yet returns an empty list and creates nothing.
      const dialog = this.#named(call) ?? this.#find(this.#pair(call).map(personOf))
      dialog?.unread.delete(call.account.telephone)
      return dialog ? messagesOf(dialog) : []
    },
    'api-msg/sendMsg': call => {
      const { fields, account } = call
      const content = fields.text('content')
      if (!content.trim()) refuse('内容不能为空')
      const dialog = this.#named(call) ?? this.#begun(call)
      // A sender is found in either case: `#named` returns dialogs that the account belongs to,
      // and `#begun` puts its own identity among the members.
      this.write(dialog, ownAmong(dialog.members, account, fields.number('send_user_id'))!, content)
      return messagesOf(dialog)
    },
    'api-public/whistle': ({ fields, account }) => {
      this.reports.push({
        by: account.telephone,
        reason: fields.text('reason'),
        dialogId: fields.number('dialog_id'),
        about: fields.text('accept_telephone'),
      })
    },
  }
}

function rowOf({ id, group, messages, unread }: Dialog, { telephone }: Account) {
  // The newest message stands last and gives the row its names, time and preview.
  const { from, to, content, time } = messages.at(-1)!
  return {
    id,
    groupId: group?.userId,
    sendTelephone: from.telephone,
    sendUserName: from.userName,
    acceptUserName: to.userName,
    updateTime: time,
    readFlag: unread.has(telephone) ? 1 : 0,
    schoolWxmpImMsg: { content },
  }
}

function messagesOf({ id, messages }: Dialog) {
  return messages.map(({ from, to, content, time }) => ({
    dialogId: id,
    sendUserId: from.userId,
    sendCid: from.cid,
    sendUserName: from.userName,
    sendTelephone: from.telephone,
    acceptUserId: to.userId,
    acceptCid: to.cid,
    acceptUserName: to.userName,
    acceptTelephone: to.telephone,
    content,
    creationTime: time,
  }))
}
