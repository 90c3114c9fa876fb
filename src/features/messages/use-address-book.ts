import { computed, reactive, ref } from 'vue'
import { api } from '@/common/api/api'
import { answerTo, listOf, silently } from '@/common/utils/answers'
import { useRecord } from '@/components/use-record'
import { type AddressPerson, type AddressSection, partsOf, search } from './address-book'

interface SchoolBook {
  stuInfo?: AddressSection[]
  tchInfo?: AddressSection[]
  allStuInfo?: AddressPerson[]
}

/** Whom one can call and write to, as one is today: `asWhom`. */
export function useAddressBook(asWhom: () => unknown) {
  const text = ref('')
  const unfolded = ref(new Set<string>())
  /** What is found stands open; this is what was closed since the last letter. */
  const folded = ref(new Set<string>())
  /** Covers the page while somebody waits for the book. */
  let message: string | undefined

  /** Each half fills its own part of the book. */
  const quiet = { of: asWhom, refused: silently }
  const options = () => ({ method: 'post', message })
  const families = useRecord(() => listOf(api.getStuAddrBook<AddressSection[] | null>(options())), quiet)
  const school = useRecord(
    async () => (await answerTo(api.getTchAddrBook<SchoolBook | null>(options()))).data ?? {},
    quiet,
  )

  const all = computed(() =>
    partsOf({
      teachers: school.data?.tchInfo ?? [],
      students: school.data?.allStuInfo ?? [],
      classes: school.data?.stuInfo ?? [],
      children: families.data ?? [],
    }),
  )
  const parts = computed(() => (text.value ? search(all.value, text.value) : all.value))
  const state = computed(() => {
    if (families.problem ?? school.problem) return 'failed'
    return families.data && school.data ? 'there' : 'loading'
  })

  async function load(cover?: string): Promise<void> {
    message = cover
    const asked = [families.load(), school.load()]
    message = undefined
    await Promise.all(asked)
  }

  function find(name: string): void {
    text.value = name
    folded.value = new Set()
  }

  function isOpen(key: string): boolean {
    return text.value ? !folded.value.has(key) : unfolded.value.has(key)
  }

  function fold(key: string): void {
    const turned = text.value ? folded.value : unfolded.value
    if (!turned.delete(key)) turned.add(key)
  }

  return reactive({ parts, state, text, find, load, isOpen, fold })
}

export type AddressBookState = ReturnType<typeof useAddressBook>
