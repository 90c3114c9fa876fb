import { computed, reactive, ref, shallowRef, toRef } from 'vue'
import { store } from '@/App/store'
import { api, listOf } from '@/common/api/api'
import type { Id } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import { useLatest } from '@/components/use-latest'
import { toast } from '@/platform/overlay'

export interface Subject {
  subjectId: Id
  /** The subject's name. */
  className: string
}

/** What the teacher teaches in a class, and which of it the page is about. */
export function useSubjects(classId: string | undefined) {
  const latest = useLatest()
  const rows = shallowRef<Subject[]>([])
  const at = ref(0)
  const state = ref<'loading' | 'failed' | 'ready'>('loading')
  const chosen = computed((): Subject | undefined => rows.value[at.value] ?? rows.value[0])

  /** Whether there is something to go on with. */
  async function load(): Promise<boolean> {
    const { id: teacherId, schoolId } = store.userInfo ?? {}
    const data = { teacherId, classId, schoolId }
    const asked = api.getSubjectOption<Subject[]>({ method: 'get', message: '查询中', data })
    const answer = await told(latest(asked), failed(tip.error), failed(toast))
    if (!answer) return false
    rows.value = listOf(answer) ?? []
    state.value = 'ready'
    return rows.value.length > 0
  }

  /** What stood there before still holds. */
  function failed(tell: (text?: string) => unknown) {
    return (text?: string) => {
      if (!rows.value.length) state.value = 'failed'
      tell(text)
    }
  }

  return reactive({ rows, at, chosen, state: toRef(state), load })
}
