import type { Id } from '@/common/types'

/** One message between two people, or in a group. */
export interface DialogMessage {
  dialogId: Id
  sendUserId: Id
  sendCid?: Id
  sendUserName: string
  sendTelephone: string
  acceptUserId: Id
  acceptCid?: Id
  acceptUserName: string
  acceptTelephone: string
  content: string
  creationTime: string
}

/** One message to a child at school: a text, a recording or both. */
export interface ChildMessage {
  dialogId?: Id
  sendTelephone: string
  sendTime: string
  content?: string
  fileUrl?: string
  /** Seconds of the recording. */
  duration?: number | string
}
