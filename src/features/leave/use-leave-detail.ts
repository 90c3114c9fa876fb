import { computed, reactive, ref, watch } from 'vue'
import type { Id } from '@/common/types'
import { dataOf, sent } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { useLeaveForm } from '@/components/leave-form/use-leave-form'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { useUnsent } from '@/components/use-unsent'
import { usePage } from '@/platform/screen'
import {
  type CommitRecord,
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

interface Shown extends LeaveDetail {
  /** What was filed of the report that a leave was agreed on, and the form for it. */
  report?: CommitRecord
  modelId?: Id
}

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
  const nesting = Number.parseInt(page.parameters.nesting ?? '') || 0
  const ofReport = page.parameters.isLeaveReport === '1'
  const isWhole = nesting < 2

  const form = useLeaveForm({ folder })
  const record = useRecord<Shown>(() => (ofReport ? readReport() : readToDecide()))
  /** A report that was refused or withdrawn is filled in anew. */
  const refilling = ref(false)

  const commit = computed(() => record.data?.commit)
  /** What the page shows is this far: the request, or the report where that is what it is about. */
  const state = computed(() => {
    if (!commit.value || (ofReport && commit.value.reportType == null)) return undefined
    return ofReport ? Number(commit.value.reportType) : stateCode(commit.value)
  })
  const isBack = computed(() => state.value === 2 || state.value === 3)
  /** The report is being filled in; not any more once somebody else has filed it. */
  const isEdit = computed(() => {
    if (!ofReport || !commit.value) return false
    return commit.value.reportId == null || (refilling.value && isBack.value)
  })
  const reject = computed(() => {
    if (isEdit.value || state.value !== 2) return undefined
    return ofReport ? record.data?.report?.reject : commit.value?.reject
  })
  /** The roll of a class opens its leaves for whoever reads it as if for the applicant. */
  const isApplicant = computed(() => isWhole && isTeacher === 0 && Number(commit.value?.isOwn ?? 1) === 1)

  const decision = useDecision(family, {
    isTeacher,
    /** An outdated link may lead to the leave while its report waits. */
    target: () => (ofReport ? commit.value?.reportId : undefined) ?? id,
    reload: record.load,
  })

  const mayDecide = computed(() => isWhole && isTeacher === 1 && !!record.data?.undecided)
  useUnsent(() => (mayDecide.value ? decision.reason : ''))

  async function read(commitId: Id): Promise<LeaveDetail> {
    const storage = { path: `/${route}`, data: { id: commitId, isTeacher: isTeacher || undefined } }
    const call = calls.SelLeaveCommitOne<DetailData>({ data: { id: commitId }, message, storage })
    return family.read(await dataOf(call))
  }

  async function readToDecide(): Promise<Shown> {
    const loaded = await read(id)
    const { modelType, status } = loaded.commit
    const waits = isTeacher > 0 && Number(status) === 0
    // No report follows another one.
    if (family.asksForReports && waits && Number(modelType) !== 2) decision.offerReports(loaded.commit)
    return loaded
  }

  async function readReport(): Promise<Shown> {
    const call = calls.SelLeaveCommitAndModel<OwedReport>({ data: { id }, message })
    const { reportModel, leaveCommit } = await dataOf(call)
    const leave = family.readLeave(leaveCommit)
    const { reportId } = leave.commit
    const report = reportId == null ? undefined : await read(reportId)
    // What is written there already stays.
    if (!form.contents.length)
      form.fill(reportModel?.leaveContentBeanList ?? reportModel?.teacherLeaveContentBeanList ?? [])
    return { ...leave, answers: report?.answers ?? [], report: report?.commit, modelId: reportModel?.id }
  }

  async function fileReport(): Promise<boolean | void> {
    const leaveResultList = form.answers()
    if (!leaveResultList) return
    const { modelId, commit } = record.data!
    const data = { leaveResultList, modelId, nesting, leaveId: commit.id, user_id: userId }
    await sent(calls.AddLeaveCommit({ data, message: '提交中' }))
    void tip.success('提交成功')
    return page.back()
  }

  function openReport(): void {
    const { id: leaveId, modelType, reportId, reportType } = commit.value!
    const isFiled = reportId != null && Number(reportType) !== 3
    if (!isFiled && !isApplicant.value) return
    const waits = reportType != null && Number(reportType) === 0
    if (!isApplicant.value || Number(modelType) !== 1 || waits) {
      return void page.open(`/${route}`, { id: reportId, isTeacher: isTeacher || undefined })
    }
    void page.open(`/${route}`, { isLeaveReport: 1, id: leaveId, userId })
  }

  function openSubForm(answer: LeaveAnswer): void {
    const record = subFormOf(answer)
    if (record) void page.open(`/${route}`, { id: record.leaveId, nesting: record.nesting })
  }

  // Somebody else was quicker: what is written there would be nobody's loss.
  watch(isEdit, edits => edits || form.sent())
  void record.load()

  return reactive({
    record,
    commit,
    state,
    reject,
    form,
    isWhole,
    isEdit,
    title: computed(() => {
      const { userName, fixedFormwork, reportTitle } = commit.value ?? {}
      const whole = [userName, fixedFormwork].filter(Boolean).join('的')
      return whole + (ofReport ? (reportTitle ?? '') : '')
    }),
    hasTag: computed(() => !ofReport || (!isEdit.value && state.value !== undefined)),
    report: computed(() =>
      isWhole && !ofReport && Number(commit.value?.reportFlag) === 1
        ? reportLine(commit.value!, isApplicant.value)
        : undefined,
    ),
    steps: computed(() => (state.value === 3 ? [] : (record.data?.steps ?? []))),
    // Where a second level still decides, the first one has: it is too late.
    mayWithdraw: computed(
      () =>
        isApplicant.value &&
        !isEdit.value &&
        state.value === 0 &&
        (ofReport || !Number(commit.value?.status)),
    ),
    mayRefill: computed(() => isApplicant.value && ofReport && !isEdit.value && isBack.value),
    mayFile: computed(() => isApplicant.value && ofReport && isEdit.value && form.contents.length > 0),
    mayDecide,
    decision,
    submit: useOnce(fileReport),
    refill: () => (refilling.value = true),
    openReport,
    openSubForm,
  })
}

export type LeaveDetailState = ReturnType<typeof useLeaveDetail>
