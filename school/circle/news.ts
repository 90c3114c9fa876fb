import type { CirclePost } from '../records/circle'
import type { Identity } from '../records/types'

export const newsTypes = { liked: 1, reminded: 2 } as const

interface News {
  to: string
  from: Identity
  type: (typeof newsTypes)[keyof typeof newsTypes]
  post: CirclePost
  time: string
  read: boolean
}

/** Who has done something that concerns whom, newest first. */
export class CircleNews {
  #news: News[] = []

  tell(to: Identity, news: Pick<News, 'from' | 'type' | 'post' | 'time'>): void {
    // Nobody reads of what they did themselves.
    if (to.token !== news.from.token) this.#news.unshift({ ...news, to: to.token, read: false })
  }

  /** A like that was taken back is no news any more. */
  takeBack(post: CirclePost, from: Identity): void {
    this.#news = this.#news.filter(
      one => one.post !== post || one.from.token !== from.token || one.type !== newsTypes.liked,
    )
  }

  forget(post: CirclePost): void {
    this.#news = this.#news.filter(one => one.post !== post)
  }

  of({ token }: Identity): News[] {
    return this.#news.filter(({ to }) => to === token)
  }

  unread(identity: Identity): number {
    return this.of(identity).filter(({ read }) => !read).length
  }

  markRead(identity: Identity): void {
    for (const one of this.of(identity)) one.read = true
  }
}
