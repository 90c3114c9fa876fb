import type { Ref } from 'vue'
import { watch } from '@/App/app'
import type { Id } from '@/common/types'

/** Loads a talk again when something was said in it. One that has no number yet may just have begun. */
export function useNewMessages(dialogId: Readonly<Ref<Id | undefined>>, load: () => unknown): void {
  watch(id => {
    if (id === undefined) return
    if (dialogId.value === undefined || String(id) === String(dialogId.value)) void load()
  }, 'haveNewMessageDialogId')
}
