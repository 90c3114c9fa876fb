import { computed, reactive, ref, shallowRef } from 'vue'
import { api, succeeded } from '@/common/api/api'
import type { Id } from '@/common/types'
import { today } from '@/common/utils/dates'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/told'
import { useLatest } from '@/components/use-latest'
import { useMarks } from '@/components/use-marks'
import { useOnce } from '@/components/use-once'
import { dataOf, textOf } from '@/components/use-record'
import { useUnsent } from '@/components/use-unsent'
import { toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { holdTaps } from '@/platform/taps'
import { draftOf, readDraft } from './check-draft'
import {
  candidates,
  type CheckLists,
  type CheckRecord,
  type CheckStudent,
  listsOf,
  moved,
  onSickLeave,
  reportOf,
  type Standing,
} from './check-lists'
import { useSickLeaveForm } from './use-sick-leave-form'

interface Answered {
  title: string
  className: string
  data: CheckRecord
}

interface CurrentCheck extends Answered {
  /** 0: not reported yet. */
  type: number
  /** 0 in the morning, else at noon. */
  am_pm: number
}

interface EarlierCheck extends Answered {
  /** 1: it is the current one. */
  snTimeType: number
}

/** Whom a list of students to pick from is for. */
export type Picking = 'personal' | 'sick' | 'late'

interface Shown {
  /** `due`: still to be reported. `reported`: can be corrected. `earlier`: only read. */
  state: 'due' | 'reported' | 'earlier'
  title: string
  className: string
  isNoon: boolean
  record: CheckRecord
  lists: CheckLists
  /** The half day of the phone at which it was loaded. */
  halfDay: string
}

/** The check of a class: who is there, in the morning or at noon. */
export function useCheckSheet() {
  const page = usePage<{ id: string; teacherId: string; classId: string }>()
  const { id, teacherId, classId } = page.parameters
  /** Goes along with every call. */
  const whose = { teacherId, classId }
  const latest = useLatest()
  const shown = shallowRef<Shown>()
  const problem = ref<string>()
  const picking = ref<Picking>()
  /** Changes that a new load would not bring back. */
  const unsaved = ref(false)

  const lists = computed(() => shown.value?.lists ?? listsOf({} as CheckRecord))
  const listed = computed(() => (picking.value ? candidates(lists.value, picking.value) : []))
  const picked = useMarks(() => listed.value, keyOf)
  const tickedPresent = useMarks(() => lists.value.present, keyOf)
  const tickedAbsent = useMarks(() => lists.value.absent, keyOf)
  const sickLeave = useSickLeaveForm(whose)
  const unsent = useUnsent(() => (unsaved.value ? lists.value : undefined))

  page.onShow(() => {
    // What somebody is in the middle of is worth more than what the service has heard meanwhile.
    const busy = picking.value || sickLeave.open || unsaved.value
    if (!busy || shown.value?.halfDay !== halfDay()) return load()
  })

  async function load(): Promise<void> {
    const asked = halfDay()
    try {
      const next = await latest(id ? selInspectDetail(id) : selToday())
      if (!next) return
      shown.value = next
      page.title = next.title
      problem.value = undefined
      unsaved.value = false
      unsent.settle()
    } catch (reason) {
      // The lists of another half day must not be reported as those of this one.
      if (shown.value?.halfDay !== asked) shown.value = undefined
      problem.value = textOf(reason)
      if (shown.value) tip.error(problem.value)
    }
  }

  async function selToday(): Promise<Shown> {
    const current = await dataOf(api.selToday<CurrentCheck>({ data: whose, message: '查询中' }))
    const { type, am_pm, title, className, data: record } = current
    const state = Number(type) === 0 ? 'due' : 'reported'
    const lists = listsOf(record)
    if (!sickLeave.open) void loadSickLeave(lists)
    const isNoon = Number(am_pm) !== 0
    const check: Shown = { state, title, className, isNoon, record, lists, halfDay: halfDay() }
    return state === 'due' ? withDraft(check) : check
  }

  async function selInspectDetail(id: Id): Promise<Shown> {
    const data = { id, ...whose }
    const earlier = await dataOf(api.selInspectDetail<EarlierCheck>({ data, message: '查询中' }))
    const current = Number(earlier.snTimeType) === 1 ? await selToday().catch(textOf) : undefined
    if (typeof current === 'string') tip.error(current)
    // It can be corrected while its time lasts.
    else if (current?.state === 'reported') return current
    const { title, className, data: record } = earlier
    const lists = listsOf(record)
    return { state: 'earlier', title, className, isNoon: false, record, lists, halfDay: halfDay() }
  }

  /** The service wants to know for whom: the first who is there, else anybody. */
  function loadSickLeave({ present, late, absent, personal, sick } = lists.value): Promise<void> {
    return sickLeave.load([...present, ...late, ...absent, ...personal, ...sick][0])
  }

  /** As the teacher left it. */
  async function withDraft(check: Shown): Promise<Shown> {
    const answer = await told(api.getSessions<string | null>({ data: whose, message: '查询中' }), tip.error)
    return { ...check, ...(answer && readDraft(answer.data, nameOf(check))) }
  }

  async function getSessions(): Promise<void> {
    if (!shown.value || shown.value.state === 'earlier') return
    const restored = await latest(withDraft(shown.value))
    if (restored) shown.value = restored
  }

  /** Each change is kept at once: teachers are called away. */
  async function setSessions(): Promise<void> {
    const check = shown.value!
    const result = draftOf(nameOf(check), check.record, check.lists)
    const saved = await told(api.setSessions({ data: { ...whose, result }, message: '缓存中' }), tip.error)
    // A check that has been reported is never loaded with its draft.
    if (saved && check === shown.value && check.state === 'due') unsaved.value = false
  }

  function change(next: CheckLists): void {
    shown.value = { ...shown.value!, lists: next }
    unsaved.value = true
    picking.value = undefined
    // The names behind the one that has left move up.
    holdTaps()
    void setSessions()
  }

  function submitStatus(students: readonly CheckStudent[], to: Standing): void {
    if (students.length) change(moved(lists.value, students, to))
  }

  function openBottom(to: Picking): void {
    picked.clear()
    picking.value = to
  }

  function confirmPicked(): void {
    if (picking.value !== 'sick') {
      if (picked.rows.length) return submitStatus(picked.rows, picking.value!)
      picking.value = undefined
    } else if (picked.rows.length) sickLeave.open = true
    else tip.showNoneMessage('请选择需要请病假的学生')
  }

  function cancelClick(): void {
    picking.value = undefined
  }

  /** Back to the students who were picked. */
  function closePathogen(): void {
    sickLeave.open = false
    void setSessions()
  }

  const confirmSickLeave = useOnce(
    async () => {
      const answers = sickLeave.take()
      if (answers) change(onSickLeave(lists.value, picked.rows, answers))
    },
    () => sickLeave.form.uploading,
  )

  const submitToday = useOnce(async () => {
    if (shown.value?.halfDay !== halfDay()) {
      await load()
      return tip.showNoneMessage('已到新的检查时段，请核对名单后再上报')
    }
    const data = { ...whose, ...reportOf(lists.value) }
    const answer = await api.submitToday<string>({ data, message: '上报中' })
    if (!succeeded(answer)) return tip.showNoneMessage(answer.msg)
    unsaved.value = false
    toast(answer.data, { icon: 'success', mask: true })
    page.later(1500, load)
  })

  function recordClick(): Promise<boolean> {
    const both = teacherId && classId ? { teacherId, classId } : {}
    return page.open('/pages_manage/examine/examineIndex', both)
  }

  return reactive({
    /** Opened from the records. */
    isRecord: id !== undefined,
    shown,
    lists,
    problem,
    load,
    picking,
    listed,
    picked,
    tickedPresent,
    tickedAbsent,
    sickLeave,
    getSessions,
    submitStatus,
    openBottom,
    cancelClick,
    confirmPicked,
    loadSickLeave: () => loadSickLeave(),
    closePathogen,
    confirmSickLeave,
    submitToday,
    recordClick,
  })
}

export type CheckSheetState = ReturnType<typeof useCheckSheet>

const keyOf = ({ studentId }: CheckStudent) => String(studentId)

/** The check changes at noon, and with the day. */
const halfDay = () => `${today()} ${new Date().getHours() < 12 ? 0 : 1}`

/** Tells the drafts of two checks apart. */
const nameOf = ({ halfDay, isNoon }: Shown) => `${halfDay.slice(0, 10)} ${Number(isNoon)}`
