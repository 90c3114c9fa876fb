import { reactive, shallowRef } from 'vue'
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import type { TeacherClassItem } from '@/common/types'
import { quietly, told } from '@/common/utils/answers'
import { type Route, usePage } from '@/platform/screen'
import {
  type ChosenRecipients,
  chosenRecipients,
  type Recipients,
  type RecipientTree,
  tickRecipients,
} from './recipient-tree'

export type TaskRecipients = ReturnType<typeof useTaskRecipients>

/** The school as the teacher may address it; the user reads why there is none. */
export async function askRecipientTree(): Promise<RecipientTree | undefined> {
  const data = { teacherId: store.userInfo?.id }
  const call = api.termToList<RecipientTree | null>({ method: 'get', data, message: '查询中' })
  return (await told(call))?.data ?? undefined
}

/**
 * Whom a task goes to: at first all classes that the teacher teaches, then whoever is ticked on the picker's
 * page, which hands its tree back. `<RecipientRows>` draws it; the page has to expose what the picker writes:
 *
 *     const recipients = useTaskRecipients('/pages_clockIn/tea_clock/select_manage_new')
 *     void recipients.loadDefault()
 *     void recipients.loadTree()
 *     defineExpose(recipients.host)
 */
export function useTaskRecipients(picker: `/${Route}`) {
  const page = usePage()
  const personList = shallowRef<RecipientTree | null>(null)
  const selectedStu = shallowRef<string[] | null>(null)
  const chosen = shallowRef<ChosenRecipients>()
  let picking = false

  /** Without any tick the recipients stay who they were. */
  function readTicks(): void {
    if (!personList.value) return
    chosen.value = chosenRecipients(personList.value, selectedStu.value) ?? chosen.value
  }

  async function loadTree(): Promise<boolean> {
    personList.value = (await askRecipientTree()) ?? personList.value
    return Boolean(personList.value)
  }

  async function loadDefault(): Promise<void> {
    const call = api.SelTeacherClass<TeacherClassItem[] | null>({ method: 'get', message: '加载中' })
    const classes = (await quietly(call))?.data ?? []
    // Who was chosen meanwhile holds.
    if (!classes.length || chosen.value) return
    chosen.value = {
      toGradeNums: null,
      toClassIds: classes.map(({ classId }) => classId),
      toStudentIds: null,
      gradeNames: [],
      classNames: classes.map(({ className }) => className),
      teacherNumber: 0,
      studentNumber: 0,
    }
  }

  /** Those of a task that was published before. */
  function take(task: Partial<Recipients> & { selectedStu?: string[] | null }): void {
    if (!personList.value) return
    selectedStu.value = task.selectedStu ?? null
    tickRecipients(personList.value, task)
    readTicks()
  }

  /** Those that `fields` gave before. */
  async function takeAgain(to: Recipients): Promise<void> {
    if (!(await loadTree())) return
    const teachers = new Set(personList.value?.teachers?.map(({ teacherStr }) => teacherStr))
    take({ ...to, selectedStu: to.toStudentIds?.filter(key => !teachers.has(key)) })
  }

  /** Takes one class out; its tick stays. */
  function removeClass(index: number): void {
    if (!chosen.value) return
    const without = <T>(list: T[] | null) => list?.filter((_, at) => at !== index) ?? []
    const toClassIds = without(chosen.value.toClassIds)
    chosen.value = {
      ...chosen.value,
      toClassIds: toClassIds.length ? toClassIds : null,
      classNames: without(chosen.value.classNames),
    }
  }

  async function pick(): Promise<void> {
    if (!personList.value && !(await loadTree())) return
    picking = await page.open(picker, {
      arraylist: personList.value,
      selectedStu: selectedStu.value ?? undefined,
    })
  }

  /** Nothing while there is nobody. */
  function fields(): Recipients | undefined {
    const { toGradeNums = null, toClassIds = null, toStudentIds = null } = chosen.value ?? {}
    return toGradeNums || toClassIds || toStudentIds ? { toGradeNums, toClassIds, toStudentIds } : undefined
  }

  // Who comes back from elsewhere has chosen nobody: a class that was taken out stays out.
  page.onShow(() => {
    if (picking) readTicks()
    picking = false
  })

  return reactive({
    chosen,
    host: { personList, selectedStu },
    loadTree,
    loadDefault,
    take,
    takeAgain,
    removeClass,
    pick,
    fields,
  })
}
