import { computed, shallowRef, watch } from 'vue'
import { type PersonSection, tickedEntries } from '@/components/person-tree/person-sections'
import { everybodyOf, type PickedPerson } from '@/components/recipients/recipient-lists'
import type { Recipients } from '@/components/recipients/use-recipients'
import { ask } from '@/platform/overlay'

/** Who is asked to look at a post: some of those who were picked for it, or of all who could be. */
export function useReminders({ personOffer, pickedPersons, knowPersons, pick }: Recipients) {
  const sections = shallowRef<PersonSection[]>([])
  const reminded = shallowRef<PickedPerson[]>([])

  watch([personOffer, pickedPersons], offerAnew, { flush: 'sync' })

  function offerAnew(): void {
    reminded.value = []
    const { listKey = 'list', sections: offered = [] } = personOffer.value ?? {}
    const picked = pickedPersons.value
    const all: PersonSection[] = picked.length ? [{ ...everybodyOf([]), [listKey]: picked }] : offered
    sections.value = all.map(section => ({
      ...section,
      select: false,
      [listKey]: (section[listKey] as PickedPerson[]).map(person => ({ ...person, select: false })),
    }))
  }

  return {
    names: computed(() => reminded.value.map(({ userName }) => String(userName))),
    ids: () => reminded.value.map(({ teacherId, studentId }) => teacherId ?? studentId),

    async open(): Promise<void> {
      if (!(await knowPersons())) return
      const { nameKey, listKey } = personOffer.value ?? {}
      await pick({ list: sections.value, itemKey: nameKey, itemListKey: listKey }, marked => {
        sections.value = marked
        reminded.value = tickedEntries(marked, listKey)
      })
    },

    async remove(index: number): Promise<void> {
      if (!(await ask({ title: '提示', content: '确定删除？', grave: true }))) return
      reminded.value = reminded.value.filter((_, at) => at !== index)
    },
  }
}
