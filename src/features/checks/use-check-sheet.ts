import { computed, reactive, ref, shallowRef } from 'vue'
import { api } from '@/common/api/api'
import { attempt, sent } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { useLatest } from '@/components/use-latest'
import { useMarks } from '@/components/use-marks'
import { checkPresent, useOnce } from '@/components/use-once'
import { followRecord, useRecord } from '@/components/use-record'
import { useUnsent } from '@/components/use-unsent'
import { ask, toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import {
  areSame,
  candidates,
  type CheckLists,
  type CheckRecord,
  type CheckStudent,
  listsOf,
  moved,
  movedBetween,
  newsIn,
  onSickLeave,
  redone,
  reportOf,
  type Standing,
} from './check-lists'
import { checkService, halfDay } from './check-service'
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
  /** The lists of another half day must not be reported as those of this one. */
  const check = useRecord(() => (id ? service.selInspectDetail(id) : service.selToday()), { of: halfDay })
  /** The lists as they have been changed since. */
  const changed = shallowRef<CheckLists>()
  /** As the service was last known to keep them. */
  let known = nobody
  /** A new load would not bring all changes back. */
  const unsaved = ref(false)
  /** Drafts are saved one after the other. */
  let saves = Promise.resolve()
  /** What went out as the last report. */
  let lastSent: CheckLists | undefined
  const picking = ref<Picking>()

  const lists = computed(() => changed.value ?? check.data?.lists ?? nobody)
  const listed = computed(() => (picking.value ? candidates(lists.value, picking.value) : []))
  const picked = useMarks(() => listed.value, keyOf)
  const tickedPresent = useMarks(() => lists.value.present, keyOf)
  const tickedAbsent = useMarks(() => lists.value.absent, keyOf)
  const sickLeave = useSickLeaveForm(whose)
  useUnsent(() => (unsaved.value ? lists.value : undefined))

  page.onShow(() => {
    if (check.data && check.data.halfDay !== halfDay()) {
      picking.value = undefined
      sickLeave.open = false
      // What somebody is in the middle of is worth more than what the service has heard meanwhile.
    } else if (picking.value || unsaved.value) return
    return check.load()
  })

  followRecord(check, (next, before) => {
    const isSameCheck = before?.halfDay === next.halfDay
    const goesOn = unsaved.value && isSameCheck && !hasArrived(next.lists)
    changed.value = goesOn ? redone(next.lists, known, lists.value) : undefined
    known = next.lists
    unsaved.value = goesOn
    page.title = next.title
    if (next.state !== 'earlier' && !sickLeave.open) void loadSickLeave()
    if (next.draftProblem && !page.closed) void askAgain(next.draftProblem)
  })

  /** A report may have been heard without an answer. Of other answers for a sick child no list can tell. */
  function hasArrived(next: CheckLists): boolean {
    const own = lists.value
    return own === lastSent && movedBetween(known, own).length > 0 && !movedBetween(next, own).length
  }

  /** Whatever was changed before is missing on the page. */
  async function askAgain(why: string): Promise<void> {
    const content = `${why}，没能取回未上报的名单`
    if (await ask({ content, cancel: '重新开始', confirm: '重新获取' })) await check.load()
  }

  /** The service wants to know for whom: the first who is there, else anybody. */
  function loadSickLeave(): Promise<void> {
    const { present, late, absent, personal, sick } = lists.value
    return sickLeave.load([...present, ...late, ...absent, ...personal, ...sick][0])
  }

  async function getSessions(): Promise<void> {
    const asked = check.data
    if (!asked || asked.state === 'earlier') return
    const restored = await attempt(latest(service.getSessions(asked, '查询中')), tip.error)
    if (!restored || asked !== check.data) return
    changed.value = restored
    if (asked.state === 'due') known = restored
    unsaved.value = asked.state === 'reported'
  }

  /** Each change is kept at once: teachers are called away. */
  function setSessions(): void {
    if (unsaved.value) saves = saves.then(save)
  }

  async function save(): Promise<void> {
    // It has gone along with the one before.
    if (!unsaved.value) return
    const asked = check.data!
    // A check that has been reported is never loaded with its draft.
    if (asked.state === 'reported') return void (await service.setSessions(asked, lists.value))
    // Somebody else may be at the same check: what they have changed stays.
    const draft = service.getSessions(asked).then(async kept => ({
      kept,
      // With a report its draft goes.
      isReported: !kept && (await service.isReported()),
    }))
    const found = await attempt(draft, tip.error)
    if (!found || asked !== check.data) return
    if (found.isReported) {
      tip.showNoneMessage(reportedWord)
      return void (await check.load())
    }
    const { kept = known } = found
    if (!areSame(kept, known)) changed.value = redone(kept, known, lists.value)
    known = kept
    const saving = lists.value
    if (!(await service.setSessions(asked, saving)) || asked !== check.data) return
    known = saving
    unsaved.value = saving !== lists.value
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
    changed.value = next
    unsaved.value = true
    picking.value = undefined
    setSessions()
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

  /** What was told of those who had been picked goes with them. */
  function cancelClick(): void {
    picking.value = undefined
    sickLeave.form.clear()
  }

  /** Back to the students who were picked. */
  function closePathogen(): void {
    sickLeave.open = false
    setSessions()
  }

  const confirmSickLeave = useOnce(async () => {
    const answers = sickLeave.take()
    if (answers) change(onSickLeave(lists.value, picked.rows, answers))
  })

  const submitToday = useOnce(async () => {
    const shown = check.data!
    await saves
    const seen = { ...shown, known, lists: lists.value }
    // A report replaces the one before: it goes out only for what its teacher has seen.
    const { halfDay, state, draftProblem } = await check.now()
    if (halfDay !== seen.halfDay) return tip.showNoneMessage('已到新的检查时段，请核对名单后再上报')
    if (state !== seen.state) return tip.showNoneMessage(reportedWord)
    if (draftProblem) return checkPresent(page)
    const news = newsIn(known, seen.known, seen.lists)
    if (news) return tip.showNoneMessage(`名单有变化（${news}），请核对后再上报`)

    lastSent = lists.value
    const data = { ...whose, ...reportOf(lastSent) }
    const answer = await sent(api.submitToday<string>({ data, message: '上报中' }), tip.showNoneMessage)
    unsaved.value = false
    toast(answer.data, { icon: 'success', mask: true })
    page.later(1500, check.load)
  })

  function recordClick(): Promise<boolean> {
    const both = teacherId && classId ? { teacherId, classId } : {}
    return page.open('/pages_manage/examine/examineIndex', both)
  }

  return reactive({
    /** Opened from the records. */
    isRecord: id !== undefined,
    check,
    lists,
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

const reportedWord = '已有人上报，请核对名单后再修改'
const nobody = listsOf({} as CheckRecord)
const keyOf = ({ studentId }: CheckStudent) => String(studentId)
