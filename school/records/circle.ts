import type { Identity } from './types'

/** One of the staff, or a child, for whom its parents read. */
interface Reader {
  id: number
  userName: string
  identity: 1 | 2
}

interface PostFile {
  id: number
  fileName: string
  fileUrl: string
}

/** A child's work that a post shows: `id` is that of what was handed in. */
export interface SharedWork {
  id: number
  userName: string
  userId: number
}

export interface CirclePost {
  id: number
  author: Identity
  time: string
  text: string
  files: PostFile[]
  /** Nobody for a post that only its author sees. */
  audience: Reader[]
  reminded: Reader[]
  shared: SharedWork[]
  /** 1 excellent homework. */
  shareType?: number
  /** The task that the shared work was done for. */
  shareKeyId?: number
  likes: Identity[]
  reads: number
}

/** A post as somebody writes it; the rest comes by itself. */
export type NewPost = Pick<CirclePost, 'author'> & Partial<Omit<CirclePost, 'id'>>

export function newPost(given: NewPost & Pick<CirclePost, 'id' | 'time'>): CirclePost {
  return { text: '', files: [], audience: [], reminded: [], shared: [], likes: [], reads: 0, ...given }
}

/** What was posted to the class circle, newest first. */
export class CircleRecords {
  posts: CirclePost[] = []

  /** Says to people that a post names them. The circle puts its way of doing so here. */
  tellNamed: (post: CirclePost, named: Reader[]) => void = () => {}

  maySee({ author, audience }: CirclePost, { id, identity, token }: Identity): boolean {
    return author.token === token || audience.some(one => one.id === id && one.identity === identity)
  }

  /** Who shows this piece of homework to somebody. A post may name any: ask whether its author may read it. */
  sharersOf(id: number, to: Identity): Identity[] {
    return this.posts
      .filter(post => post.shared.some(work => work.id === id) && this.maySee(post, to))
      .map(({ author }) => author)
  }
}
