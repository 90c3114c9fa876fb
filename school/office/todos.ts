import type { Identity } from '../records/types'
import type { Ground } from './ground'
import type { Operations } from './operation'

const types = {
  1: '请假审批',
  2: '同步训练',
  3: '信息收集',
  4: '接龙',
  5: '打卡',
  6: '校园公告',
  7: '校内通知',
  8: '班级通知',
} as const

export interface BacklogItem {
  /** Of the record that waits: the to-do list decides a leave by it. */
  id: number
  type: keyof typeof types
  /** Route with a leading "/"; without one the item is read as a message. */
  pagePath: string
  creationDate: string
  name?: string
  content?: string
  startTime?: string
  endTime?: string
  releaseType?: number
  reject?: string
  reason?: string
  leaveType?: number
  fixedFormwork?: string
  className?: string
  userName?: string
  status?: number
  reportFlag?: number
  reportId?: number
  reportType?: number
  userFlag?: number
  readFlag?: 0 | 1
}

type NewItem = Omit<BacklogItem, 'creationDate'> & { to: Identity | Identity[]; creationDate?: string }

/** What waits for somebody. The parents of a child share its list: what one has done is done for both. */
export class Todos {
  readonly #items: { owner: number; item: BacklogItem }[] = []

  constructor(private readonly ground: Ground) {}

  /** What waits already behind the same page is asked anew. */
  add({ to, ...item }: NewItem): void {
    const people = [to].flat()
    this.done(item.pagePath, people)
    for (const owner of new Set(people.map(({ id }) => id))) {
      this.#items.unshift({ owner, item: { creationDate: this.ground.time(), readFlag: 1, ...item } })
    }
  }

  /** Takes what leads to a page off the list of these people, or of everybody. Rooms settle it with its messages. */
  done(pagePath: string, people?: Identity[]): void {
    const owners = people && new Set(people.map(({ id }) => id))
    const left = this.#items.filter(
      ({ owner, item }) => item.pagePath !== pagePath || (owners && !owners.has(owner)),
    )
    this.#items.splice(0, Infinity, ...left)
  }

  /** Newest first. */
  of(identity: Identity): BacklogItem[] {
    return this.#items.filter(({ owner }) => owner === identity.id).map(({ item }) => item)
  }

  opened(identity: Identity, id: number | undefined) {
    const item = this.of(identity).find(one => one.id === id)
    if (!item) return undefined
    item.readFlag = 0
    return { ...item, body: item.name ?? item.content ?? '' }
  }

  readonly operations: Operations = {
    'api-backlog/backlogList': ({ fields, anyIdentity }) => {
      const type = fields.number('type')
      const items = anyIdentity ? this.of(anyIdentity) : []
      return items.filter(item => type === undefined || item.type === type)
    },
    'api-backlog/backlogType': () =>
      Object.entries(types).map(([type, name]) => ({ name, type: Number(type) })),
  }
}
