import { computed, reactive, ref, toRef, watchEffect } from 'vue'
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { Missing } from '@/common/utils/answers'
import { readJson } from '@/common/utils/read-json'
import { tip } from '@/common/utils/tip'
import { useUnsent } from '@/components/use-unsent'
import { usePage } from '@/platform/screen'
import { dialogLines } from './chat-lines'
import type { DialogMessage } from './records'
import { refreshBelow } from './refresh-below'
import { useReport } from './report'
import { useTalk } from './use-talk'
import { useWriting } from './use-writing'

/** One side of a dialog. */
interface Side {
  userId?: Id
  userName?: string
  telephone?: string
}

/** The talk with one person or in a group: opened by its number, or by the two who talk. */
export function useDialog() {
  const page = usePage<Record<'dialogId' | 'groupId' | 'sendUserInfo' | 'acceptUserInfo', string>>()
  const { dialogId, groupId, sendUserInfo, acceptUserInfo } = page.parameters
  const telephone = store.userInfo?.telephone ?? ''
  const ownSide = sideOfWriter(readJson(sendUserInfo))
  const otherSide = readJson<Side>(acceptUserInfo)
  const text = ref('')

  const talk = useTalk<DialogMessage>({
    ask: (id, message) => api.msgLookUp({ data: id === undefined ? people() : { dialog_id: id }, message }),
    dialogId,
  })

  /** As the first message names them. In a group it may lie between two others: one stays who one is. */
  const sides = computed((): { own: Side; other: Side | undefined } => {
    const [first] = talk.messages
    if (!first) return { own: ownSide, other: otherSide }
    const { sendUserId, sendUserName, sendTelephone, acceptUserId, acceptUserName, acceptTelephone } = first
    const sender = { userId: sendUserId, userName: sendUserName, telephone: sendTelephone }
    const receiver = { userId: acceptUserId, userName: acceptUserName, telephone: acceptTelephone }
    if (sendTelephone === telephone) return { own: sender, other: receiver }
    return { own: acceptTelephone === telephone ? receiver : ownSide, other: sender }
  })

  function people() {
    const { own, other } = sides.value
    return {
      send_user_id: own.userId,
      send_user_name: own.userName,
      send_telephone: telephone,
      accept_user_id: other?.userId,
      accept_user_name: other?.userName,
      accept_telephone: other?.telephone,
    }
  }

  async function write(content: string, arrived: () => void): Promise<void> {
    if (!sides.value.other)
      throw new Missing('暂时找不到收信人，请返回后重新进入', 'failed', tip.showNoneMessage)
    const data = { ...people(), content, dialog_id: talk.dialogId }
    const send = () => api.sendMsg<DialogMessage[]>({ data, message: '发送中' })
    await talk.say({ content, sendTelephone: telephone }, send, arrived)
  }

  watchEffect(() => {
    const name = sides.value.other?.userName
    if (name) page.title = name
  })
  refreshBelow(page)
  useUnsent(() => text.value)
  // What came while the app was away has not been heard.
  page.onShow(talk.load)

  return reactive({
    dialogId: toRef(talk, 'dialogId'),
    lines: computed(() => dialogLines(talk.messages, telephone, Boolean(groupId))),
    failed: toRef(talk, 'failed'),
    text,
    load: talk.load,
    sending: useWriting(() => text, write),
    report: useReport(() => ({
      dialog_id: talk.dialogId,
      accept_user_id: sides.value.other?.userId,
      accept_telephone: sides.value.other?.telephone,
    })),
  })
}

/** From a book that does not say who one is there, one writes as who one is today. */
function sideOfWriter(given: { id?: Id; userName?: string } = {}): Side {
  const { id, userName } = given.id == null ? (store.userInfo ?? {}) : given
  return { userId: id, userName }
}
