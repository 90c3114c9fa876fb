import type { Id } from '@/common/types'

export interface SystemMessage {
  id: Id
  body?: string
  creationDate: string
  /** 1 unread, 0 read. */
  readFlag: number
  /** The page that it is about; without one it is read by itself. */
  pagePath?: string
}
