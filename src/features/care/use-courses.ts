import { reactive, ref } from 'vue'
import { tip } from '@/common/utils/tip'
import { useWholeList } from '@/components/paged-list/use-paged-list'
import { trusteeshipApi } from './care'
import type { Family } from './use-family'

export const courseTypes = ['全部', '基础托管', '素质托管']
export const courseStates = ['全部', '报名中', '已报名', '已报满', '已截止']
const registered = 2

/** What the child could go to, or goes to. */
export function useCourses(family: Family) {
  const type = ref(0)
  const state = ref(0)

  function fields() {
    const { schoolId, gradeNum, studentId } = family.child ?? {}
    const ofChild = !state.value || state.value === registered
    return {
      schoolId,
      gradeNum,
      trusteeshipType: type.value || undefined,
      status: state.value || undefined,
      studentId: ofChild ? studentId : undefined,
    }
  }

  const list = useWholeList(() => trusteeshipApi.trusteeshipList(fields()), {
    of: () => [family.child?.studentId, fields()],
  })

  function choose(filter: { type?: number; state?: number }) {
    type.value = filter.type ?? type.value
    state.value = filter.state ?? state.value
    return family.child ? list.reload() : tip.error('还没有可报名的孩子')
  }

  return reactive({ type, state, list, choose })
}
