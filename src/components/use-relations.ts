import { type ShallowRef, shallowRef } from 'vue'
import { api } from '@/common/api/api'
import type { LookupItem } from '@/common/types'
import { told } from '@/common/utils/answers'
import { oneAtATime } from '@/common/utils/one-at-a-time'

/** What a family member can be to a child: `className` is both shown and sent. */
export function useRelations(): {
  relations: ShallowRef<LookupItem[]>
  /** Does nothing when they are there already. */
  loadRelations(): Promise<void>
} {
  const relations = shallowRef<LookupItem[]>([])

  const loadRelations = oneAtATime(async () => {
    if (relations.value.length) return
    const data = { parent_code: 'Student_Relationship' }
    const answer = await told(api.getLookUpClassInfo<LookupItem[] | null>({ data, method: 'post' }))
    relations.value = answer?.data ?? []
  })

  return { relations, loadRelations }
}
