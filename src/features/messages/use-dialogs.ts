/*
 * Shows the app's global dialog list as a paged list, although it comes whole: `reload` and `more`
 * both fetch all of it. The rows arrive through the watched global, not as a result of the
 * request.
 */
import { computed, reactive, ref, shallowRef } from 'vue'
import { globalData, watch } from '@/App/app'
import { getUnReadMessage } from '@/App/unread'
import type { DialogItem } from '@/common/types'
import type { ShownList } from '@/components/paged-list/use-paged-list'

/** Who has written to one, as the app keeps it up to date. */
export function useDialogs(): ShownList<DialogItem> {
  const dialogs = shallowRef(globalData.dialogList)
  const failed = ref(false)

  async function load(): Promise<void> {
    failed.value = false
    await getUnReadMessage()
    // Judged by whether a list is there: an older or empty one still counts as loaded.
    failed.value = !dialogs.value
  }

  watch(shown => (dialogs.value = shown), 'dialogList')

  return reactive({
    rows: computed(() => dialogs.value ?? []),
    state: computed(() => (dialogs.value ? 'end' : failed.value ? 'failed' : 'loading')),
    keyOf: ({ id }: DialogItem) => id,
    reload: load,
    more: load,
  })
}
