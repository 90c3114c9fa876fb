import type { Id } from '@/common/types'
import { patterns, type Shift, type Slot, slotNames, slotsOf } from './shifts'

export interface ClockPlace {
  location: string
  latitude: number
  longitude: number
}

/** A group as its editor holds it. A list that nobody has set yet is not an empty one. */
export interface GroupForm extends Partial<Record<`${Slot}Time`, string>> {
  title?: string
  /** "1,2,3,4,5" from Monday on. */
  weeks?: string
  /** 1: public holidays are free. */
  weeksFilterate: 0 | 1
  /** A code of the service's own. */
  storeType: Id
  pattern: number
  /** Of the choices in `radii`, or none of them. */
  radius: number
  notTeacher?: Id[]
  userVisible?: Id[]
  locationList: ClockPlace[]
}

/** What the pickers write into. */
export interface GroupEditor {
  form: GroupForm
}

export interface ClockGroup extends Shift {
  title?: string
  weeks?: string
  weeksFilterate?: Id
  storeType?: Id | null
  deviation?: Id
  teacherIds?: Id[] | null
  userVisibleList?: Id[] | null
  locationList?: ClockPlace[] | null
}

export const radii = Array.from({ length: 10 }, (_, index) => `${100 * (index + 1)}米`)

export const newGroup = (): GroupForm => ({
  weeksFilterate: 0,
  storeType: 0,
  pattern: 0,
  radius: 0,
  locationList: [],
})

export const slotsIn = ({ pattern }: GroupForm) => slotsOf({ numberType: pattern + 1 })

/** Another pattern asks for all of its times anew. */
export function choosePattern(form: GroupForm, index: number): void {
  if (index === form.pattern) return
  form.pattern = index
  for (const { slots } of patterns) for (const slot of slots) form[`${slot}Time`] = undefined
}

export function readGroup(group: ClockGroup): GroupForm {
  const { title, weeks, teacherIds, userVisibleList } = group
  return {
    title,
    weeks,
    weeksFilterate: Number(group.weeksFilterate) === 1 ? 1 : 0,
    storeType: group.storeType || 0,
    pattern: Number(group.numberType) - 1,
    radius: Math.floor(Number(group.deviation) / 100) - 1,
    notTeacher: teacherIds ?? undefined,
    userVisible: userVisibleList ?? undefined,
    locationList: (group.locationList ?? []).map(placeOf),
    morningStartTime: group.morningStartTime ?? undefined,
    morningEndTime: group.morningEndTime ?? undefined,
    afternoonStartTime: group.afternoonStartTime ?? undefined,
    afternoonEndTime: group.afternoonEndTime ?? undefined,
  }
}

const placeOf = ({ location, latitude, longitude }: ClockPlace): ClockPlace => ({
  location,
  latitude,
  longitude,
})

/** What is still missing, in the words for the user. */
export function missingIn(form: GroupForm): string | undefined {
  if (!form.title) return '考勤组名称不能为空'
  if (!form.weeks) return '请选择考勤组时间'
  const slot = slotsIn(form).find(each => !form[`${each}Time`])
  if (slot) return `请选择${slotNames[slot]}时间`
  return form.locationList.length ? undefined : '请添加打卡地址'
}

export function writeGroup(form: GroupForm) {
  const { title, weeks, weeksFilterate, storeType, notTeacher, userVisible, locationList } = form
  return {
    title,
    weeks,
    weeksFilterate,
    storeType,
    numberType: form.pattern + 1,
    deviation: 100 * (form.radius + 1),
    userVisible,
    teacherIds: notTeacher,
    ...Object.fromEntries(slotsIn(form).map(slot => [`${slot}Time`, form[`${slot}Time`]])),
    locationList: JSON.stringify(locationList),
  }
}
