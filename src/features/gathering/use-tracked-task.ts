import type { ApiResponse } from '@/common/api/base-request'
import { sent } from '@/common/utils/answers'
import { useOnce } from '@/components/use-once'
import { toast, type ToastOptions } from '@/platform/overlay'
import { isRunning, type MyTermEntry, termStates } from './records'

/** Whoever has one thing to do on a task's page gets to it at once, the first time. */
export function useOnlyEntry(
  hasAnswered: (entry: MyTermEntry) => boolean,
  open: (entry: MyTermEntry) => unknown,
) {
  let isFirst = true

  return (status: unknown, entries: readonly MyTermEntry[] = []): void => {
    const [only] = entries
    if (!isFirst || !isRunning(status) || entries.length !== 1 || hasAnswered(only!)) return
    isFirst = false
    open(only!)
  }
}

/** Asks whoever still owes an answer for it, as long as the task takes any. */
export function useReminder(status: () => unknown, send: () => Promise<ApiResponse>, look?: ToastOptions) {
  return useOnce(async () => {
    const state = Number(status())
    if (!isRunning(state)) return toast((termStates[state] ?? termStates[3]!).silent)
    await sent(send(), text => toast(text, look))
    toast('一键催交成功', look)
  })
}
