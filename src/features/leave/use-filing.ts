import { computed, reactive, ref, watch } from 'vue'
import type { Id } from '@/common/types'
import { dataOf, listOf, sent, type Tell } from '@/common/utils/answers'
import { today } from '@/common/utils/dates'
import { surelyAdded } from '@/common/utils/surely-added'
import { tip } from '@/common/utils/tip'
import { useLeaveForm } from '@/components/leave-form/use-leave-form'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { usePage } from '@/platform/screen'
import { type LeaveFamily, type LeaveModel, loadModel } from './family'
import type { LeaveCommit } from './requests'

export interface LeaveTypeItem {
  id: Id
  title: string
}

interface TypedForm extends LeaveModel {
  type: LeaveTypeItem
}

interface Filed {
  kind?: 1 | 2
  fixedFormwork: string
  leaveResultList: string
}

interface FilingOptions {
  student?: { id: Id; name: string }
  /** The one type to file, where the page was opened for it. */
  only?: LeaveTypeItem
  /** Done once the request has been filed; `true` when it leaves the page. */
  filed(): unknown
  /** The service gave no form; gets its text. */
  formless: Tell
}

/** Filing a request: choose its type, fill in the form that the school has for it, send it. */
export function useFiling(family: LeaveFamily, { student, only, filed, formless }: FilingOptions) {
  const page = usePage()
  const isStaff = family.folder === 'teacherLeave'
  const form = useLeaveForm({
    folder: family.folder,
    years: isStaff ? [-1, 1] : [0, 1],
    startInWords: isStaff,
    presetEnd: true,
    several: true,
  })
  /** 1: leaves, 2: reports; without it, of staff, punches that are made up for. */
  const kind = ref<1 | 2>()
  const typeIndex = ref(0)
  /** Forms that were begun, by type: a look at another one takes nothing away. */
  const begun = new Map<Id, TypedForm>()
  // The punches that can be made up for are others each day.
  watch(today, () => page.unsent || begun.clear(), { flush: 'sync' })
  /** How many have gone out: the next one begins with an empty form. */
  const count = ref(0)

  const types = useRecord(askTypes, { of: () => kind.value })
  const chosen = computed(() => types.data?.[typeIndex.value] ?? types.data?.[0])
  const model = useRecord(askForm, {
    of: () => [chosen.value?.id, count.value],
    refused: formless,
    failed: formless,
  })
  const shown = computed(() => (chosen.value ? model.data : undefined))

  async function askTypes(): Promise<LeaveTypeItem[]> {
    if (only) return [only]
    const options = { data: { type: kind.value }, message: '加载中' }
    return dataOf(family.calls.SelLeaveType<LeaveTypeItem[]>(options))
  }

  async function askForm(): Promise<TypedForm | undefined> {
    const type = chosen.value
    // It follows the types, which may wait for a new sign-in themselves.
    if (!type) return undefined
    const model = begun.get(type.id) ?? { ...(await loadModel(family, type.id, student?.id)), type }
    begun.set(type.id, model)
    return model
  }

  watch(
    () => [chosen.value?.id, count.value],
    () => chosen.value && model.load(),
  )
  watch(shown, model => form.fill(model?.contents))

  /** A form of that kind which is there already stays as it is filled in. */
  async function load(type?: 1 | 2): Promise<void> {
    if (types.data && kind.value === type) return
    kind.value = type
    await types.load()
  }

  /** Nobody has to decide on the same leave twice because an answer was lost. */
  const file = surelyAdded(
    () => {
      const data = { type: 1, page: 1, pagenum: 10 }
      return listOf(family.calls.SelLeaveCommitList<LeaveCommit[] | null>({ data, message: '提交中' }))
    },
    // A report that was owed stands within its leave.
    ({ id, reportId }) => `${id} ${reportId ?? ''}`,
    ({ fixedFormwork, matter, startTime, endTime, reportId }, filed: Filed) => {
      const isSaid = (text?: string) => !text || filed.leaveResultList.includes(JSON.stringify(text))
      const isSame = fixedFormwork === filed.fixedFormwork && [matter, startTime, endTime].every(isSaid)
      return reportId == null ? isSame : filed.kind === 2
    },
  )

  async function send() {
    const leaveResultList = form.answers()
    if (!leaveResultList) return
    const { id: modelId, type } = model.data!
    const data = {
      leaveResultList,
      modelId,
      fixedFormwork: type.title,
      nesting: 1,
      student_id: student?.id,
    }
    const write = () => family.calls.AddLeaveCommit({ data, message: '提交中' })
    await sent(file(write, { ...data, kind: kind.value }))
    form.sent()
    void tip.success('提交成功')
    const left = await filed()
    if (left !== true) {
      begun.delete(type.id)
      form.fill()
      count.value++
    }
    return left
  }

  return reactive({
    form,
    types: computed(() => (only ? undefined : types.data)),
    typeIndex: computed(() => types.data?.indexOf(chosen.value!)),
    /** Why there is no form. */
    missing: computed(() => [types, model].find(({ problem }) => problem)),
    steps: computed(() => shown.value?.steps ?? []),
    load,
    choose: (index: number) => void (typeIndex.value = index),
    submit: useOnce(send),
  })
}

export type Filing = ReturnType<typeof useFiling>
