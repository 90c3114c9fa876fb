import { type ShallowRef, shallowRef } from 'vue'
import { api } from '@/common/api/api'
import type { LookupItem } from '@/common/types'
import { told } from '@/common/utils/told'

/** What a family member can be to a child: `className` is both shown and sent. */
export function useRelations(): ShallowRef<LookupItem[]> {
  const relations = shallowRef<LookupItem[]>([])
  const data = { parent_code: 'Student_Relationship' }
  void told(api.getLookUpClassInfo<LookupItem[] | null>({ data, method: 'post' })).then(answer => {
    relations.value = answer?.data ?? []
  })
  return relations
}
