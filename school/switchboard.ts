import { Fields } from './office/fields'
import { Office } from './office/office'
import { Answer, refuse, Refusal, type Call, type Operations, type UploadedFile } from './office/operation'

export interface Asked {
  path: string
  method?: string
  entries?: Iterable<[string, unknown]>
  headers?: Record<string, string | undefined>
  file?: UploadedFile
}

export interface Envelope {
  code: number
  msg: string
  data: unknown
}

/** How the next answers of a path go wrong; with a delay alone they are right, but late. */
export interface Failure {
  /** HTTP status. */
  status?: number
  code?: number
  msg?: string
  /** Sent as it is, in place of the envelope. */
  body?: string
  /** The connection breaks. */
  drop?: boolean
  /** It is done, but the connection breaks before the answer; with a status, a gateway gives up on it. */
  lost?: boolean
  /** Milliseconds. */
  delay?: number
  /** How many answers; one without it. */
  times?: number
}

interface RecordedCall {
  path: string
  fields: Record<string, unknown>
  /** By their names in lower case, as `accttoken`. */
  headers: Record<string, string | undefined>
}

/** Puts each call through to who answers it. Tests listen in, and make answers fail. */
export class Switchboard extends Office {
  readonly #operations: Operations = {}
  readonly #failures = new Map<string, Failure[]>()
  readonly #calls: RecordedCall[] = []

  /** Takes the `operations` of those that have some. */
  protected connect(parts: object[]): void {
    for (const { operations = {} } of parts as { operations?: Operations }[]) {
      for (const [path, operation] of Object.entries(operations)) {
        if (path in this.#operations) throw new Error(`Two features answer ${path}`)
        this.#operations[path] = operation
      }
    }
  }

  answers(asked: Asked): boolean {
    return this.#operation(asked) !== undefined
  }

  async answer(asked: Asked): Promise<Envelope> {
    const { path, entries, headers = {}, file } = asked
    const fields = new Fields(entries)
    this.#remember({ path, fields: fields.all(), headers })
    this.lookAtClock()
    try {
      const data = await this.#operation(asked)!(this.#call(fields, headers, file))
      if (data instanceof Answer) return { ...data }
      return { code: 1, msg: '操作成功', data: data ?? null }
    } catch (error) {
      if (error instanceof Refusal) return { code: error.code, msg: error.message, data: null }
      console.error(path, error)
      return { code: 500, msg: '服务器错误', data: null }
    }
  }

  fail(path: string, { times = 1, ...how }: Failure = {}): void {
    this.#failures.set(path, [...(this.#failures.get(path) ?? []), { ...how, times }])
  }

  /** Takes one failure off the list of a path. */
  nextFailure(path: string): Failure | undefined {
    const failures = this.#failures.get(path) ?? []
    const failure = failures.find(({ times = 1 }) => times > 0)
    if (failure) failure.times = (failure.times ?? 1) - 1
    return failure
  }

  /** What was asked, oldest first; the last thousand calls. */
  calls(path?: string): RecordedCall[] {
    return this.#calls.filter(call => path === undefined || call.path === path)
  }

  #operation({ method, path }: Asked): Operations[string] | undefined {
    return [`${method} ${path}`, path].flatMap(key =>
      Object.hasOwn(this.#operations, key) ? [this.#operations[key]] : [],
    )[0]
  }

  #remember(call: RecordedCall): void {
    this.#calls.push(call)
    if (this.#calls.length > 1000) this.#calls.shift()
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
