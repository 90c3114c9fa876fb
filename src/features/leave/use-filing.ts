import { computed, reactive, ref, shallowRef } from 'vue'
import { succeeded } from '@/common/api/api'
import type { Id } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { useLeaveForm } from '@/components/leave-form/use-leave-form'
import { useLatest } from '@/components/use-latest'
import { useOnce } from '@/components/use-once'
import { dataOf, noData, textOf } from '@/common/utils/answers'
import { type LeaveFamily, type LeaveModel, loadModel } from './family'

export interface LeaveTypeItem {
  id: Id
  title: string
}

export interface FilingOptions {
  student?: { id: Id; name: string }
  /** The one type to file, where the page was opened for it. */
  only?: LeaveTypeItem
  /** Done once the request has been filed; `true` when it leaves the page. */
  filed(): unknown
  /** The service gave no form; gets its text. */
  formless(text: unknown): unknown
}

/** Filing a request: choose its type, fill in the form that the school has for it, send it. */
export function useFiling(family: LeaveFamily, { student, only, filed, formless }: FilingOptions) {
  const isStaff = family.folder === 'teacherLeave'
  const form = useLeaveForm({
    folder: family.folder,
    years: isStaff ? [-1, 1] : [0, 1],
    startInWords: isStaff,
    presetEnd: true,
  })
  const latest = useLatest()
  const types = ref<LeaveTypeItem[]>()
  const typeIndex = ref(0)
  const model = shallowRef<LeaveModel>()
  /** Why there is no form. */
  const problem = ref<string>()
  const chosen = computed(() => only ?? types.value?.[typeIndex.value])
  let kind: 1 | 2 | undefined

  /** `type` 1: leaves, 2: reports; without it, of staff, punches that are made up for. A form of that kind which is there already stays as it is filled in. */
  async function load(type?: 1 | 2): Promise<void> {
    if (model.value && kind === type) return
    kind = type
    if (only) return loadForm()
    try {
      const call = family.calls.SelLeaveType<LeaveTypeItem[]>({ data: { type }, message: '加载中' })
      const loaded = await latest(dataOf(call))
      if (!loaded) return
      if (!Array.isArray(loaded)) throw noData
      types.value = loaded
    } catch (reason) {
      types.value = undefined
      show()
      problem.value = textOf(reason)
      return
    }
    if (!types.value[typeIndex.value]) typeIndex.value = 0
    await loadForm()
  }

  async function loadForm(): Promise<void> {
    show()
    if (!chosen.value) return
    try {
      const loaded = await latest(loadModel(family, chosen.value.id, { studentId: student?.id }))
      if (loaded) show(loaded)
    } catch (reason) {
      problem.value = textOf(reason)
      formless(reason)
    }
  }

  function show(loaded?: LeaveModel): void {
    problem.value = undefined
    model.value = loaded
    form.fill(loaded?.contents)
  }

  async function choose(index: number): Promise<void> {
    typeIndex.value = index
    await loadForm()
  }

  async function send() {
    const leaveResultList = form.answers()
    if (!leaveResultList) return
    const data = {
      leaveResultList,
      modelId: model.value?.id,
      fixedFormwork: chosen.value?.title,
      nesting: 1,
      student_id: student?.id,
    }
    const answer = await family.calls.AddLeaveCommit({ data, message: '提交中' })
    if (!succeeded(answer)) return tip.error(answer.msg)
    form.sent()
    void tip.success('提交成功')
    const left = await filed()
    // The next request begins with an empty form.
    if (left !== true) show()
    return left
  }

  return reactive({
    form,
    types,
    typeIndex,
    problem,
    steps: computed(() => model.value?.steps ?? []),
    load,
    choose,
    submit: useOnce(send, () => form.uploading),
  })
}

export type Filing = ReturnType<typeof useFiling>
