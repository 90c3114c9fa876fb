import { computed, reactive, ref, watch } from 'vue'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { dataOf, sent } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { type Marks, useMarks } from '@/components/use-marks'
import { useOnce } from '@/components/use-once'
import { checkUnchanged, useRecord } from '@/components/use-record'
import { usePage } from '@/platform/screen'
import { kinds, routes } from './homework'
import { newState, states, type SubmittedRow } from './work'

type Submitted = Record<'goodPeoples' | 'isYesRead' | 'reject' | 'isNoRead', SubmittedRow[] | undefined>

interface Answer {
  isYesSubmitList?: Partial<Submitted>
  isNoSubmitList?: { notSubmit?: SubmittedRow[]; isNoSubmitLength?: number }
  /** 0: the excellent works can be proposed to the school. */
  canIsSubmit: number
  /** How many of them the school expects. */
  excellentNum: number
  taskName: string
}

export interface SubmissionGroup {
  title: string
  colour: string
  /** Those whom the search leaves. */
  readonly rows: SubmittedRow[]
  open: boolean
  /** Where they can be dealt with together. */
  marks?: Marks<SubmittedRow>
}

/** Who has handed in one homework, and what the teacher does with many at once. */
export function useSubmissions() {
  const page = usePage<Record<'id' | 'onlyTaskId' | 'releaseType', string>>()
  const { id, onlyTaskId, releaseType } = page.parameters
  const record = useRecord(() => {
    const data = { homeworkId: id, onlyTaskId }
    return dataOf(api.getCountStudentTaskIsSubmit<Answer>({ data, method: 'get', message: '获取数据中' }))
  })
  const tab = ref(0)
  const search = ref('')

  const rowsOf = (name: keyof Submitted) => record.data?.isYesSubmitList?.[name] ?? []
  const found = (rows: SubmittedRow[]) => rows.filter(({ userName }) => userName.includes(search.value))
  const group = (title: string, name: keyof Submitted, colour: string) => {
    const rows = computed(() => found(rowsOf(name)))
    return { title, colour, rows, open: false, source: () => rowsOf(name) }
  }
  const marked = (one: ReturnType<typeof group>) => ({
    ...one,
    marks: useMarks(
      () => one.rows.value,
      ({ detailNo }) => detailNo,
    ),
  })

  const excellent = reactive(marked(group('优秀', 'goodPeoples', '#f9a54d')))
  const read = reactive(group('已批阅', 'isYesRead', '#0bc99d'))
  const rejected = reactive(group('已驳回', 'reject', '#ff4d4f'))
  const unread = reactive(marked(group('未批阅', 'isNoRead', '#999')))
  const groups = [excellent, read, rejected, unread]
  // What waits for the teacher is open.
  unread.open = true

  const missing = computed(() => found(record.data?.isNoSubmitList?.notSubmit ?? []))
  const counts = computed(() => [
    groups.reduce((sum, one) => sum + one.source().length, 0),
    record.data?.isNoSubmitList?.isNoSubmitLength ?? 0,
  ])

  function clearMarks(): void {
    excellent.marks.clear()
    unread.marks.clear()
  }

  function show(index: number): void {
    tab.value = index
    search.value = ''
  }

  async function load(): Promise<void> {
    clearMarks()
    search.value = ''
    await record.load()
  }

  watch(search, clearMarks)
  // Also of what comes after a name was typed.
  watch([search, () => record.data], ([text]) => {
    if (text && tab.value === 0) for (const one of groups) one.open ||= one.source().length > 0
  })

  /** In the order of the groups, from one child to the next. */
  function open(row: SubmittedRow): void {
    const list = groups.flatMap(one => one.rows)
    const currentIndex = list.findIndex(({ detailNo }) => detailNo === row.detailNo)
    void page.open(`/${routes.work}`, { studentHomeworkId: row.detailNo, list, currentIndex })
  }

  const idsOf = (rows: SubmittedRow[]): Id[] => rows.map(({ detailNo }) => detailNo)

  const markRead = useOnce(async () => {
    const ids = idsOf(unread.marks.rows)
    if (!ids.length) return
    // A colleague may have said more about some of them meanwhile.
    await checkUnchanged(
      record,
      ({ isYesSubmitList }) => idsOf(isYesSubmitList?.isNoRead ?? []).filter(one => ids.includes(one)),
      newState,
    )
    const data = { ids, homeworkStatus: states.read }
    await sent(api.upadteStudentTaskStatus({ data, message: '批改中' }))
    void tip.success('批改成功')
    await load()
  })

  const sendUp = useOnce(async () => {
    const detailNo = idsOf(excellent.marks.rows.filter(({ isSuperior }) => Number(isSuperior) !== 1))
    if (!detailNo.length) return
    await sent(api.insertSubmitSuperior({ data: { detailNo, storeNo: id }, message: '提交中' }))
    void tip.success('提交成功')
    await load()
  })

  const remind = useOnce(async () => {
    await sent(api.getExpediting({ data: { id }, message: '请求中' }))
    void tip.success('请求成功')
    // The second tap of a double tap would ring at all families again.
    await page.pause(1000)
  })

  function share(): void {
    const { rows } = excellent.marks
    if (!rows.length) return
    void page.open('/pages_message/circle/addcircle/addcircle', {
      shareType: 1,
      shareList: rows.map(({ detailNo, userName, studentId }) => ({
        id: detailNo,
        userName,
        userId: studentId,
      })),
      shareTitle: `以下是 ‘${record.data?.taskName ?? ''}’ 获得优秀的同学`,
      shareKeyId: id,
    })
  }

  page.onShow(load)

  return {
    record,
    load,
    /** Nothing is handed in: it is only read. */
    onlyReading: Number(releaseType) === kinds.none,
    tab,
    show,
    search,
    counts,
    groups: groups as SubmissionGroup[],
    excellent,
    unread,
    missing,
    open,
    markRead,
    sendUp,
    share,
    remind,
  }
}
