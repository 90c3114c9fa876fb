/*
 * Runs a form that was opened from a field of another form. The page parameters settle the model,
 * the title, the depth and whether it is a preview; the loaded model fills the form. Sending files
 * the answers as a record of their own, leaves the page and then passes the id of that record to
 * the host.
 */
import { reactive, watch } from 'vue'
import type { Id } from '@/common/types'
import { sent } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import type { SubFormRecord } from '@/components/leave-form/leave-form'
import { useLeaveForm } from '@/components/leave-form/use-leave-form'
import { useHost } from '@/components/use-host'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { usePage } from '@/platform/screen'
import { type LeaveFamily, loadModel } from './family'

interface Host {
  otherModelSubmitCallBack(record: SubFormRecord): void
}

/** A form that answers one field of the form below: filed by itself, then handed back. */
export function useSubForm(family: LeaveFamily) {
  const page = usePage<{ id: string; title?: string; nesting?: string; isPreView?: string }>()
  const { id = '', title = '', nesting = '0', isPreView } = page.parameters
  // Missing or unreadable text parses to NaN and counts as depth 0; "2" gives 2.
  const level = Number.parseInt(nesting) || 0
  const preview = isPreView === '1'
  const hand = preview ? undefined : useHost<Host>('otherModelSubmitCallBack')
  const form = useLeaveForm({ folder: family.folder, within: true, preview })
  page.title = title

  const model = useRecord(() => loadModel(family, id))
  // Loaded anew, it leaves alone what has been written since.
  watch(
    () => model.data,
    loaded => form.fill(loaded?.contents),
    { once: true },
  )
  // Comes after the watcher, which is not immediate and would miss data that was there before it.
  void model.load()

  async function send() {
    const leaveResultList = form.answers()
    // Without answers nothing is sent and the page stays open.
    if (!leaveResultList) return
    const data = { leaveResultList, modelId: id, nesting: level }
    const answer = await sent(family.calls.AddLeaveCommit<Id>({ data, message: '提交中' }))
    void tip.success('提交成功')
    const left = await page.back()
    // The host is told only once `back` reports that the page was left.
    if (left) hand?.(host => host.otherModelSubmitCallBack({ nesting: level, leaveId: answer.data }))
    return left
  }

  return reactive({ model, form, preview, submit: useOnce(send) })
}

export type SubFormState = ReturnType<typeof useSubForm>
