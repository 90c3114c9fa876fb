import { reactive } from 'vue'
import { present } from '@/common/utils/date-tools'
import { addDays, today } from '@/common/utils/dates'
import { tip } from '@/common/utils/tip'
import { toast } from '@/platform/overlay'
import { betweenTaps } from '@/platform/between-taps'

/** "2026-09-01 22:00" */
type Minute = string

interface Given {
  endTime?: Minute
  excellentNum?: string | number
  autoSend?: Minute
}

const texts = {
  noNumber: '不能包含除数字以外的字符',
  deadlineOver: '截止时间不能小于当前时间',
  releaseOver: '定时发布时间不能小于当前时间',
  releaseLate: '定时发布时间不能大于截止时间',
}

/** When homework goes out and until when it is handed in. `TermRows` draws it. */
export function useTerms(given: Given = {}) {
  const firstDeadline = () => given.endTime?.slice(0, 16) || `${addDays(today(), 1)} 22:00`
  const form = reactive({
    endTime: firstDeadline(),
    /** How many works may be excellent, as it was typed. */
    excellentNum: String(given.excellentNum ?? '') || '3',
    isTiming: Boolean(given.autoSend),
    autoSend: given.autoSend?.slice(0, 16) ?? '',
    /** Reminds whoever still owes it before the deadline. */
    autoCal: false,
  })
  /** The last one that was a number. */
  let quota = form.excellentNum

  /** What new homework begins with. */
  function propose(): void {
    form.endTime = firstDeadline()
  }

  function setDeadline(text: string): void {
    const time = text.slice(0, 16)
    if (isPast(time)) return tip.showNoneMessage(texts.deadlineOver)
    if (form.isTiming && form.autoSend > time) return tip.showNoneMessage('截止时间不能小于定时发布时间')
    form.endTime = time
  }

  function setRelease(text: string): void {
    const time = text.slice(0, 16)
    if (isPast(time)) return tip.showNoneMessage(texts.releaseOver)
    if (time > form.endTime) return tip.showNoneMessage(texts.releaseLate)
    form.autoSend = time
  }

  function takeQuota(): boolean {
    // Chinese keyboards also write wide digits.
    const number = form.excellentNum.normalize('NFKC').trim()
    if (!/^\d+$/.test(number)) return false
    quota = form.excellentNum = number
    return true
  }

  /** What is no number goes again, but not before the tap that left the field: it may be the one that publishes. */
  async function leaveQuota(): Promise<void> {
    if (takeQuota()) return
    toast(texts.noNumber, { milliseconds: 2000 })
    await betweenTaps()
    form.excellentNum = quota
  }

  function switchTiming(): void {
    form.isTiming = !form.isTiming
    form.autoSend = ''
  }

  function problem(): string | undefined {
    if (!takeQuota()) return texts.noNumber
    const { endTime, isTiming, autoSend } = form
    if (!endTime) return '请选择截止时间'
    if (isOver(endTime)) return texts.deadlineOver
    if (!isTiming) return undefined
    if (!autoSend) return '请选择定时发布时间'
    if (autoSend > endTime) return texts.releaseLate
    return isOver(autoSend) ? texts.releaseOver : undefined
  }

  /** As the service reads them. */
  function fields() {
    const { endTime, excellentNum, isTiming, autoSend, autoCal } = form
    return {
      endTime: `${endTime}:00`,
      excellentNum,
      autoSend: isTiming ? autoSend : undefined,
      autoCal: autoCal ? '0' : '1',
    }
  }

  return { form, propose, setDeadline, setRelease, leaveQuota, switchTiming, problem, fields }
}

export type Terms = ReturnType<typeof useTerms>

/** A minute counts as its first second: the present one can't be picked, nor published with. */
const isPast = (minute: Minute) => `${minute}:00` < present()
const isOver = (minute: Minute) => `${minute}:00` <= present()
