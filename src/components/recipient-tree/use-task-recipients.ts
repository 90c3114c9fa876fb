import { reactive, shallowRef, watch } from 'vue'
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import type { TeacherClassItem } from '@/common/types'
import { attempt, dataOf, silently } from '@/common/utils/answers'
import { followRecord, useRecord } from '@/components/use-record'
import { type Route, usePage } from '@/platform/screen'
import {
  type ChosenRecipients,
  chosenRecipients,
  type Recipients,
  type RecipientTree,
  tickRecipients,
} from './recipient-tree'

export type TaskRecipients = ReturnType<typeof useTaskRecipients>

/** The school as the teacher may address it. */
export function askRecipientTree(): Promise<RecipientTree> {
  const data = { teacherId: store.userInfo?.id }
  return dataOf(api.termToList<RecipientTree | null>({ method: 'get', data, message: '查询中' }))
}

/**
 * Whom a form, a list or a clock-in task goes to, ticked in one tree: at first all classes that the teacher
 * teaches, then whoever is ticked on the picker's page, which hands its tree back. `<RecipientRows>` draws it; the
 * page has to expose what the picker writes:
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

  /** Without any tick the recipients stay who they were. */
  function readTicks(): void {
    if (!personList.value) return
    chosen.value = chosenRecipients(personList.value, selectedStu.value) ?? chosen.value
  }

  /** Once: the ticks of the picker stand in it. */
  async function loadTree(): Promise<boolean> {
    personList.value ??= (await attempt(askRecipientTree())) ?? null
    return Boolean(personList.value)
  }

  const taught = useRecord(
    () => dataOf(api.SelTeacherClass<TeacherClassItem[]>({ method: 'get', message: '加载中' })),
    silently,
  )
  followRecord(taught, classes => {
    // Who was chosen meanwhile holds.
    if (!classes.length || chosen.value) return
    chosen.value = {
      ...nobody,
      toClassIds: classes.map(({ classId }) => classId),
      classNames: classes.map(({ className }) => className),
    }
  })

  /** Those of a task that was published before. Where all of them have left, it does not go to everybody instead. */
  function take(task: Partial<Recipients> & { selectedStu?: string[] | null }): void {
    if (!personList.value) return
    selectedStu.value = task.selectedStu ?? null
    tickRecipients(personList.value, task)
    chosen.value = chosenRecipients(personList.value, selectedStu.value) ?? nobody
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
    // Classes that did not come at first stand there when the user is back.
    if (taught.problem) void taught.load()
    if (!(await loadTree())) return
    await page.open(picker, {
      arraylist: personList.value,
      selectedStu: selectedStu.value ?? undefined,
    })
  }

  /** Nothing while there is nobody. */
  function fields(): Recipients | undefined {
    const { toGradeNums = null, toClassIds = null, toStudentIds = null } = chosen.value ?? {}
    return toGradeNums || toClassIds || toStudentIds ? { toGradeNums, toClassIds, toStudentIds } : undefined
  }

  // Only a tree that the picker hands over chooses anew: a class that was taken out stays out until then.
  watch(personList, readTicks)

  return reactive({
    chosen,
    host: { personList, selectedStu },
    loadTree,
    loadDefault: taught.load,
    take,
    removeClass,
    pick,
    fields,
  })
}

const nobody: ChosenRecipients = {
  toGradeNums: null,
  toClassIds: null,
  toStudentIds: null,
  gradeNames: [],
  classNames: [],
  teacherNumber: 0,
  studentNumber: 0,
}
