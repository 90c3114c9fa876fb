import { computed, onScopeDispose, reactive, ref, shallowReactive, shallowRef } from 'vue'
import { reasonOf } from '@/common/utils/answers'
import { settingAuth } from '@/common/utils/setting-auth'
import { tip } from '@/common/utils/tip'
import { forgetFile, keepFile } from '@/platform/local-file'
import { record, type Recording } from '@/platform/microphone'
import { toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { bringUpToDate } from '../use-up-to-date'

export interface Recorded {
  /** Local address of the mp3, for `uploadOne`; it ends once this has been sent. */
  file: string
  seconds: number
}

interface KeptRecording extends Recorded {
  about: unknown
  /** For the user: the sending failed, or something broke in on the recording. */
  waits: boolean
  sending: boolean
}

interface Options<A> {
  /** Rejects with the reason why not; the recording then waits beside the button, to be sent again. */
  send(recorded: Recorded, about: A): Promise<unknown>
  /** An id for whom one records, asked when a recording begins: it never goes to somebody else. */
  about?(): A
  /** Seconds. */
  longest?: number
}

export type Recorder = ReturnType<typeof useRecorder>

const silence: number[] = Array(15).fill(0)
const shortest = 1
let allowed = false

/**
 * Records for a page and sends what it heard. `RecordButton` or `HoldToTalk` draws it.
 *
 *     const recorder = useRecorder({ send: async ({ file }) => sounds.value.push(await uploadOne(file)) })
 *     <RecordButton :recorder />
 */
export function useRecorder<A = undefined>({ send, about, longest = 600 }: Options<A>) {
  const page = usePage()
  const state = ref<'idle' | 'starting' | 'recording' | 'ending'>('idle')
  const length = ref(0)
  const levels = ref(silence)
  const kept = shallowRef<KeptRecording[]>([])
  let recording: Recording | undefined
  let recordedAbout: A | undefined
  let attempt = 0

  async function start(): Promise<void> {
    if (state.value !== 'idle') return
    const mine = ++attempt
    state.value = 'starting'
    length.value = 0
    levels.value = silence
    recordedAbout = about?.()
    allowed ||= await settingAuth.granted('RECORD_AUDIO', 'record', '录音')
    // Given up while the system asked.
    if (mine !== attempt) return
    const begun = allowed ? await begin() : undefined
    if (mine !== attempt) return begun?.drop()
    recording = begun
    state.value = begun ? 'recording' : 'idle'
  }

  async function begin(): Promise<Recording | undefined> {
    try {
      return await record({ onSound: hear, onInterrupted: () => void keep() })
    } catch (problem) {
      toast(`无法录音：${problem instanceof Error ? problem.message : '请稍后再试'}`)
    }
  }

  function hear(seconds: number, level: number) {
    length.value = seconds
    if (state.value !== 'recording') return
    levels.value = [...levels.value.slice(1), level]
    if (seconds < longest) return
    toast(`已录满${longest % 60 ? `${longest}秒` : `${longest / 60}分钟`}，自动结束`)
    void end()
  }

  /** Gives what was heard, unless that is too short to mean anything or was lost. */
  async function finish(): Promise<KeptRecording | undefined> {
    if (!recording || length.value < shortest) {
      drop()
      return undefined
    }
    const ended = recording.end()
    recording = undefined
    levels.value = silence
    state.value = 'ending'
    try {
      const sound = new File([await ended], `${nameOf(new Date())}.mp3`, { type: 'audio/mpeg' })
      const recorded = { file: keepFile(sound), seconds: Math.round(length.value), about: recordedAbout }
      return shallowReactive({ ...recorded, waits: false, sending: false })
    } catch (problem) {
      if (problem instanceof Error) reportError(problem)
      toast('录音没有保存成功，请重新录制')
      return undefined
    } finally {
      state.value = 'idle'
    }
  }

  /** Ends the recording and sends it. */
  async function end(): Promise<void> {
    if (state.value === 'idle' || state.value === 'ending') return
    if (length.value < shortest) toast('录音时间太短')
    const heard = await finish()
    if (!heard) return
    kept.value = [...kept.value, heard]
    await deliver(heard)
  }

  /** Ends it because something broke in; the user decides what becomes of it. */
  async function keep(): Promise<void> {
    if (state.value === 'idle' || state.value === 'ending') return
    const heard = await finish()
    if (!heard) return
    if (page.closed) return forget(heard)
    heard.waits = true
    kept.value = [...kept.value, heard]
    toast('录音被打断，已为您保留')
  }

  /** Forgets what is being recorded. */
  function drop(): void {
    if (state.value === 'ending') return
    attempt++
    recording?.drop()
    recording = undefined
    state.value = 'idle'
  }

  async function deliver(heard: KeptRecording): Promise<void> {
    if (heard.sending) return
    heard.sending = true
    try {
      await send(heard, heard.about as A)
      forget(heard)
    } catch (problem) {
      heard.waits = true
      const { text, why } = reasonOf(problem)
      if (why !== 'interrupted' && !page.closed) tip.showNoneMessage(text)
      bringUpToDate()
    } finally {
      heard.sending = false
    }
  }

  function forget(heard: KeptRecording): void {
    forgetFile(heard.file)
    kept.value = kept.value.filter(other => other !== heard)
  }

  page.onHide(() => void keep())
  onScopeDispose(drop)

  return reactive({
    state,
    /** Seconds so far, and those left until it ends by itself. */
    seconds: computed(() => Math.floor(length.value)),
    left: computed(() => Math.max(0, longest - Math.floor(length.value))),
    /** How loud the last moments were, 0 to 1, the newest at the end. */
    levels,
    /** What can be sent again or deleted. */
    waiting: computed(() => kept.value.filter(heard => heard.waits && heard.about === about?.())),
    /** A form must not go out meanwhile. */
    busy: computed(() => state.value !== 'idle' || kept.value.some(({ sending }) => sending)),
    /** Something would be lost if the page were left. */
    unsent: computed(() => state.value !== 'idle' || kept.value.length > 0),
    start,
    end,
    keep,
    drop,
    deliver,
    forget,
  })
}

/** Like "录音 10月12日 15.20.08": some phones bear no colons in a file's name. */
function nameOf(time: Date): string {
  const clock = time.toTimeString().slice(0, 8).replaceAll(':', '.')
  return `录音 ${time.getMonth() + 1}月${time.getDate()}日 ${clock}`
}
