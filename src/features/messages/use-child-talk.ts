import { computed, reactive, ref, shallowRef } from 'vue'
import { store } from '@/App/store'
import { api, listOf, succeeded } from '@/common/api/api'
import type { Id } from '@/common/types'
import { settingAuth } from '@/common/utils/setting-auth'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import { type Recorded, useRecorder } from '@/components/recorder/use-recorder'
import { uploadOne } from '@/components/uploads/upload-one'
import { useLatest } from '@/components/use-latest'
import { childLines } from './chat-lines'
import type { ChildMessage } from './records'
import { useNewMessages } from './use-new-messages'
import { type Draft, useWriting } from './use-writing'

interface BoundChild {
  studentId: Id
  userName: string
  classId?: Id
}

const [written, spoken] = [1, 2]
/** Seconds. */
const longest = 60

/**
 * What was begun for one child stands in no other's field. An expired sign-in closes the page, but takes
 * nobody's words.
 */
const texts = reactive<Record<string, string>>({})

/** What one writes and says to a child at school. */
export function useChildTalk() {
  const latest = useLatest()
  const latestChildren = useLatest()
  const children = shallowRef<BoundChild[]>()
  const childrenFailed = ref(false)
  const failed = ref(false)
  const childIndex = ref(0)
  const messages = shallowRef<ChildMessage[]>([])
  const isvoice = ref(false)
  const child = computed(() => children.value?.[childIndex.value])

  const draft = computed((): Draft => {
    const id = `${store.userInfo?.telephone} ${child.value?.studentId}`
    return {
      get text() {
        return texts[id] ?? ''
      },
      set text(text) {
        texts[id] = text
      },
    }
  })

  async function loadChildren(): Promise<void> {
    const answer = await told(latestChildren(api.bindStu<BoundChild[] | null>({ method: 'post' })), tip.error)
    childrenFailed.value = !answer
    if (!answer) return
    children.value = listOf(answer) ?? []
    const today = children.value.findIndex(
      ({ studentId }) => String(studentId) === String(store.userInfo?.id),
    )
    if (store.userInfo?.identity === 2) childIndex.value = Math.max(today, 0)
  }

  async function load(message?: string): Promise<void> {
    const of = child.value
    if (!of) return
    const data = { userId: store.userInfo?.id, studentId: of.studentId }
    const answer = await latest(api.msgList<ChildMessage[] | null>({ data, message }).catch(() => null))
    if (answer === undefined) return
    failed.value = !answer || !succeeded(answer)
    if (answer && !failed.value) show(of, listOf(answer) ?? [])
  }

  /** Each answer holds the whole talk: a shorter one is only late. */
  function show(of: BoundChild, talk: ChildMessage[]): void {
    if (of.studentId !== child.value?.studentId || talk.length < messages.value.length) return
    messages.value = talk
  }

  function choose(index: number): void {
    if (index !== childIndex.value) {
      messages.value = []
      failed.value = false
    }
    childIndex.value = index
    void load('获取聊天信息中')
  }

  async function send(to: BoundChild, said: Record<string, unknown>) {
    const { studentId, userName, classId } = to
    const { id: userId, telephone: sendPhone } = store.userInfo ?? {}
    const data = { ...said, userId, studentId, userName, sendPhone, classId }
    const answer = await api.cfmSendMsg<ChildMessage[] | null>({ data, message: '发送中' })
    if (!succeeded(answer)) throw answer.msg
    show(to, listOf(answer) ?? [])
  }

  async function write(content: string): Promise<boolean> {
    const to = child.value
    if (!to) return false
    return send(to, { typeFlag: written, content }).then(
      () => true,
      problem => {
        tip.showNoneMessage(problem)
        return false
      },
    )
  }

  async function speak({ file, seconds }: Recorded, studentId: Id | undefined): Promise<void> {
    const to = children.value?.find(one => one.studentId === studentId)
    if (!to) throw '发送失败'
    const { fileUrl, remark } = await uploadOne(file, { message: '发送中' }).catch(() => {
      throw '发送失败'
    })
    await send(to, { typeFlag: spoken, fileUrl, duration: remark || seconds })
  }

  async function speakInstead(): Promise<void> {
    if (await settingAuth.granted('RECORD_AUDIO', 'record', '录音')) isvoice.value = true
  }

  /** Somebody else looks at it now. */
  function clear(): void {
    children.value = undefined
    childIndex.value = 0
    messages.value = []
    failed.value = childrenFailed.value = false
  }

  const dialogId = computed(() => messages.value[0]?.dialogId)
  useNewMessages(dialogId, load)

  return reactive({
    dialogId,
    children,
    childrenFailed: computed(() => childrenFailed.value && !children.value),
    /** The talk did not come. */
    failed,
    childIndex,
    lines: computed(() => childLines(messages.value, store.userInfo?.telephone ?? '')),
    text: computed(() => draft.value.text),
    type: (text: string) => void (draft.value.text = text),
    isvoice,
    loadChildren,
    load,
    choose,
    clear,
    speakInstead,
    writeInstead: () => void (isvoice.value = false),
    sending: useWriting(() => draft.value, write),
    recorder: useRecorder({ send: speak, about: () => child.value?.studentId, longest }),
  })
}

export type ChildTalkState = ReturnType<typeof useChildTalk>
