import { computed, ref, shallowRef } from 'vue'
import { store } from '@/App/store'
import { api, type ApiResponse, succeeded } from '@/common/api/api'
import { noConnection } from '@/common/utils/answers'
import { directRequest } from '@/common/api/direct-request'
import type { Id } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { useLatest } from '@/components/use-latest'
import { dataOf } from '@/common/utils/answers'
import { useRecord } from '@/components/use-record'
import { showLoading } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { settings } from '@/settings'
import { readQuestions } from './reading'
import { type FillItem, gathering, type MyTermEntry, type Term } from './records'
import {
  type PersonAnswers,
  type RecipientRow,
  recipientsIn,
  reviewSequence,
  type SubmissionStatus,
  viewsOfPersons,
  viewsOfQuestions,
} from './tracking'
import { entryPage, trackingRecord } from './tracking-pages'
import { useOnlyEntry, useReminder } from './use-tracked-task'

export const readList = ['提交情况', '已阅', '未阅'] as const

/** Follows a form: who has answered and what, class by class. */
export function useFormTracking() {
  const page = usePage<Record<'termId' | 'isteacher' | 'isShare' | 'listType', string>>()
  const { termId, isteacher, isShare } = page.parameters
  const userInfo = store.userInfo
  const latest = useLatest()
  const latestAnswers = useLatest()

  const term = useRecord(() =>
    dataOf(
      api.termInfo<Term | null>({
        method: 'get',
        data: { termId, identityId: userInfo?.id, userId: userInfo?.userId },
        storage: trackingRecord(page.parameters, Number(isteacher) === 1),
      }),
    ),
  )
  const status = shallowRef<SubmissionStatus>()
  /** The people in sight: those of `status`, or the part of them that the read filter leaves. */
  const people = shallowRef(recipientsIn({ needCommit: 0, alreadyCommit: 0 }))
  const questions = shallowRef<FillItem[]>([])
  const persons = shallowRef<PersonAnswers[]>()
  const problem = ref<string>()
  const classIndex = ref(-1)
  const readIndex = ref(0)
  const classList = computed(() => status.value?.classMap ?? [])
  const participates = computed(() => Number(status.value?.noCall) === 1)
  const unList = computed(() => {
    if (!status.value) return []
    const { students, teachers } = recipientsIn(status.value)
    return [...students, ...teachers].filter(({ commitId }) => !commitId)
  })
  let chosen: Id | undefined

  async function load(): Promise<void> {
    await term.load()
    if (term.data) await loadStatus()
  }

  /** What a call brings, or nothing once something else is asked or the reason has been told. */
  async function asked<T>(call: Promise<ApiResponse<T | null>>, ask = latest): Promise<T | undefined> {
    problem.value = undefined
    try {
      const answer = await ask(call)
      if (!answer) return undefined
      if (succeeded(answer)) return answer.data ?? undefined
      problem.value = String(answer.msg || answer.data)
    } catch (reason) {
      if (reason instanceof Error) throw reason
      problem.value = String(reason || noConnection)
    }
    tip.error(problem.value)
  }

  const given = () => ({ termId, classId: chosen, teacherId: isShare ? undefined : userInfo?.id })

  /** Another class stands in the picker once its people are there. */
  async function loadStatus(classId = chosen ?? userInfo?.classId): Promise<void> {
    const uncover = showLoading('查询中...', false)
    const call = api.commitlist<SubmissionStatus>({
      method: 'get',
      data: { ...given(), classId },
    })
    const answer = await asked(call).finally(uncover)
    if (!answer) return
    status.value = answer
    const shown = recipientsIn(answer)
    classIndex.value = classList.value.findIndex(({ id }) => String(id) === String(shown.classId))
    chosen = classList.value[classIndex.value]?.id
    if (readIndex.value) void loadRead()
    else people.value = shown
    if (participates.value) return openOnlyEntry(term.data?.status, term.data?.myTerm)
    await loadAnswers()
  }

  async function loadAnswers(): Promise<void> {
    const both = Promise.all([
      readQuestions(termId).catch(() => undefined),
      api.commitDetail<{ commitListMap?: PersonAnswers[] }>({
        method: 'get',
        data: { termId, order: 0, classId: chosen },
        message: '获取数据中',
      }),
    ])
    let items: FillItem[] | undefined
    const answer = await asked(
      both.then(([found, details]) => {
        items = found
        return details
      }),
      latestAnswers,
    )
    // Those in sight may be another class's.
    if (problem.value) persons.value = undefined
    if (!answer) return
    questions.value = items ?? questions.value
    persons.value = answer.commitListMap ?? []
  }

  async function loadRead(): Promise<void> {
    const uncover = showLoading('查询中...', false)
    people.value = { ...people.value, students: [], grades: [] }
    const data = { ...given(), readStatus: readIndex.value }
    const answer = await asked(api.readListInfo<SubmissionStatus>({ method: 'get', data })).finally(uncover)
    if (answer) people.value = recipientsIn(answer)
  }

  const hasAnswered = ({ type }: MyTermEntry) => type !== null && type !== undefined
  const openEntry = (entry: MyTermEntry) => page.open(...entryPage(termId, entry))
  const openOnlyEntry = useOnlyEntry(hasAnswered, openEntry)

  function remind(): Promise<ApiResponse> {
    const uncover = showLoading('催交中...')
    const fields = { id: termId, classId: chosen }
    return directRequest('post', 'api-infoGather/term/expeditingTerm', fields).finally(uncover)
  }

  page.onShow(load)

  return {
    term,
    load,
    status,
    problem,
    people,
    questions,
    persons,
    submittedList: computed(() =>
      viewsOfPersons(questions.value, persons.value ?? [], settings.answerSeparator),
    ),
    statisticalResult: computed(() =>
      viewsOfQuestions(questions.value, persons.value ?? [], settings.answerSeparator),
    ),
    unList,
    participates,
    classList,
    classIndex,
    readIndex,
    hasAnswered,
    openEntry,
    call: useReminder(() => term.data?.status, remind),

    pickClass: (index: number) => void loadStatus(classList.value[index]?.id),

    pickRead(index: number): void {
      readIndex.value = index
      void (index ? loadRead() : loadStatus())
    },

    clickuser(row: RecipientRow): void {
      if (participates.value || isShare || !row.commitId) return
      const comList = reviewSequence([...people.value.students, ...people.value.teachers], row)
      void page.open(`${gathering}/collection/statisticalResult`, {
        commitId: row.commitId,
        termId,
        user: 'teacher',
        id: row.identityId,
        comList,
        comIndex: comList.findIndex(({ identityId }) => identityId === row.identityId),
      })
    },

    mayExport: computed(() => Boolean(status.value) && !participates.value && Number(isteacher) === 1),
    exportfile: () => page.open(`${gathering}/creation/export`, { termId }),
  }
}
