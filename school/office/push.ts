import type { ServerResponse } from 'node:http'
import type { Sessions } from './sessions'

export interface PushPayload {
  id?: number
  dialogId?: number
  /** 1 leaves the dot of the messages tab alone. */
  stat?: number
  /** '-1' signs the phone out. */
  logout?: string
  openPage?: string
  title: string
  content: string
}

/** How long a message waits for a phone whose stream is broken. */
const patience = 60_000

/** The push service: an event stream for each phone that listens. */
export class Push {
  readonly #lines = new Set<{ cid: string; stream: ServerResponse }>()
  #waiting: { cid: string; since: number; event: string }[] = []

  constructor(private readonly sessions: Sessions) {}

  send(to: { telephone: string }, payload: PushPayload): void {
    const event = eventOf(payload)
    for (const cid of this.sessions.phonesOf(to.telephone)) {
      if (!this.#ring(cid, event)) this.#waiting.push({ cid, since: Date.now(), event })
    }
  }

  /** Ends the app's use on these phones now. One that does not listen learns it from its next call. */
  signOut(phones: string[], content: string): void {
    const event = eventOf({ logout: '-1', title: '下线通知', content })
    for (const cid of phones) this.#ring(cid, event)
  }

  #ring(cid: string, event: string): boolean {
    const lines = [...this.#lines].filter(line => line.cid === cid)
    for (const { stream } of lines) stream.write(event)
    return lines.length > 0
  }

  listen(cid: string, stream: ServerResponse): void {
    stream.writeHead(200, { 'content-type': 'text/event-stream', 'cache-control': 'no-store' })
    stream.write('retry: 1000\n\n')
    const line = { cid, stream }
    this.#lines.add(line)
    stream.on('close', () => this.#lines.delete(line))

    const waiting = this.#waiting.filter(({ since }) => Date.now() - since < patience)
    for (const message of waiting) if (message.cid === cid) stream.write(message.event)
    this.#waiting = waiting.filter(message => message.cid !== cid)
  }

  /** Ends all lines; phones call again by themselves. */
  hangUp(): void {
    for (const { stream } of this.#lines) stream.end()
    this.#lines.clear()
  }
}

const eventOf = (payload: PushPayload) => `data: ${JSON.stringify(payload)}\n\n`
