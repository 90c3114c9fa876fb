import { computed, reactive, shallowRef } from 'vue'
import { watch } from '@/App/app'
import type { ApiResponse } from '@/common/api/api'
import type { Id } from '@/common/types'
import { answerTo, sent, silently } from '@/common/utils/answers'
import { surelyNew } from '@/common/utils/surely-new'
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

/** How soon a talk is asked for again that did not come: the other phone shows the new line already. */
const beforeAgain = 3000

/** What was said in one place, kept up to date while it is open. */
export function useTalk<M extends Said>({ ask, of = () => undefined, dialogId: known }: TalkOptions<M>) {
  const page = usePage()
  const answered = shallowRef<{ of: unknown; lines: M[] }>()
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
  const messages = computed((): M[] => {
    const [one = [], other = []] = [brought.data, answered.value].map(talk =>
      talk?.of === of() ? talk?.lines : undefined,
    )
    return one.length < other.length ? other : one
  })
  const dialogId = computed(() => known ?? messages.value[0]?.dialogId)

  function askAgain(): void {
    forget()
    if (messages.value.length) forget = page.later(beforeAgain, () => page.covered || void brought.load())
  }

  /** `part`: what tells the new line from others by the same person. */
  const write = surelyNew(({ part }: { part: Partial<M>; of: unknown }) => {
    const before = messages.value.length
    const isIt = (line: M) => Object.entries(part).every(([name, value]) => line[name as keyof M] === value)
    return async (): Promise<M[] | null | undefined> => {
      const { data } = await answerTo(ask(dialogId.value))
      return data?.slice(before).some(isIt) ? data : undefined
    }
  })

  async function say(part: Partial<M>, send: () => Answer<M>): Promise<void> {
    const asked = of()
    const { data } = await sent(write({ part, of: asked }, send), tip.showNoneMessage)
    answered.value = { of: asked, lines: data ?? [] }
  }

  // One that has no number yet may just have begun.
  watch(id => {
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
