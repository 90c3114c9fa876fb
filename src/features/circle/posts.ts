import { store } from '@/App/store'
import type { AttachmentItem, Id } from '@/common/types'
import { dayText, two } from '@/common/utils/date-tools'
import { addDays, readTime, today } from '@/common/utils/dates'
import { extensionOf, isPicture } from '@/common/utils/file_tool'
import { isVideo } from '@/platform/files'

/** A piece of a student's work that a post shows. */
export interface SharedWork {
  id: Id
  userName: string
}

export interface CirclePost {
  id: Id
  /** The author's identity. */
  userId: Id
  userName: string
  subjectName?: string
  releaseTime?: string
  releaseText?: string
  /** 2: only the author sees it. */
  openType: number
  attachmentList?: AttachmentItem[]
  remindUserList?: { coverName: string }[]
  /** 2: the shared work can't be opened. */
  shareType?: number
  objectList?: SharedWork[]
  readCunt?: number
  /** 2: the reader likes it. */
  interactionNum: number
  interactionList?: { interactionName: string }[]
}

export const liked = 2

/** By value: the service writes ids as numbers or as texts. */
export function isOwn({ userId }: Pick<CirclePost, 'userId'>): boolean {
  const own = store.userInfo?.id
  return Boolean(own) && String(own) === String(userId)
}

type MediaKind = 'picture' | 'video' | 'sound' | 'file'

export function kindOf({ fileUrl }: AttachmentItem): MediaKind {
  if (isPicture(fileUrl)) return 'picture'
  if (isVideo(fileUrl)) return 'video'
  return extensionOf(fileUrl) === 'mp3' ? 'sound' : 'file'
}

/** "今天 09:05", "昨天 23:59", any other moment as the service wrote it. */
export function timeLabel(text = ''): string {
  const time = readTime(text)
  const day = time && { [today()]: '今天', [addDays(today(), -1)]: '昨天' }[dayText(time)]
  if (!day) return text
  return `${day} ${[time.getHours(), time.getMinutes()].map(two).join(':')}`
}
