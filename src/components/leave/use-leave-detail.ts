/*
 * Loads one request, or the report owed for a leave, and derives from it what the page shows and
 * which actions it offers. `load` chooses between `read` and `readReport` by the page's
 * parameters, passes the result through `latest` and puts it into `detail`; state, reject text,
 * steps and the `may…` flags are computed from there. The `family` supplies the calls, the folder
 * and the functions that turn raw answers into a detail, so nothing here depends on whose requests
 * they are. A report still to be filled in goes through `form`, with `isEdit` deciding whether the
 * page reads or writes.
 */
import { computed, reactive, ref, shallowRef } from 'vue'
import { succeeded } from '@/common/api/api'
import type { Id } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { useLeaveForm } from '@/components/leave-form/use-leave-form'
import { useLatest } from '@/components/use-latest'
import { useOnce } from '@/components/use-once'
import { back, open, usePage } from '@/platform/screen'
import {
  type DetailData,
  type DetailFamily,
  type LeaveAnswer,
  type LeaveDetail,
  type OwedReport,
  subFormOf,
} from './detail'
import { reportLine, stateCode } from './requests'
import { useDecision } from './use-decision'

const message = '加载中'

/**
 * One request: its answers, how far it is, and what the reader may do about it. With `isLeaveReport` it
 * is the report that is owed for a leave, filed or still to be filled in. `<LeaveDetail>` draws it.
 */
export function useLeaveDetail(family: DetailFamily) {
  const { calls, folder } = family
  const route = `pages_manage/${folder}/leaveDetail` as const
  const page = usePage<{
    id: string
    isTeacher?: string
    nesting?: string
    isLeaveReport?: string
    userId?: string
  }>()
  const { id = '', userId } = page.parameters
  /** 0 the applicant, 1 an approver, 2 somebody with a copy. */
  const isTeacher = Number.parseInt(page.parameters.isTeacher ?? '') || 0
  // Missing or unreadable counts as 0. Forms within a form are opened with 2, which makes
  // `isWhole` false and takes away withdrawing, filing and deciding.
  const nesting = Number.parseInt(page.parameters.nesting ?? '') || 0
  const ofReport = page.parameters.isLeaveReport === '1'
  const isWhole = nesting < 2

  const latest = useLatest()
  const form = useLeaveForm({ folder })
  const detail = shallowRef<LeaveDetail>()
  const reportModel = ref<Id>()
  const reportReject = ref<string>()
  /** The report is being filled in. */
  const isEdit = ref(false)

  const commit = computed(() => detail.value?.commit)
  /** What the page shows is this far: the request, or the report where that is what it is about. */
  const state = computed(() => {
    // The null check has to come first: Number(null) is 0, so a report that was never filed would
    // otherwise pass for one that is waiting.
    if (!commit.value || (ofReport && commit.value.reportType == null)) return undefined
    return ofReport ? Number(commit.value.reportType) : stateCode(commit.value)
  })
  const reject = computed(() => {
    // Only state 2 has a reason to show, and it goes away while the report is filled in again.
    if (isEdit.value || state.value !== 2) return undefined
    return ofReport ? reportReject.value : commit.value?.reject
  })
  const isApplicant = isWhole && isTeacher === 0

  // The target is a function because the report's id is known only once `load` has set `detail`;
  // until then it falls back to the id of the page.
  const decision = useDecision(family, {
    isTeacher,
    /** An outdated link may lead to the leave while its report waits. */
    target: () => (ofReport ? commit.value?.reportId : undefined) ?? id,
    reload: load,
  })

  async function load(): Promise<void> {
    const loaded = await latest(ofReport ? readReport() : read(id))
    if (!loaded) return
    detail.value = loaded
    // Looks at `status` alone, not at `stateCode`: with status 0 and status2 1 the latter gives 1,
    // and this would no longer hold.
    if (!ofReport && family.asksForReports && isTeacher && Number(loaded.commit.status) === 0) {
      await decision.offerReports(loaded.commit)
    }
  }

  /** Without an answer the page stays as it is. */
  async function read(commitId: Id): Promise<LeaveDetail | undefined> {
    const storage = { path: `/${route}`, data: { id: commitId, isTeacher: isTeacher || undefined } }
    const question = calls.SelLeaveCommitOne<DetailData>({ data: { id: commitId }, message, storage })
    // A rejected call and a refusal both end as undefined, on which `load` leaves `detail` alone.
    const answer = await question.catch(() => undefined)
    return answer?.data && succeeded(answer) ? family.read(answer.data) : undefined
  }

  async function readReport(): Promise<LeaveDetail | undefined> {
    const answer = await calls
      .SelLeaveCommitAndModel<OwedReport>({ data: { id }, message })
      .catch(() => undefined)
    const owed = answer?.data && succeeded(answer) ? family.readOwed(answer.data) : undefined
    // Leaves before the form, the model and `isEdit` are touched, so a failed reload doesn't
    // disturb what is being filled in.
    if (!owed?.leave) return undefined
    form.fill(owed.fields)
    reportModel.value = answer?.data.reportModel?.id
    const { reportId } = owed.leave.commit
    // Loose equality covers undefined as well: without an id there is nothing to read, and the
    // form opens at once.
    isEdit.value = reportId == null
    const report = reportId == null ? undefined : await read(reportId)
    reportReject.value = report?.commit.reject
    // The commit stays that of the leave, since `state` reads `reportType` from it; only the
    // answers are replaced by the report's, if it could be read.
    return { ...owed.leave, answers: report?.answers ?? owed.leave.answers }
  }

  // Gives true only once the report has gone out; missing answers and a refusal give undefined and
  // keep the page open.
  async function fileReport(): Promise<true | void> {
    const leaveResultList = form.answers()
    if (!leaveResultList) return
    const data = {
      leaveResultList,
      modelId: reportModel.value,
      nesting,
      leaveId: commit.value?.id,
      user_id: userId,
    }
    const answer = await calls.AddLeaveCommit({ data, message: '提交中' })
    if (!succeeded(answer)) return tip.error(answer.msg)
    void tip.success('提交成功')
    // Has to be fetched before `back`, while this page still lies on top of the other one. That
    // page then reloads its own data, if it has a method for it.
    const below = page.below<{ SelLeaveCommitOne(): unknown }>()
    await back()
    void below?.SelLeaveCommitOne?.()
    return true
  }

  // Needs a loaded commit. For an applicant's leave of `modelType` 1, a report with `reportType` 0
  // opens as a request under its own id, while one with 2 opens through the leave, where it can be
  // refilled. With 3 it counts as not filed, and a reader with `isTeacher` set gets nothing.
  function openReport(): void {
    const { id: leaveId, modelType, reportId, reportType } = commit.value!
    const isFiled = reportId != null && Number(reportType) !== 3
    if (!isFiled && isTeacher) return
    const waits = reportType != null && Number(reportType) === 0
    if (isTeacher || Number(modelType) !== 1 || waits) {
      return void open(`/${route}`, { id: reportId, isTeacher: isTeacher || undefined })
    }
    // The id is the leave's, not the report's: `readReport` asks by the leave and finds the report
    // from there.
    void open(`/${route}`, { isLeaveReport: 1, id: leaveId, userId })
  }

  function openSubForm(answer: LeaveAnswer): void {
    const record = subFormOf(answer)
    if (record) void open(`/${route}`, { id: record.leaveId, nesting: record.nesting })
  }

  // Must stay below the refs, `form` and `decision`, which `load` and its helpers use.
  void load()

  return reactive({
    detail,
    commit,
    state,
    reject,
    form,
    isWhole,
    isEdit,
    title: computed(() => {
      const { userName, fixedFormwork, reportTitle } = commit.value ?? {}
      return `${userName}的${fixedFormwork}${ofReport ? (reportTitle ?? '') : ''}`
    }),
    hasTag: computed(() => !ofReport || (!isEdit.value && state.value !== undefined)),
    report: computed(() =>
      isWhole && !ofReport && Number(commit.value?.reportFlag) === 1
        ? reportLine(commit.value!, isTeacher === 0)
        : undefined,
    ),
    steps: computed(() => (state.value === 3 ? [] : (detail.value?.steps ?? []))),
    mayWithdraw: computed(() => isApplicant && !isEdit.value && state.value === 0),
    mayRefill: computed(
      () => isApplicant && ofReport && !isEdit.value && (state.value === 2 || state.value === 3),
    ),
    mayFile: computed(() => isApplicant && ofReport && isEdit.value && form.contents.length > 0),
    mayDecide: computed(() => isWhole && isTeacher === 1 && !!detail.value?.undecided),
    mayAskForReport: computed(
      () => family.asksForReports && !ofReport && Number(commit.value?.modelType) !== 2,
    ),
    decision,
    submit: useOnce(fileReport, () => form.uploading),
    load,
    // Needs no new call: `readReport` has already put the fields into the form, even for a report
    // that was filed.
    refill: () => (isEdit.value = true),
    openReport,
    openSubForm,
  })
}

export type LeaveDetailState = ReturnType<typeof useLeaveDetail>
