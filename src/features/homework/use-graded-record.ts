import { computed, reactive, ref, shallowRef } from 'vue'
import { api } from '@/common/api/api'
import type { AttachmentItem, Id } from '@/common/types'
import { fileTools } from '@/common/utils/file_tool'
import { dataOf, sent, told } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { type Marks, useMarks } from '@/components/use-marks'
import { useOnce } from '@/components/use-once'
import { checkUnchanged, useRecord } from '@/components/use-record'
import { useSearch } from '@/components/use-search'
import { copy } from '@/platform/clipboard'
import { ask, choose, toast } from '@/platform/overlay'
import { initials } from '@/platform/text'
import { type BestPost, type HomeworkLevel, useLevels } from './evaluation'
import { type GradedStudent, hasHandedIn, owes, stateOf, states } from './level-groups'
import { newState } from './work'

export interface GradedRecord {
  title: string
  commitDetail?: GradedStudent[] | null
  circleDetail?: (BestPost & { attachmentList?: AttachmentItem[] | null }) | null
}

const nobody = '没有名单'
const nobodyTicked = '请先选择名单'

/** One recorded homework: who has handed it in, and how good it was. */
export function useGradedRecord(id: string | undefined) {
  const record = useRecord(
    () => dataOf(api.homeworkCommitDetail<GradedRecord>({ data: { id }, message: '加载中' })),
    tip.error,
  )
  const students = computed(() => record.data?.commitDetail ?? [])
  const marks = useMarks(
    () => students.value,
    ({ studentId }) => studentId,
  )
  const levels = useLevels()
  const level = shallowRef<HomeworkLevel>()
  const submitted = useSection(() => students.value.filter(hasHandedIn), marks)
  const missing = useSection(() => students.value.filter(one => stateOf(one) === states.missing), marks)
  const someTicked = computed(() => [...submitted.rows, ...missing.rows].some(marks.has))

  async function load(): Promise<void> {
    await record.load()
    marks.clear()
    level.value = undefined
    for (const { search } of [submitted, missing]) search.text = ''
  }

  function warnWithoutTicks(): void {
    if (!someTicked.value) toast('请选择学生')
  }

  function tick(student: GradedStudent): void {
    marks.toggle(student)
    warnWithoutTicks()
  }

  function chooseLevel(wanted: HomeworkLevel | undefined): void {
    level.value = wanted
    warnWithoutTicks()
  }

  /** Before this part of the record is written. */
  const check = (part: (whole: GradedRecord) => unknown) => checkUnchanged(record, part, newState)

  const judge = useOnce(async (status: number) => {
    if (!students.value.length) return toast(nobody)
    if (!marks.rows.length) return toast(nobodyTicked)
    const ids = idsOf(marks.rows)
    await check(({ commitDetail }) => commitDetail?.filter(({ studentId }) => ids.includes(studentId)))
    await sent(api.statusUpdate({ data: { status, id, level_id: level.value?.id, ids }, message: '处理中' }))
    void tip.success('修改成功')
    await load()
  })

  const sending = useOnce(async (owing: GradedStudent[]) => {
    const call = api.notCommitPush({ data: { id, studentList: idsOf(owing) }, message: '提醒中' })
    await sent(call, () => tip.error('提醒失败，请联系管理员'), tip.error)
    void tip.success('提醒完成')
  })

  /** Whoever has handed it in needs no reminder, ticked or not. */
  async function remind(): Promise<void> {
    if (
      !(await ask({
        title: '提示',
        content: '是否将未提交学生推送给家长？',
        cancel: '取消',
        confirm: '确定',
      }))
    )
      return
    if (!students.value.length) return toast(nobody)
    const owing = marks.rows.filter(owes)
    if (!owing.length) return toast(nobodyTicked)
    await sending.run(owing)
  }

  async function exportSheet(): Promise<void> {
    const way = await choose(['查看excel表格', '复制下载链接'])
    if (way < 0) return
    const answer = await told(api.excel<string>({ data: { id }, message: '处理中' }), tip.error)
    if (!answer) return
    if (way === 0) return fileTools.openFile(answer.data)
    toast((await copy(answer.data)) ? '复制下载链接成功' : '复制下载链接失败')
  }

  return reactive({
    record,
    load,
    check,
    students,
    marks: { has: marks.has, toggle: tick },
    submitted,
    missing,
    someTicked,
    levels,
    level,
    chooseLevel,
    judge,
    remind,
    exportSheet,
  })
}

export type GradedRecordState = ReturnType<typeof useGradedRecord>

const idsOf = (rows: GradedStudent[]): Id[] => rows.map(({ studentId }) => studentId)

/** Some of the students, found by the initials of their names and ticked together. */
function useSection(students: () => GradedStudent[], marks: Marks<GradedStudent>) {
  const members = computed(students)
  const search = useSearch(
    () => members.value,
    ({ studentName }) => initials(studentName.trim()),
  )
  const inverted = ref(false)
  const all = computed(() => search.rows.length > 0 && search.rows.every(marks.has))

  function toggleAll(): void {
    const wanted = !all.value
    inverted.value = false
    search.rows.filter(row => marks.has(row) !== wanted).forEach(marks.toggle)
  }

  function invert(): void {
    inverted.value = !inverted.value
    search.rows.forEach(marks.toggle)
  }

  return reactive({ search, members, rows: computed(() => search.rows), all, inverted, toggleAll, invert })
}

export type StudentSection = ReturnType<typeof useSection>
