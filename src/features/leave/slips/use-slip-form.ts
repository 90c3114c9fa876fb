import { reactive, ref } from 'vue'
import type { ApiResponse } from '@/common/api/api'
import type { Id } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import { childOf } from '../child'
import type { LeaveFamily } from '../family'
import { useOnce } from '@/components/use-once'
import { useUnsent } from '@/components/use-unsent'
import type { LeaveCodeItem } from './slips'

interface SlipFields {
  type?: Id
  typetext: string
  normalLeave?: Id
  categorytext: string
  /** Where the picker of the category stands; at the second one the leave needs no times. */
  categoryindex: number
  starttime: string
  endtime: string
  leavetext: string
}

/** What a new slip and one that is written anew have in common. `send` resolves with `true` when the page is left. */
export function useSlipForm(family: LeaveFamily, send: (fields: SlipFields) => Promise<unknown>) {
  const { calls } = family
  const fields = reactive<SlipFields>({
    typetext: '',
    categorytext: '',
    categoryindex: 0,
    starttime: '',
    endtime: '',
    leavetext: '',
  })
  const unsent = useUnsent(() => fields)
  const types = ref<LeaveCodeItem[]>([])
  const categories = ref<LeaveCodeItem[]>([])

  async function loadTypes(): Promise<void> {
    if (!types.value.length) types.value = await list(calls.selectLeaveType({ method: 'post' }))
  }

  async function loadCategories(): Promise<void> {
    if (!categories.value.length) categories.value = await list(calls.selectNormalLeave({ method: 'post' }))
  }

  async function list(question: Promise<ApiResponse<LeaveCodeItem[] | null>>): Promise<LeaveCodeItem[]> {
    return (await told(question, tip.error))?.data ?? []
  }

  void loadTypes()
  void loadCategories()

  function missing(): string | undefined {
    const needsTimes = fields.categoryindex === 0
    if (!fields.typetext) return '请选择请假类型'
    if (!fields.categorytext) return '请填写请假类别'
    if (needsTimes && !fields.starttime) return '请选择开始时间'
    if (needsTimes && !fields.endtime) return '请选择结束时间'
    return fields.leavetext ? undefined : '请填写请假原因'
  }

  return reactive({
    child: childOf(family),
    fields,
    types,
    categories,
    /** Do nothing when the choices are there already. */
    loadTypes,
    loadCategories,
    chooseType(index: number): void {
      const { classCode, className } = types.value[index]!
      Object.assign(fields, { type: classCode, typetext: className })
    },
    chooseCategory(index: number): void {
      const { classCode, className } = categories.value[index]!
      Object.assign(fields, { normalLeave: classCode, categorytext: className, categoryindex: index })
    },
    write: (text: string) => (fields.leavetext = text),
    /** With what a slip says that is written anew. */
    fill(slip: Partial<SlipFields>): void {
      Object.assign(fields, slip)
      unsent.settle()
    },
    submit: useOnce(async () => {
      const text = missing()
      return text ? tip.showNoneMessage(text) : send(fields)
    }),
  })
}

export type SlipFormState = ReturnType<typeof useSlipForm>
