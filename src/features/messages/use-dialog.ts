import { computed, reactive, ref, shallowRef } from 'vue'
import { store } from '@/App/store'
import { api, listOf, succeeded } from '@/common/api/api'
import type { Id } from '@/common/types'
import { readJson } from '@/common/utils/read-json'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import { useLatest } from '@/components/use-latest'
import { useUnsent } from '@/components/use-unsent'
import { useWritten } from '@/components/use-written'
import { usePage } from '@/platform/screen'
import { dialogLines } from './chat-lines'
import type { DialogMessage } from './records'
import { refreshBelow } from './refresh-below'
import { report } from './report'
import { useNewMessages } from './use-new-messages'
import { type Draft, useWriting } from './use-writing'

/** One side of a dialog. */
interface Side {
  userId?: Id
  userName?: string
  telephone?: string
}

/** The talk with one person or in a group: opened by its number, or by the two who talk. */
export function useDialog() {
  const page = usePage<Record<'dialogId' | 'groupId' | 'sendUserInfo' | 'acceptUserInfo', string>>()
  const latest = useLatest()
  const { groupId, sendUserInfo, acceptUserInfo } = page.parameters
  const telephone = store.userInfo?.telephone ?? ''
  const messages = shallowRef<DialogMessage[]>([])
  const failed = ref(false)
  const draft = reactive<Draft>({ text: '' })
  /** Left the field, and has not been taken yet. */
  let outgoing = ''
  const dialogId = ref<Id | undefined>(page.parameters.dialogId)
  let own: Side = ownSide(readJson(sendUserInfo))
  let other = readJson<Side>(acceptUserInfo)

  const sides = () => ({
    send_user_id: own.userId,
    send_user_name: own.userName,
    send_telephone: telephone,
    accept_user_id: other?.userId,
    accept_user_name: other?.userName,
    accept_telephone: other?.telephone,
  })

  /** What came is asked for again without a cover: people are typing. */
  async function load(): Promise<void> {
    const message = messages.value.length ? undefined : '获取聊天信息中'
    const data = dialogId.value === undefined ? sides() : { dialog_id: dialogId.value }
    const question = api.msgLookUp<DialogMessage[] | null>({ data, message })
    const answer = await latest(question.catch(() => null))
    if (answer === undefined) return
    failed.value = !answer || !succeeded(answer)
    if (!answer || failed.value) return
    const talk = listOf(answer) ?? []
    takeSides(talk[0])
    show(talk)
    if (other?.userName) page.title = other.userName
  }

  /** Each answer holds the whole talk: a shorter one is only late. */
  function show(talk: DialogMessage[]): void {
    dialogId.value ??= talk[0]?.dialogId
    if (talk.length >= messages.value.length) messages.value = talk
  }

  /** In a group the first message may lie between two others: one stays who one is. */
  function takeSides(first: DialogMessage | undefined): void {
    if (!first) return
    const sender = {
      userId: first.sendUserId,
      userName: first.sendUserName,
      telephone: first.sendTelephone,
    }
    const receiver = {
      userId: first.acceptUserId,
      userName: first.acceptUserName,
      telephone: first.acceptTelephone,
    }
    const isMine = sender.telephone === telephone
    other = isMine ? receiver : sender
    if (isMine) own = sender
    else if (receiver.telephone === telephone) own = receiver
  }

  async function write(content: string): Promise<boolean> {
    if (!other) {
      tip.showNoneMessage('暂时找不到收信人，请返回后重新进入')
      return false
    }
    const data = { ...sides(), content, dialog_id: dialogId.value }
    outgoing = content
    const answer = await told(
      api.sendMsg<DialogMessage[] | null>({ data, message: '发送中' }),
      tip.showNoneMessage,
    )
    outgoing = ''
    if (answer) show(listOf(answer) ?? [])
    return Boolean(answer)
  }

  refreshBelow(page)
  useUnsent(() => draft.text)
  const written = useWritten(() => {
    const text = outgoing + draft.text
    return text ? { text } : undefined
  })
  if (written) draft.text = written.text
  useNewMessages(dialogId, load)
  // What came while the app was away has not been heard.
  page.onShow(load)

  return reactive({
    dialogId,
    lines: computed(() => dialogLines(messages.value, telephone, Boolean(groupId))),
    failed,
    draft,
    load,
    sending: useWriting(() => draft, write),
    report: () =>
      report({
        dialog_id: dialogId.value,
        accept_user_id: other?.userId,
        accept_telephone: other?.telephone,
      }),
  })
}

/** From a book that does not say who one is there, one writes as who one is today. */
function ownSide(given: { id?: Id; userName?: string } = {}): Side {
  const { id, userName } = given.id == null ? (store.userInfo ?? {}) : given
  return { userId: id, userName }
}
