/*
 * Provides the HTTP client and the Playwright fixtures that the school tests share. Requests are
 * POSTs carrying the client's headers, and signing in fills those headers, so one client acts as
 * one person at a time. The fixtures start a server for a test and hand out a client that is not
 * signed in yet.
 */
import { test as base } from '@playwright/test'
import { digest } from '../../school/records/digest'
import type { Account, Identity } from '../../school/records/types'
import type { Envelope } from '../../school/switchboard'
import { startServer, type SchoolServer } from '../../school/server'

type Answered<T> = Omit<Envelope, 'data'> & { data: T }

/** Somebody who talks to the school without the app. */
export class Client {
  headers: Record<string, string> = {}

  constructor(readonly server: SchoolServer) {}

  async ask<T = unknown>(path: string, body?: BodyInit | Record<string, string>): Promise<Answered<T>> {
    // Only plain objects become form text. FormData passes through untouched, so fetch can write
    // the multipart boundary itself.
    const plain = body && Object.getPrototypeOf(body) === Object.prototype
    const response = await fetch(`${this.server.url}/schoolApp/v1/${path}`, {
      method: 'POST',
      headers: this.headers,
      body: plain ? new URLSearchParams(body as Record<string, string>) : (body as BodyInit | undefined),
    })
    return (await response.json()) as Answered<T>
  }

  async signIn({ telephone }: Account, password = '123456'): Promise<Answered<{ acctToken: string }>> {
    const answer = await this.ask<{ acctToken: string }>('api-user/login', {
      username: telephone,
      password: digest(password),
    })
    // Spreading keeps headers a test has set, such as cid; an answer without data leaves the
    // former sign-in in place.
    if (answer.data) this.headers = { ...this.headers, acctToken: answer.data.acctToken }
    return answer
  }

  /** Signs in and takes the identity at this position. */
  async as(account: Account, position = 0): Promise<Identity> {
    await this.signIn(account)
    const { data } = await this.ask<Identity[]>('api-user/getUserRole')
    // Needs the acctToken from signIn, because the identities are asked for with it.
    this.headers.token = data[position].token
    return data[position]
  }

  async upload(name: string, bytes: BlobPart, type: string) {
    const form = new FormData()
    form.append('file', new File([bytes], name, { type }))
    return this.ask<{ id: number; fileName: string; fileUrl: string }>('api-public/upload', form)
  }
}

export const test = base.extend<{ server: SchoolServer; client: Client }>({
  server: async ({}, use) => {
    const server = await startServer()
    await use(server)
    // Runs once the test has ended, also when it failed.
    await server.close()
  },
  client: async ({ server }, use) => use(new Client(server)),
})
