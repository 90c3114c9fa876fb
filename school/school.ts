import { Accounts } from './account/accounts'
import { Applications } from './account/applications'
import { Attachments } from './office/attachments'
import { Binding } from './account/binding'
import { Fields } from './office/fields'
import { Gate } from './gate/gate'
import { Ground } from './office/ground'
import { Home } from './home/home'
import { Leave } from './leave/leave'
import { LeaveDecisions } from './leave/leave-decisions'
import { Lookups } from './office/lookups'
import { Messages } from './office/messages'
import { NoticeReceipts } from './notices/notice-receipts'
import { NoticeTexts } from './notices/notice-texts'
import { Notices } from './notices/notices'
import { Answer, refuse, Refusal, type Call, type Operations, type UploadedFile } from './office/operation'
import { Points } from './home/points'
import { Portraits } from './account/portraits'
import { Push } from './office/push'
import { Directory } from './records/directory'
import { Registration } from './account/registration'
import { Releases } from './account/releases'
import { seedPeople } from './seed/people'
import { Sessions } from './office/sessions'
import { SimpleLeave } from './leave/simple-leave'
import { StaffLeave } from './leave/staff-leave'
import { TextCodes } from './account/text-codes'
import { Todos } from './office/todos'

export interface Asked {
  path: string
  entries?: Iterable<[string, unknown]>
  headers?: Record<string, string | undefined>
  file?: UploadedFile
}

export interface Envelope {
  code: number
  msg: string
  data: unknown
}

/**
 * The school: its records, and what it answers.
 *
 * A feature is a class in a file of its own and one line here, above `#operations`, which finds its `operations`.
 * Its constructor fills its first records and may use everything that stands above it.
 */
export class School extends Ground {
  readonly directory = new Directory()
  readonly #seed = seedPeople(this.directory)
  /** Accounts to sign in as. */
  readonly people = this.#seed.people
  readonly classes = this.#seed.classes

  readonly sessions = new Sessions()
  readonly push = new Push(this.sessions)
  readonly messages = new Messages(this)
  readonly todos = new Todos(this)
  readonly attachments = new Attachments(this)
  readonly lookups = new Lookups(this)

  readonly account = new Accounts(this)
  readonly codes = new TextCodes(this)
  readonly registration = new Registration(this)
  readonly binding = new Binding(this)
  readonly applications = new Applications(this)
  readonly releases = new Releases(this)
  readonly home = new Home(this)
  readonly portraits = new Portraits(this)
  readonly points = new Points(this)
  readonly gate = new Gate(this)
  readonly noticeTexts = new NoticeTexts(this)
  readonly notices = new Notices(this)
  readonly noticeReceipts = new NoticeReceipts(this)
  readonly leave = new Leave(this)
  readonly staffLeave = new StaffLeave(this)
  readonly leaveDecisions = new LeaveDecisions(this)
  readonly simpleLeave = new SimpleLeave(this)

  readonly #operations = collect(Object.values(this))

  answers(path: string): boolean {
    return Object.hasOwn(this.#operations, path)
  }

  async answer({ path, entries, headers = {}, file }: Asked): Promise<Envelope> {
    const fields = new Fields(entries)
    this.remember({ path, fields: fields.all(), headers })
    this.lookAtClock()
    try {
      const data = await this.#operations[path](this.#call(fields, headers, file))
      if (data instanceof Answer) return { ...data }
      return { code: 1, msg: '操作成功', data: data ?? null }
    } catch (error) {
      if (error instanceof Refusal) return { code: error.code, msg: error.message, data: null }
      console.error(path, error)
      return { code: 500, msg: '服务器错误', data: null }
    }
  }

  #call(fields: Fields, headers: Record<string, string | undefined>, file?: UploadedFile): Call {
    const { token = '', accttoken: acctToken = '', cid = '' } = headers
    const { sessions } = this
    return {
      fields,
      file,
      cid,
      acctToken,
      get account() {
        return sessions.account(acctToken, cid)
      },
      get anyIdentity() {
        return sessions.identity(this.account, token)
      },
      get identity() {
        return this.anyIdentity ?? refuse('请先选择身份')
      },
    }
  }
}

function collect(parts: unknown[]): Operations {
  const all: Operations = {}
  for (const { operations } of parts as { operations?: Operations }[]) {
    for (const [path, operation] of Object.entries(operations ?? {})) {
      if (path in all) throw new Error(`Two features answer ${path}`)
      all[path] = operation
    }
  }
  return all
}
