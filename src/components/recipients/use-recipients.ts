import { computed, ref, shallowRef } from 'vue'
import { attempt } from '@/common/utils/answers'
import { classNameOf } from '@/common/utils/class-name'
import { tip } from '@/common/utils/tip'
import { type PersonSection, tickedEntries } from '@/components/person-tree/person-sections'
import { ask, type Question } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { everybodyOf, type PersonOffer, type PickedPerson, type PickedPlace } from './recipient-lists'

export interface Choice {
  id: number
  name: string
}

/** What the ranges' ids stand for. */
export const ranges = {
  school: { id: 1, name: '全校' },
  grades: { id: 2, name: '年级' },
  classes: { id: 3, name: '班级' },
  allSchools: { id: 4, name: '全部学校' },
  schools: { id: 5, name: '选择学校' },
} as const

/** What the places of a range are asked for by, and the field in which the picker finds their names. */
const placeKinds: Record<number, { title: string; itemKey: string }> = {
  [ranges.grades.id]: { title: '指定年级：', itemKey: 'gradeName' },
  [ranges.schools.id]: { title: '指定学校：', itemKey: 'organizeName' },
}
/** Their full names are made up for it. */
const classKind = { title: '指定班级：', itemKey: 'name' }

/** What the publisher has chosen so far. */
export interface Chosen {
  range: Choice
  audience: Choice | undefined
  places: PickedPlace[]
}

/** Who may be chosen depends on the feature and on the publisher's rights. Calls reject with the text to show. */
export interface RecipientRules {
  ranges: Choice[]
  audiences(range: Choice): Choice[]
  /** The grades or classes of the chosen range; nothing where the range says it all. */
  askPlaces(chosen: Chosen): Promise<PickedPlace[] | undefined> | undefined
  askPersons(chosen: Chosen): Promise<PersonOffer> | undefined
  offersPersons(chosen: Chosen, loaded: boolean): boolean
  /** The recipients as the service reads them. */
  fields(chosen: Chosen, persons: PickedPerson[]): Record<string, unknown>
}

/**
 * Who gets a notice or a post of the circle, by range, place and person: the page draws it with `ChipRow` and
 * `PickedChips`, and exposes `selctedCallBack` to the picker.
 */
export function useRecipients(askRules: () => Promise<RecipientRules | undefined>) {
  const page = usePage()
  const rules = shallowRef<RecipientRules>()
  const rangeIndex = ref(0)
  const audienceIndex = ref(0)
  const offeredPlaces = shallowRef<PickedPlace[]>()
  const places = shallowRef<PickedPlace[]>([])
  const personOffer = shallowRef<PersonOffer>()
  const persons = shallowRef<PickedPerson[]>([])
  /** The list in hand is of a former choice: the one that was asked for did not come. */
  let isOutdated = false
  let take: (sections: PersonSection[]) => unknown = () => {}

  const offeredRanges = computed(() => rules.value?.ranges ?? [])
  const range = computed(() => offeredRanges.value[rangeIndex.value])
  const placeKind = computed(() => placeKinds[range.value?.id ?? 0] ?? classKind)
  const audiences = computed(() => (range.value && rules.value?.audiences(range.value)) ?? [])
  const chosen = computed<Chosen | undefined>(
    () =>
      range.value && {
        range: range.value,
        audience: audiences.value[audienceIndex.value],
        places: places.value,
      },
  )
  const personsShown = computed(() =>
    Boolean(chosen.value && rules.value?.offersPersons(chosen.value, Boolean(personOffer.value))),
  )

  /** Nobody knows yet what the publisher may do: the sign-in may have ended over the question. */
  let unknown = false
  page.onShow(() => unknown && load())

  /** Asks what the publisher may do; `false` when no answer came. */
  async function load(): Promise<boolean> {
    const answer = await answered(Promise.resolve(askRules()).then(rules => ({ rules })))
    unknown = !answer
    if (!answer) return false
    rules.value = answer.rules
    await askLists()
    return true
  }

  /**
   * The recipients as the service reads them. Nothing, and a word to the user, when they may not publish,
   * or have not seen yet whom they would write to.
   */
  async function fields(): Promise<Record<string, unknown> | undefined> {
    const late = !rules.value || (placesShown.value && !offeredPlaces.value)
    // The answer that was lost before is asked for again.
    if (late && !(await load())) return undefined
    if (!chosen.value) return void tip.error('权限出错')
    if (late && offeredRanges.value.length > 1) return void tip.showNoneMessage('请先确认接收范围')
    if (persons.value.length && isOutdated && !(await askPersons())) return undefined
    return rules.value?.fields(chosen.value, persons.value)
  }

  async function chooseRange(index: number): Promise<void> {
    if (offeredRanges.value.length < 2) return
    rangeIndex.value = index
    offeredPlaces.value = undefined
    places.value = []
    await chooseAudience(0)
  }

  async function chooseAudience(index: number): Promise<void> {
    audienceIndex.value = index
    persons.value = []
    personOffer.value = undefined
    await askLists()
  }

  async function askLists(): Promise<void> {
    // The list that is there bears the ticks.
    if (!offeredPlaces.value) await askPlaces()
    await askPersons()
  }

  async function askPlaces(): Promise<void> {
    const question = chosen.value && rules.value?.askPlaces(chosen.value)
    if (question) offeredPlaces.value = await answered(question)
  }

  /**
   * Whoever is not offered any more is no longer chosen, and nobody falls away unseen: without a person the notice
   * goes to all. A list that does not come takes nobody away. `false` when somebody has fallen away, or may have.
   */
  async function askPersons(): Promise<boolean> {
    const question = chosen.value && rules.value?.askPersons(chosen.value)
    const offer = question && (await answered(question))
    isOutdated = Boolean(question && !offer)
    if (isOutdated) return false
    const before = new Map(persons.value.map(person => [idOf(person), nameOfPerson(person)]))
    const still = personsIn(offer).filter(person => before.has(idOf(person)))
    for (const person of still) {
      person.select = true
      before.delete(idOf(person))
    }
    const gone = [...before.values()].join('、')
    if (gone) tip.showNoneMessage(`${gone}已不在可选范围内，请核对后再发布`)
    personOffer.value = offer
    persons.value = personsShown.value ? still : []
    return !gone
  }

  /** Whether there is a list to pick from; one that did not come is asked for again. */
  async function knowPersons(): Promise<boolean> {
    if (!personOffer.value || isOutdated) await askPersons()
    return Boolean(personOffer.value) && !isOutdated
  }

  async function openPlaces(): Promise<void> {
    if (!offeredPlaces.value) await askPlaces()
    if (!offeredPlaces.value) return
    const { itemKey } = placeKind.value
    await pick({ list: [everybodyOf(offeredPlaces.value)], itemKey }, sections => {
      offeredPlaces.value = sections[0]?.list as PickedPlace[] | undefined
      places.value = tickedEntries(sections)
      return askPersons()
    })
  }

  async function openPersons(): Promise<void> {
    if (!(await knowPersons())) return
    const { sections = [], nameKey, listKey } = personOffer.value ?? {}
    await pick({ list: sections, itemKey: nameKey, itemListKey: listKey }, marked => {
      if (personOffer.value) personOffer.value = { ...personOffer.value, sections: marked }
      persons.value = personsIn(personOffer.value).filter(person => person.select)
    })
  }

  /** Opens the picker; what it hands back goes to whoever has opened it last. */
  async function pick(
    given: { list: PersonSection[]; itemKey?: string; itemListKey?: string },
    then: typeof take,
  ): Promise<void> {
    take = then
    await page.open('/pages/common_pages/select_person', { isMore: true, sectionKey: 'name', ...given })
  }

  async function removePlace(index: number): Promise<void> {
    if (!(await ask(removal))) return
    places.value = places.value.filter((_, at) => at !== index)
    persons.value = []
    await askPersons()
  }

  async function removePerson(index: number): Promise<void> {
    if (await ask(removal)) persons.value = persons.value.filter((_, at) => at !== index)
  }

  /** Grades or classes can be chosen within every range but the widest. */
  const placesShown = computed(() => rangeIndex.value > 0)
  const nameOfPerson = (person: PickedPerson) => String(person[personOffer.value?.nameKey ?? ''] ?? '')

  return {
    ranges: computed(() => offeredRanges.value.map(({ name }) => name)),
    rangeIndex,
    audiences: computed(() => audiences.value.map(({ name }) => name)),
    audienceIndex,
    placesShown,
    placesTitle: computed(() => placeKind.value.title),
    places: computed(() => places.value.map(placeName)),
    personsShown,
    persons: computed(() => persons.value.map(nameOfPerson)),
    load,
    knowPersons,
    chooseRange,
    chooseAudience,
    openPlaces,
    openPersons,
    removePlace,
    removePerson,
    /** Those who were picked, and whom they were picked from. */
    pickedPersons: persons,
    personOffer,
    pick,
    selctedCallBack: (_isMore: boolean, sections: PersonSection[]) => take(sections),
    fields,
  }
}

const removal: Question = { title: '提示', content: '确定删除？', grave: true }

/** A list that can't be had is told, and stays unknown. */
const answered = <T>(question: Promise<T>) => attempt(question, tip.error)

function personsIn(offer: PersonOffer | undefined): PickedPerson[] {
  return (
    offer?.sections.flatMap(section => (section[offer.listKey] as PickedPerson[] | undefined) ?? []) ?? []
  )
}

function idOf({ teacherId, studentId }: PickedPerson): string {
  return String(teacherId ?? studentId)
}

function placeName(place: PickedPlace): string {
  return place.organizeName ?? classNameOf(place)
}

export type Recipients = ReturnType<typeof useRecipients>
