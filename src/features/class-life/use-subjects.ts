import { computed, reactive, ref } from 'vue'
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { listOf } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { type LoadedRecord, useRecord } from '@/components/use-record'
import { toast } from '@/platform/overlay'

export interface Subject {
  subjectId: Id
  /** The subject's name. */
  className: string
}

/** What the teacher teaches in a class, and which of it the page is about. */
export function useSubjects(classId: string | undefined) {
  const at = ref(0)
  const subjects: LoadedRecord<Subject[]> = useRecord(
    () => {
      const { id: teacherId, schoolId } = store.userInfo ?? {}
      const data = { teacherId, classId, schoolId }
      // Behind what stands there already nothing is covered.
      const message = subjects.data ? undefined : '查询中'
      return listOf(api.getSubjectOption<Subject[]>({ method: 'get', message, data }))
    },
    { refused: tip.error, failed: toast },
  )
  const rows = computed(() => subjects.data ?? [])
  const chosen = computed((): Subject | undefined => rows.value[at.value] ?? rows.value[0])
  const state = computed(() => (subjects.problem ? 'failed' : subjects.data ? 'ready' : 'loading'))

  /** Whether there is something to go on with. */
  const load = async () => (await subjects.load()) && rows.value.length > 0

  return reactive({ rows, at, chosen, state, load })
}
