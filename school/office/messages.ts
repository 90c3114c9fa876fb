import type { Identity } from '../records/types'
import type { Ground } from './ground'
import { paged, refuse, type Operations } from './operation'
import type { Push } from './push'
import type { Todos } from './todos'

export interface SystemMessage {
  id: number
  title: string
  body: string
  creationDate: string
  /** 1 unread, 0 read. */
  readFlag: 0 | 1
  /** Route that the message leads to. */
  pagePath: string
  /** Entry of the home menu that counts the message while it is unread or its matter waits. */
  menuKey: string
}

interface NewMessage {
  to: Identity | Identity[]
  title: string
  body: string
  openPage?: string
  menuKey?: string
  /** When it came; now without it. */
  time?: string
}

/** System messages: each raises the counters of the identity it is for and rings on its phones. */
export class Messages {
  readonly #inboxes = new Map<string, SystemMessage[]>()

  constructor(
    private readonly ground: Ground,
    private readonly push: Push,
    private readonly todos: Todos,
  ) {}

  send({ to, title, body, openPage = '', menuKey = '', time }: NewMessage): void {
    for (const identity of [to].flat()) {
      const id = this.ground.nextId()
      const creationDate = time ?? this.ground.time()
      const message: SystemMessage = {
        id,
        title,
        body,
        creationDate,
        readFlag: 1,
        pagePath: openPage,
        menuKey,
      }
      this.#inboxes.set(identity.token, [message, ...this.of(identity)])
      this.push.send(identity, { id, stat: 1, openPage, title, content: body })
    }
  }

  /** Newest first. */
  of(identity: Identity): SystemMessage[] {
    return this.#inboxes.get(identity.token) ?? []
  }

  unread(identity: Identity): SystemMessage[] {
    return this.of(identity).filter(({ readFlag }) => readFlag === 1)
  }

  /** For the home menu: what is unread, and once each what was read but still has to be done. */
  #counted(identity: Identity): SystemMessage[] {
    const waiting = new Set(this.todos.of(identity).map(({ pagePath }) => pagePath))
    for (const { pagePath } of this.unread(identity)) waiting.delete(pagePath)
    return this.of(identity).filter(({ readFlag, pagePath }) => readFlag === 1 || waiting.delete(pagePath))
  }

  /** Say so when somebody has read what a message was about by another way: `{ openPage }` or `{ menuKey }`, all without either. */
  markRead(identity: Identity, about: { openPage?: string; menuKey?: string } = {}): void {
    for (const message of this.unread(identity)) {
      const { openPage = message.pagePath, menuKey = message.menuKey } = about
      if (message.pagePath === openPage && message.menuKey === menuKey) message.readFlag = 0
    }
  }

  /** What a page is about is over, for these people or for everybody: it waits for nobody and counts nowhere. */
  settle(openPage: string, people?: Identity[]): void {
    this.todos.done(openPage, people)
    const inboxes = people?.map(one => this.of(one)) ?? [...this.#inboxes.values()]
    for (const message of inboxes.flat()) if (message.pagePath === openPage) message.readFlag = 0
  }

  readonly operations: Operations = {
    'api-msg/getSysMsg': ({ anyIdentity }) => {
      if (!anyIdentity) return { flag: 0, listSize: 0 }
      const unread = this.unread(anyIdentity)
      const counters: Record<string, number> = {}
      for (const { menuKey } of this.#counted(anyIdentity)) {
        if (menuKey) counters[menuKey] = (counters[menuKey] ?? 0) + 1
      }
      return { ...counters, flag: unread.length ? 1 : 0, listSize: unread.length }
    },
    'api-msg/msgStatus': call => {
      const readFlag = call.fields.number('status') === 1 ? 0 : 1
      return paged(
        this.of(call.identity).filter(message => message.readFlag === readFlag),
        call,
      ).records
    },
    'api-msg/allRead': ({ identity }) => this.markRead(identity),
    // The to-do walk opens its items by the same call.
    'api-msg/sysMsgDetail': ({ fields, identity }) => {
      const id = fields.number('id')
      const message = this.of(identity).find(one => one.id === id)
      if (message) message.readFlag = 0
      return message ?? this.todos.opened(identity, id) ?? refuse('消息不存在')
    },
  }
}
