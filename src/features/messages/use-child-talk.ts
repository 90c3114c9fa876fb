/*
 * Keeps the talk between the signed-in user and one of the children bound to them. The list of
 * children has to be there first, since the child picked from it decides which messages are asked
 * for, which draft is shown and who receives what is sent. Written text and recordings both go out
 * through `say`; a recording is uploaded before that.
 */
import { computed, reactive, ref, toRef } from 'vue'
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import type { AttachmentItem, Id } from '@/common/types'
import { listOf, Missing, quietly, reasonOf } from '@/common/utils/answers'
import { settingAuth } from '@/common/utils/setting-auth'
import { tip } from '@/common/utils/tip'
import { type Recorded, useRecorder } from '@/components/recorder/use-recorder'
import { uploadOne } from '@/components/uploads/upload-one'
import { useRecord } from '@/components/use-record'
import { childLines } from './chat-lines'
import type { ChildMessage } from './records'
import { useTalk } from './use-talk'
import { useWriting } from './use-writing'

interface BoundChild {
  studentId: Id
  userName: string
  classId?: Id
}

/**
 * The values of `typeFlag` in `say`.
 */
const [written, spoken] = [1, 2]
/** Seconds. */
const longest = 60

/** What one writes and says to a child at school; `asWhom` tells who looks at it. */
export function useChildTalk(asWhom: () => unknown) {
  /** What was begun for one child stands in no other's field. */
  const texts = reactive<Record<string, string>>({})
  /** Addresses of what is on the service already, though not in the talk. */
  const uploaded = new WeakMap<Recorded, AttachmentItem>()
  const isvoice = ref(false)
  /** By default the child that one is here for. */
  const chosen = ref<{ by: unknown; studentId: Id }>()

  const children = useRecord(() => listOf(api.bindStu<BoundChild[] | null>({ method: 'post' })), {
    of: asWhom,
    refused: tip.error,
  })
  // A choice counts only while `asWhom()` still gives what it gave when the choice was made; after
  // that the default applies again. Ids are compared as strings, so 12 finds "12". When nobody
  // matches, `findIndex` gives -1 and `Math.max` makes it 0, the first child.
  const childIndex = computed(() => {
    const own = store.userInfo?.identity === 2 ? store.userInfo.id : undefined
    const wanted = chosen.value?.by === asWhom() ? chosen.value?.studentId : own
    return Math.max(0, children.data?.findIndex(({ studentId }) => String(studentId) === String(wanted)) ?? 0)
  })
  const child = computed(() => children.data?.[childIndex.value])
  const talk = useTalk<ChildMessage>({
    // The id that the talk offers is ignored: messages are asked for by user and child.
    ask: (_, message) => askTalk(child.value?.studentId, message),
    of: () => child.value?.studentId,
  })

  function askTalk(studentId: Id | undefined, message?: string) {
    return api.msgList<ChildMessage[] | null>({ data: { userId: store.userInfo?.id, studentId }, message })
  }

  // Does nothing until there is a child to ask about.
  const load = async () => void (child.value && (await talk.load()))

  function choose({ studentId }: BoundChild): void {
    // Set before loading, because `child` is computed from it and the load asks for that child.
    chosen.value = { by: asWhom(), studentId }
    void load()
  }

  /** The talk that a message belongs to, if it is one with a child. */
  async function find(dialogId: Id): Promise<boolean> {
    // Asks for one child's talk after another and stops at the first match, so it may take as many
    // requests as there are children. Only the first message of a talk is compared; an empty talk
    // or a missing answer is passed over.
    for (const one of children.data ?? []) {
      const answer = await quietly(askTalk(one.studentId))
      if (String(answer?.data?.[0]?.dialogId) !== String(dialogId)) continue
      choose(one)
      return true
    }
    return false
  }

  async function say(
    to: BoundChild,
    typeFlag: number,
    said: Partial<ChildMessage>,
    arrived?: () => void,
  ): Promise<void> {
    const { studentId, userName, classId } = to
    const { id: userId, telephone: sendPhone } = store.userInfo ?? {}
    const data = { ...said, typeFlag, userId, studentId, userName, sendPhone, classId }
    // The duration reaches the service within `data`, but is left out of the message given to
    // `talk.say`.
    const { duration, ...part } = said
    const send = () => api.cfmSendMsg<ChildMessage[]>({ data, message: '发送中' })
    await talk.say({ ...part, sendTelephone: sendPhone }, send, arrived)
  }

  async function speak(recorded: Recorded, studentId: Id | undefined): Promise<void> {
    // Looked up by the id that came with the recording, not through `child`, which may have
    // changed by now.
    const to = children.data?.find(one => one.studentId === studentId)
    if (!to) throw new Missing('发送失败')
    // If an earlier attempt uploaded the recording but failed to send it, the stored address is
    // used and the upload is skipped. The map holds its keys weakly, so an entry lasts no longer
    // than its recording.
    const sound = uploaded.get(recorded) ?? (await upload(recorded))
    uploaded.set(recorded, sound)
    const { fileUrl, remark } = sound
    // The `remark` of the upload goes before the recorder's own seconds, which step in when it is
    // empty.
    await say(to, spoken, { fileUrl, duration: remark || recorded.seconds })
  }

  async function speakInstead(): Promise<void> {
    // Without the permission the field stays as it is.
    if (await settingAuth.granted('RECORD_AUDIO', 'record', '录音')) isvoice.value = true
  }

  return reactive({
    dialogId: toRef(talk, 'dialogId'),
    children,
    childIndex,
    lines: computed(() => childLines(talk.messages, store.userInfo?.telephone ?? '')),
    /** The talk did not come. */
    failed: toRef(talk, 'failed'),
    text: computed(() => texts[String(child.value?.studentId)] ?? ''),
    type: (text: string) => void (texts[String(child.value?.studentId)] = text),
    isvoice,
    load,
    choose,
    find,
    speakInstead,
    writeInstead: () => void (isvoice.value = false),
    sending: useWriting(
      () => toRef(texts, String(child.value?.studentId)),
      (content, arrived) => say(child.value!, written, { content }, arrived),
    ),
    recorder: useRecorder({ send: speak, about: () => child.value?.studentId, longest }),
  })
}

/** Whatever kept it, the recording waits to be sent again. */
async function upload({ file }: Recorded): Promise<AttachmentItem> {
  try {
    return await uploadOne(file, { message: '发送中' })
  } catch (problem) {
    // Any failure of the upload leaves here as one `Missing`, with the cause kept as its second
    // argument.
    throw new Missing('发送失败', reasonOf(problem).why)
  }
}

export type ChildTalkState = ReturnType<typeof useChildTalk>
