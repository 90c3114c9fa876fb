import type { ServerResponse } from 'node:http'
import type { Sessions } from './sessions'

export interface PushPayload {
  id?: number
  dialogId?: number
  /** 1 leaves the dot of the messages tab alone. */
  stat?: number
  number?: number
  /** '-1' signs the phone out. */
  logout?: string
  openPage?: string
  title: string
  content: string
}

/** How long a message waits for a phone whose stream is broken. */
const patience = 60_000

/** The push service: one event stream a phone. */
export class Push {
  readonly #streams = new Map<string, Set<ServerResponse>>()
  readonly #waiting = new Map<string, { since: number; event: string }[]>()

  constructor(private readonly sessions: Sessions) {}

  send(to: { telephone: string }, payload: PushPayload): void {
    const event = `data: ${JSON.stringify(payload)}\n\n`
    for (const cid of this.sessions.phonesOf(to.telephone)) {
      const streams = this.#streams.get(cid)
      if (streams) streams.forEach(stream => stream.write(event))
      else this.#waiting.set(cid, [...this.#stillWaiting(cid), { since: Date.now(), event }])
    }
  }

  listen(cid: string, stream: ServerResponse): void {
    stream.writeHead(200, { 'content-type': 'text/event-stream', 'cache-control': 'no-store' })
    stream.write('retry: 1000\n\n')
    for (const { event } of this.#stillWaiting(cid)) stream.write(event)
    this.#waiting.delete(cid)

    const streams = this.#streams.get(cid) ?? new Set()
    this.#streams.set(cid, streams.add(stream))
    stream.on('close', () => {
      streams.delete(stream)
      if (!streams.size) this.#streams.delete(cid)
    })
  }

  /** Phones come back by themselves. */
  close(): void {
    for (const streams of this.#streams.values()) streams.forEach(stream => stream.end())
  }

  #stillWaiting(cid: string) {
    return (this.#waiting.get(cid) ?? []).filter(({ since }) => Date.now() - since < patience)
  }
}
