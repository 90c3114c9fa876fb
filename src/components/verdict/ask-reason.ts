import { tip } from '@/common/utils/tip'
import { askText } from '../ask-text'

/**
 * Asks why a request is refused; an empty reason goes nowhere. Gives the text as it stood when the dialog
 * closed, to be offered again after a failure.
 *
 *     reason = await askReason(reason, reject => decide(row, { status: 2, reject }))
 */
export function askReason(value: string | undefined, refuse: (reason: string) => unknown): Promise<string> {
  const send = (reason: string) => {
    if (reason.trim()) return refuse(reason)
    tip.error('请填写驳回理由')
    return false
  }
  return askText({ title: '驳回理由', value, lines: 4, placeholder: '请输入驳回理由...', send })
}
