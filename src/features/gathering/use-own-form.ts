import { computed, ref } from 'vue'
import { store } from '@/App/store'
import { directRequest } from '@/common/api/direct-request'
import { Missing, sent } from '@/common/utils/answers'
import { surely } from '@/common/utils/surely'
import { notBegun } from '@/common/utils/surely-added'
import { tip } from '@/common/utils/tip'
import { useToDoWalk } from '@/components/backlog-view/use-to-do-walk'
import { useOnce } from '@/components/use-once'
import { followRecord, useRecord } from '@/components/use-record'
import { useUnsent } from '@/components/use-unsent'
import { covered, toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { storage } from '@/platform/storage'
import { settings } from '@/settings'
import { decodeAnswers, encodeAnswers, type FilledItem, olderJoiner } from './answers'
import { markRead, readAnswers, readQuestions, readTerm } from './reading'
import { type GatherAnswer, isRunning, type Term, termStates } from './records'
import { useAnswerFiles } from './use-answer-files'
import { useFormDraft } from './use-form-draft'

const beforeLeaving = 500

const isSaid = (given: GatherAnswer[], contents: GatherAnswer[]) =>
  contents.every(({ number, value }) =>
    given.some(
      one => String(one.number) === String(number) && String(one.value ?? '') === String(value ?? ''),
    ),
  )

/**
 * Somebody's own answers to a form. With `type` they are given, and what is not handed in yet waits at the
 * school for the next time. Otherwise those that were given are shown first, and can be changed.
 */
export function useOwnForm(older: boolean) {
  const page = usePage<{ type: string; termId: string; commitId: string; identityId: string; id: string }>()
  const { type, termId, identity } = page.parameters
  const identityId = page.parameters.identityId ?? page.parameters.id ?? store.userInfo?.id
  const keepsDraft = Boolean(type) && !older
  const joiner = older ? olderJoiner : settings.answerSeparator
  const walk = useToDoWalk({ delay: beforeLeaving })
  const files = useAnswerFiles()

  const questions = ref<FilledItem[]>([])
  const term = ref<Term>()
  /** The form takes answers; it can only be read once it is handed in. */
  const subbutton = ref(false)
  const isedit = ref(false)
  const submitted = ref(false)
  const running = computed(() => isRunning(term.value?.status))
  const input = computed(() => subbutton.value && running.value && !identity)

  const mayKeep = () => keepsDraft && !submitted.value
  const draft = useFormDraft(questions, { termId, identityId }, mayKeep)
  useUnsent(() => (keepsDraft ? [] : draft.changed()))

  const record = useRecord(async () => {
    const [loaded, items, begun] = await Promise.all([
      readTerm(termId, identityId),
      readQuestions(termId),
      keepsDraft ? draft.read() : [],
    ])
    // Answers that were changed meanwhile have another id than the one that has led here.
    const commitId = loaded.commit?.id ?? page.parameters.commitId
    const isGiven = commitId !== undefined && !(older && type)
    const answers = isGiven ? await readAnswers(commitId) : undefined
    if (page.parameters.commitId) markRead(commitId)
    return { term: loaded, items, answers, begun, takesInput: Boolean(type) || !isGiven }
  })
  followRecord(record, show)

  function show(now: NonNullable<typeof record.data>, before: typeof record.data): void {
    const isOver = Number(now.term.status) === 2 && !now.term.commit && !older
    draft.show(decodeAnswers(now.items, now.answers, joiner), now.begun ?? [])
    if (before) return void (term.value = now.term)
    subbutton.value = now.takesInput
    if (isOver) return toast(termStates[2]!.closed)
    term.value = now.term
    if (!now.begun) toast('上次填写的内容未能加载，请重新打开')
  }

  /** Answers go to the questions that were read, and in the place of the answers that were. */
  async function refuseNews(): Promise<void> {
    const seen = record.data
    const [now, items, isBehind] = await Promise.all([
      readTerm(termId, identityId),
      readQuestions(termId, '提交中'),
      keepsDraft && draft.isBehind(),
    ])
    if (JSON.stringify(items) !== JSON.stringify(seen?.items))
      throw new Missing('填表项已更新，请核对后再提交')
    if (now.commit?.id !== seen?.term.commit?.id) throw new Missing('这份表刚刚提交过，请核对后再提交')
    if (isBehind) throw new Missing('这份表刚刚在别处填写过，请核对后再提交')
  }

  /** The other parent may have handed in something else. */
  const once = surely<unknown, GatherAnswer[]>(async contents => {
    const { commit } = await readTerm(termId, identityId)
    return commit && isSaid(await readAnswers(commit.id), contents) ? commit : undefined
  })

  async function handIn(contents: GatherAnswer[]): Promise<void> {
    const write = async () => {
      await refuseNews().catch(notBegun)
      return directRequest('post', 'api-infoGather/commit/addCommit', { termId, identityId, contents })
    }
    await sent(once(write, contents), tip.showNoneMessage)
  }

  const submit = useOnce(async () => {
    const contents = encodeAnswers(questions.value, joiner)
    if (typeof contents === 'string') return toast(contents)
    await covered('提交中', handIn(contents))
    toast('提交成功')
    submitted.value = true
    if (!older) draft.handedIn()
    subbutton.value = isedit.value = false
    // Earlier editions of the app have left it.
    storage.remove('statisFillList')
    if (!older) return walk.finished(page.back)
    await page.pause(beforeLeaving)
    return page.back()
  })

  function edit(): void {
    const closed = termStates[Number(term.value?.status)]?.closed
    if (closed) return toast(closed)
    if (running.value) subbutton.value = isedit.value = true
  }

  void record.load()

  return {
    record,
    term,
    questions,
    former: draft.former,
    files,
    input,
    isedit,
    running,
    /** Was given before, and can be changed. */
    given: computed(() => Boolean(term.value) && !subbutton.value && !type),
    submitted,
    submit,
    edit,
    walk,
  }
}
