import { timeTools } from '@/common/utils/date-tools'
import type { ChildMessage, DialogMessage } from './records'

/** A message as `ChatMessageList` draws it, whichever talk it belongs to. */
export interface ChatLine {
  time: string
  side: 'left' | 'right'
  isMine: boolean
  text?: string
  sound?: { url: string; second: string }
  /** In a group, who wrote it. */
  name?: string
}

/** `telephone`: one's own. */
export function dialogLines(messages: DialogMessage[], telephone: string, isGroup: boolean): ChatLine[] {
  return messages.map(({ creationTime, content, sendTelephone, sendUserName }) => {
    const isMine = sendTelephone === telephone
    return {
      time: creationTime,
      side: isMine ? 'right' : 'left',
      isMine,
      text: content,
      name: isGroup ? sendUserName : undefined,
    }
  })
}

/** The family speaks here with one voice: everything stands on its side. */
export function childLines(messages: ChildMessage[], telephone: string): ChatLine[] {
  return messages.map(({ sendTime, sendTelephone, content, fileUrl, duration }) => ({
    time: sendTime,
    side: 'right',
    isMine: sendTelephone === telephone,
    text: content,
    sound: fileUrl ? { url: fileUrl, second: lengthLabel(duration) } : undefined,
  }))
}

/** 75 seconds are 1'15" */
export function lengthLabel(duration: number | string | undefined): string {
  const seconds = Math.trunc(Number(duration)) || 0
  const minutes = Math.trunc(seconds / 60)
  return `${minutes ? `${minutes}'` : ''}${seconds % 60}"`
}

/** What stands above each line: how long ago it was, where the line before does not say so already. */
export function dateLabels(lines: ChatLine[]): (string | undefined)[] {
  const labels = lines.map(({ time }) => timeTools.getDateBeforeNow(time))
  return labels.map((label, index) => (label === labels[index - 1] ? undefined : label))
}
