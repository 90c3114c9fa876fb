import { computed, ref } from 'vue'
import { store } from '@/App/store'
import { succeeded } from '@/common/api/api'
import { directRequest } from '@/common/api/direct-request'
import { tip } from '@/common/utils/tip'
import { useToDoWalk } from '@/components/backlog-view/use-to-do-walk'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { useUnsent } from '@/components/use-unsent'
import { useWritten } from '@/components/use-written'
import { showLoading, toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { storage } from '@/platform/storage'
import { settings } from '@/settings'
import { decodeAnswers, encodeAnswers, type FilledItem, olderJoiner, takeOver } from './answers'
import { markRead, readAnswers, readQuestions, readTerm } from './reading'
import { isRunning, type Term, termStates } from './records'
import { useAnswerFiles } from './use-answer-files'
import { useFormDraft } from './use-form-draft'

const beforeLeaving = 500

/**
 * Somebody's own answers to a form. With `type` they are given, and what is not handed in yet waits at the
 * school for the next time. Otherwise those that were given are shown first, and can be changed.
 */
export function useOwnForm(older = false) {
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

  const draft = useFormDraft(questions, { termId, identityId }, () => keepsDraft && running.value)
  const unsent = useUnsent(() => !keepsDraft && input.value && questions.value)
  let shown = ''
  let written = useWritten(() => {
    const isTouched = input.value && JSON.stringify(questions.value) !== shown
    return isTouched ? { questions: questions.value, isedit: isedit.value } : undefined
  })
  const record = useRecord(async () => {
    const [loaded, items, begun] = await Promise.all([
      readTerm(termId, identityId),
      readQuestions(termId),
      keepsDraft ? draft.read() : [],
    ])
    const commitId = page.parameters.commitId ?? loaded.commit?.id
    const wanted = commitId !== undefined && !(older && type)
    const answers = wanted ? await readAnswers(commitId) : undefined
    show(loaded, takeOver(decodeAnswers(items, answers, joiner), begun ?? []), Boolean(type) || !wanted)
    if (!begun && term.value) draft.missing()
    if (page.parameters.commitId) markRead(commitId)
    return loaded
  })

  function show(loaded: Term, filled: FilledItem[], takesInput: boolean): void {
    const isOver = Number(loaded.status) === 2 && !loaded.commit && !older
    if (isOver) toast(termStates[2]!.closed)
    term.value = isOver ? undefined : loaded
    questions.value = filled
    subbutton.value = takesInput
    shown = JSON.stringify(filled)
    unsent.settle()
    if (!written) return
    // Begun before a sign-in that had expired.
    questions.value = takeOver(filled, written.questions)
    if (written.isedit) subbutton.value = isedit.value = true
    written = undefined
  }

  const submit = useOnce(async () => {
    const contents = encodeAnswers(questions.value, joiner)
    if (typeof contents === 'string') return toast(contents)
    const uncover = showLoading('提交中')
    const fields = { termId, identityId, contents }
    const answer = await directRequest('post', 'api-infoGather/commit/addCommit', fields).finally(uncover)
    if (!succeeded(answer)) return tip.showNoneMessage(answer.msg)
    toast('提交成功')
    draft.handedIn()
    submitted.value = true
    subbutton.value = isedit.value = false
    unsent.settle()
    // Earlier editions of the app have left it.
    storage.remove('statisFillList')
    if (!older) return walk.finished(page.back)
    await page.pause(beforeLeaving)
    return page.back()
  }, files.busy)

  function edit(): void {
    const closed = termStates[Number(term.value?.status)]?.closed
    if (closed) return toast(closed)
    if (!running.value) return
    subbutton.value = isedit.value = true
    unsent.settle()
  }

  void record.load()

  return {
    record,
    term,
    questions,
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
