import { computed, reactive, shallowRef, watch } from 'vue'
import { watch as watchApp } from '@/App/app'
import type { ApiResponse } from '@/common/api/api'
import type { Id } from '@/common/types'
import { answerTo, sent, silently } from '@/common/utils/answers'
import { surely } from '@/common/utils/surely'
import { tip } from '@/common/utils/tip'
import { useRecord } from '@/components/use-record'
import { usePage } from '@/platform/screen'

interface Said {
  dialogId?: Id
  sendTelephone: string
}

type Answer<M> = Promise<ApiResponse<M[] | null>>

interface TalkOptions<M> {
  /** Each answer of the service holds the whole talk. */
  ask(dialogId: Id | undefined, message?: string): Answer<M>
  /** Whose talk it is, where the page has several. */
  of?(): unknown
  /** Known before anything is. */
  dialogId?: Id
}

/** Said without an answer: it may stand in the talk. */
interface Unheard<M> {
  /** So many lines stood there before. */
  before: number
  stands(lines: M[]): boolean
  arrived?(): void
}

/** How soon a talk is asked for again that did not come: the other phone shows the new line already. */
const beforeAgain = 3000

/** What was said in one place, kept up to date while it is open. */
export function useTalk<M extends Said>({ ask, of = () => undefined, dialogId: opened }: TalkOptions<M>) {
  const page = usePage()
  const answered = shallowRef<{ of: unknown; lines: M[] }>()
  const unheard = new Map<string, Unheard<M>>()
  let forget = () => {}

  const brought = useRecord(
    async () => {
      const asked = of()
      // Without a cover where people are reading and typing.
      const { data } = await answerTo(
        ask(dialogId.value, messages.value.length ? undefined : '获取聊天信息中'),
      )
      return { of: asked, lines: data ?? [] }
    },
    { of, refused: silently, failed: askAgain },
  )

  /** Nothing said is ever taken back: the shorter answer is the older one. */
  const known = computed((): M[] | undefined => {
    const [one, other] = [brought.data, answered.value].map(talk =>
      talk?.of === of() ? talk?.lines : undefined,
    )
    return one && other && one.length < other.length ? other : (one ?? other)
  })
  const messages = computed(() => known.value ?? [])
  const dialogId = computed(() => opened ?? messages.value[0]?.dialogId)

  function askAgain(): void {
    forget()
    if (messages.value.length) forget = page.later(beforeAgain, () => page.covered || void brought.load())
  }

  /**
   * `part` tells the new line from others by the same person. Where no answer comes it is looked for in the
   * talk, at the next try too; `arrived` is told when it stands there after all, and ends the doubt.
   */
  async function say(part: Partial<M>, send: () => Answer<M>, arrived?: () => void): Promise<void> {
    const asked = of()
    const said = JSON.stringify([asked, part])
    const again = unheard.get(said)
    const before = again?.before ?? (known.value ?? (await ask(dialogId.value)).data ?? []).length
    const isIt = (line: M) => Object.entries(part).every(([name, value]) => line[name as keyof M] === value)
    const stands = (lines: M[]) => asked === of() && lines.slice(before).some(isIt)
    const write = surely<M[] | null, Partial<M>>(async () => {
      const { data } = await answerTo(ask(dialogId.value))
      return data && stands(data) ? data : undefined
    }, again && part)
    unheard.delete(said)
    try {
      const { data } = await sent(write(send, part), tip.showNoneMessage)
      answered.value = { of: asked, lines: data ?? [] }
    } catch (problem) {
      unheard.set(said, { before, stands, arrived })
      throw problem
    }
  }

  watch(messages, lines => {
    for (const [said, { stands, arrived }] of unheard) {
      if (!arrived || !stands(lines)) continue
      unheard.delete(said)
      arrived()
    }
  })

  // One that has no number yet may just have begun.
  watchApp(id => {
    if (id !== undefined && String(id) === String(dialogId.value ?? id)) void brought.load()
  }, 'haveNewMessageDialogId')

  return reactive({
    messages,
    dialogId,
    failed: computed(() => brought.problem !== undefined),
    load: brought.load,
    say,
  })
}
