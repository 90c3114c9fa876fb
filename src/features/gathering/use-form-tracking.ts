import { computed, ref, watch } from 'vue'
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import { directRequest } from '@/common/api/direct-request'
import type { Id } from '@/common/types'
import { dataOf } from '@/common/utils/answers'
import { useRecord } from '@/components/use-record'
import { covered } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { settings } from '@/settings'
import { readQuestions } from './reading'
import { gathering, type Term } from './records'
import {
  type PersonAnswers,
  type RecipientRow,
  recipientsIn,
  reviewSequence,
  type SubmissionStatus,
  trackingRecord,
  viewsOfPersons,
  viewsOfQuestions,
} from './tracking'

export const readList = ['提交情况', '已阅', '未阅'] as const

/** Follows a form: who has answered and what, class by class. */
export function useFormTracking() {
  const page = usePage<Record<'termId' | 'isteacher' | 'isShare' | 'listType', string>>()
  const { termId, isteacher, isShare } = page.parameters
  const userInfo = store.userInfo
  const term = useRecord(() =>
    dataOf(
      api.termInfo<Term | null>({
        method: 'get',
        data: { termId, identityId: userInfo?.id, userId: userInfo?.userId },
        storage: trackingRecord(page.parameters, Number(isteacher) === 1),
      }),
    ),
  )
  const asked = (classId?: Id) => ({ termId, classId, teacherId: isShare ? undefined : userInfo?.id })
  /** Another class stands in the picker once its people are there. */
  let wanted = userInfo?.classId
  const status = useRecord(() => {
    const call = api.commitlist<SubmissionStatus | null>({ method: 'get', data: asked(wanted) })
    return covered('查询中...', dataOf(call), false)
  })
  const everybody = computed(() => status.data && recipientsIn(status.data))
  const classList = computed(() => status.data?.classMap ?? [])
  const classIndex = computed(() =>
    classList.value.findIndex(({ id }) => String(id) === String(everybody.value?.classId)),
  )
  const classId = computed(() => classList.value[classIndex.value]?.id)
  const participates = computed(() => Number(status.data?.noCall) === 1)

  const readIndex = ref(0)
  /** Of the people in sight, those that the read filter leaves. */
  const filtered = useRecord(
    () => {
      const data = { ...asked(classId.value), readStatus: readIndex.value }
      const call = api.readListInfo<SubmissionStatus | null>({ method: 'get', data })
      return covered('查询中...', dataOf(call), false)
    },
    { of: () => [classId.value, readIndex.value] },
  )
  const people = computed(() => {
    const record = readIndex.value ? filtered : status
    return { record, ...(record.data && recipientsIn(record.data)) }
  })

  const answers = useRecord(
    async () => {
      const data = { termId, order: 0, classId: classId.value }
      const call = api.commitDetail<{ commitListMap?: PersonAnswers[] | null } | null>({
        method: 'get',
        data,
        message: '获取数据中',
      })
      const [questions, { commitListMap }] = await Promise.all([readQuestions(termId), dataOf(call)])
      return { questions, persons: commitListMap ?? [] }
    },
    { of: () => classId.value },
  )

  const given = () => {
    const { questions = [], persons = [] } = answers.data ?? {}
    return [questions, persons, settings.answerSeparator] as const
  }

  watch(
    () => status.data,
    () => {
      wanted = classId.value ?? wanted
      if (readIndex.value) void filtered.load()
      if (!participates.value) void answers.load()
    },
  )

  async function load(): Promise<void> {
    await term.load()
    if (term.data) await status.load()
  }

  async function pickClass(index: number): Promise<void> {
    const before = wanted
    wanted = classList.value[index]?.id
    if (!(await status.load())) wanted = before
  }

  function remind() {
    const fields = { id: termId, classId: classId.value }
    return covered('催交中...', directRequest('post', 'api-infoGather/term/expeditingTerm', fields))
  }

  page.onShow(load)

  return {
    term,
    load,
    status,
    people,
    answers,
    everybody,
    submittedList: computed(() => viewsOfPersons(...given())),
    statisticalResult: computed(() => viewsOfQuestions(...given())),
    participates,
    classList,
    classIndex,
    readIndex,
    remind,
    pickClass,

    pickRead(index: number): void {
      readIndex.value = index
      void (index ? filtered : status).load()
    },

    clickuser(row: RecipientRow): void {
      if (participates.value || isShare || !row.commitId) return
      const comList = reviewSequence(people.value.rows ?? [], row)
      void page.open(`${gathering}/collection/statisticalResult`, {
        commitId: row.commitId,
        termId,
        user: 'teacher',
        id: row.identityId,
        comList,
        comIndex: comList.findIndex(({ identityId }) => identityId === row.identityId),
      })
    },

    mayExport: computed(() => Boolean(status.data) && !participates.value && Number(isteacher) === 1),
    exportfile: () => page.open(`${gathering}/creation/export`, { termId }),
  }
}
