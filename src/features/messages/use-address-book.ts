import { computed, reactive, ref, shallowRef } from 'vue'
import { api, type ApiResponse, succeeded } from '@/common/api/api'
import { useLatest } from '@/components/use-latest'
import { type AddressPerson, type AddressSection, type Book, partsOf, search } from './address-book'

interface SchoolBook {
  stuInfo?: AddressSection[]
  tchInfo?: AddressSection[]
  allStuInfo?: AddressPerson[]
}

const blank = (): Book => ({ teachers: [], students: [], classes: [], children: [] })

/** Whom one can call and write to, as one is today. */
export function useAddressBook() {
  const latest = useLatest()
  const book = shallowRef(blank())
  const state = ref<'loading' | 'failed' | 'there'>('loading')
  const text = ref('')
  const unfolded = ref(new Set<string>())
  /** What is found stands open; this is what was closed since the last letter. */
  const folded = ref(new Set<string>())

  const all = computed(() => partsOf(book.value))
  const parts = computed(() => (text.value ? search(all.value, text.value) : all.value))

  /** Each half fills its own part of the book; one that does not come leaves what was there. */
  async function load(message?: string): Promise<void> {
    const ask = { method: 'post', message }
    const answers = await latest(
      Promise.all([
        dataOf(api.getStuAddrBook<AddressSection[] | null>(ask), []),
        dataOf(api.getTchAddrBook<SchoolBook | null>(ask), {}),
      ]),
    )
    if (!answers) return
    const [children, school] = answers
    book.value = {
      ...book.value,
      ...(children && { children }),
      ...(school && {
        teachers: school.tchInfo ?? [],
        classes: school.stuInfo ?? [],
        students: school.allStuInfo ?? [],
      }),
    }
    state.value = answers.includes(undefined) ? 'failed' : 'there'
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

  /** Somebody else looks into it now. */
  function clear(): void {
    book.value = blank()
    state.value = 'loading'
    find('')
    unfolded.value = new Set()
  }

  return reactive({ parts, state, text, find, load, isOpen, fold, clear })
}

export type AddressBookState = ReturnType<typeof useAddressBook>

async function dataOf<T>(call: Promise<ApiResponse<T | null>>, none: T): Promise<T | undefined> {
  const answer = await call.catch(() => undefined)
  return answer && succeeded(answer) ? (answer.data ?? none) : undefined
}
