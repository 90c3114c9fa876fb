import type { Account, Identity } from '../records/types'
import type { Fields } from './fields'

export type { Fields }

export interface UploadedFile {
  name: string
  type: string
  bytes: Buffer
}

/** One request, as an operation sees it. Take only what you need: reading `account` or `identity` is what asks for a sign-in. */
export interface Call {
  fields: Fields
  /** Refuses with code 2001 without a valid account token. */
  readonly account: Account
  /** The identity chosen in the app; refuses with a text when there is none or it is somebody else's. */
  readonly identity: Identity
  /** As `identity`, for the calls that an account without any identity makes too. */
  readonly anyIdentity: Identity | undefined
  /** Push client id of the phone. */
  cid: string
  acctToken: string
  file?: UploadedFile
}

/**
 * By relative path, for example 'api-user/login'; 'PUT api-user/login' answers that method alone. What an
 * operation returns or resolves with is the answer's `data`.
 */
export type Operations = Record<string, (call: Call) => unknown>

export class Refusal extends Error {
  constructor(
    message: string,
    readonly code: number,
  ) {
    super(message)
  }
}

/** Ends the operation: the app shows `msg`. */
export function refuse(msg: string, code = 0): never {
  throw new Refusal(msg, code)
}

/**
 * Refuses somebody what does not concern them. Where it concerns another identity of theirs (another
 * child, themselves at work), they read which: a message finds the phone whoever is chosen there.
 */
export function refuseReader(
  { account, identity }: Call,
  concerns: (identity: Identity) => boolean,
  missing: string,
): never {
  const other = account.identities().find(one => one.token !== identity.token && concerns(one))
  return refuse(other ? `请先切换到“${other.currentName}”，再查看这条内容` : missing)
}

/** What an operation returns when `code` or `msg` of a success are not the usual ones. */
export class Answer {
  constructor(
    readonly data: unknown,
    readonly code: number,
    readonly msg = '操作成功',
  ) {}
}

export interface Page<T> {
  records: T[]
  total: number
  current: number
  size: number
  pages: number
}

export function paged<T>(rows: T[], { fields }: Pick<Call, 'fields'>, size = 10): Page<T> {
  const asked = ['num', 'pagenum', 'pageNum', 'pageSize'].map(name => fields.number(name)).find(Boolean)
  const length = Math.max(1, Math.trunc(asked ?? size))
  const current = Math.max(1, Math.trunc(fields.number('page') ?? fields.number('currentPage') ?? 1))
  return {
    records: rows.slice((current - 1) * length, current * length),
    total: rows.length,
    current,
    size: length,
    pages: Math.ceil(rows.length / length),
  }
}
