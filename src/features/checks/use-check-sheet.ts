import { computed, reactive, ref, shallowRef } from 'vue'
import { api, succeeded } from '@/common/api/api'
import { tip } from '@/common/utils/tip'
import { useLatest } from '@/components/use-latest'
import { useMarks } from '@/components/use-marks'
import { useOnce } from '@/components/use-once'
import { textOf } from '@/common/utils/answers'
import { useUnsent } from '@/components/use-unsent'
import { ask, toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { holdTaps } from '@/platform/taps'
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
import { type Check, checkService, halfDay } from './check-service'
import { useSickLeaveForm } from './use-sick-leave-form'

/** Whom a list of students to pick from is for. */
export type Picking = 'personal' | 'sick' | 'late'

/** The check of a class: who is there, in the morning or at noon. */
export function useCheckSheet() {
  const page = usePage<{ id: string; teacherId: string; classId: string }>()
  const { id, teacherId, classId } = page.parameters
  /** Goes along with every call. */
  const whose = { teacherId, classId }
  const service = checkService(whose)
  const latest = useLatest()
  const shown = shallowRef<Check>()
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
    if (shown.value && shown.value.halfDay !== halfDay()) {
      picking.value = undefined
      sickLeave.open = false
      // What somebody is in the middle of is worth more than what the service has heard meanwhile.
    } else if (picking.value || unsaved.value) return
    return load()
  })

  async function load(): Promise<void> {
    const asked = halfDay()
    try {
      const next = await latest(id ? service.selInspectDetail(id) : service.selToday())
      if (!next) return
      shown.value = next
      page.title = next.title
      problem.value = undefined
      unsaved.value = false
      unsent.settle()
      if (next.state !== 'earlier' && !sickLeave.open) void loadSickLeave()
      if (next.draftProblem) void askAgain(next.draftProblem)
    } catch (reason) {
      // The lists of another half day must not be reported as those of this one.
      if (shown.value?.halfDay !== asked) shown.value = undefined
      problem.value = textOf(reason)
      if (shown.value) tip.error(problem.value)
    }
  }

  /** The first change would write over the draft that did not come. */
  async function askAgain(why: string): Promise<void> {
    const content = `${why}，没能取回未上报的名单`
    if (await ask({ content, cancel: '重新开始', confirm: '重新获取' })) await load()
  }

  /** The service wants to know for whom: the first who is there, else anybody. */
  function loadSickLeave(): Promise<void> {
    const { present, late, absent, personal, sick } = lists.value
    return sickLeave.load([...present, ...late, ...absent, ...personal, ...sick][0])
  }

  async function getSessions(): Promise<void> {
    const check = shown.value
    if (!check || check.state === 'earlier') return
    const restored = await latest(service.withDraft(check)).catch(reason => tip.error(textOf(reason, '')))
    if (!restored || restored.lists === check.lists) return
    shown.value = restored
    unsaved.value = restored.state === 'reported'
  }

  /** Each change is kept at once: teachers are called away. */
  async function setSessions(): Promise<void> {
    const check = shown.value!
    const saved = await service.setSessions(check)
    // A check that has been reported is never loaded with its draft.
    if (saved && check === shown.value && check.state === 'due') unsaved.value = false
  }

  /** Whoever comes back to a list later is not ticked there. */
  function untickMoved(next: CheckLists): void {
    const both = [
      [tickedPresent, next.present],
      [tickedAbsent, next.absent],
    ] as const
    for (const [ticked, staying] of both) {
      const keys = new Set(staying.map(keyOf))
      for (const student of ticked.rows) if (!keys.has(keyOf(student))) ticked.toggle(student)
    }
  }

  /** The next arrow does not carry along who was ticked before somebody went on leave. */
  function untickAll(): void {
    tickedPresent.clear()
    tickedAbsent.clear()
  }

  function change(next: CheckLists): void {
    if (picking.value === 'personal' || picking.value === 'sick') untickAll()
    else untickMoved(next)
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
    loadSickLeave,
    closePathogen,
    confirmSickLeave,
    submitToday,
    recordClick,
  })
}

export type CheckSheetState = ReturnType<typeof useCheckSheet>

const keyOf = ({ studentId }: CheckStudent) => String(studentId)
