import { store } from '@/App/store'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { listOf } from '@/common/utils/answers'
import { classNameOf } from '@/common/utils/class-name'
import type { PersonEntry, PersonSection } from '@/components/person-tree/person-sections'

/** A school, grade or class, as the picker marks it. */
export interface PickedPlace extends PersonEntry {
  id?: Id
  gradeNum?: Id
  gradeName?: string
  className?: string
  schoolId?: Id
  organizeName?: string
}

export interface PickedPerson extends PersonEntry {
  teacherId?: Id
  studentId?: Id
}

export interface PersonOffer {
  sections: PersonSection[]
  nameKey: 'userName' | 'teacherName'
  /** Where the sections hold their persons. */
  listKey: 'list' | 'value'
}

/** Whom one can write to, mostly in one's own school. Each call rejects with the reason why there is none: `attempt` tells it. */

const message = '加载中'
const ownSchool = () => ({ school_id: store.userInfo?.schoolId })

export function schools(): Promise<PickedPlace[]> {
  return listOf(api.getSchoolList<PickedPlace[]>({ noToken: true, message }))
}

export function grades(): Promise<PickedPlace[]> {
  return listOf(api.getGradeList<PickedPlace[]>({ data: ownSchool(), message }))
}

/** Those of one grade, or of the whole school. */
export async function classes(gradeNum?: Id): Promise<PickedPlace[]> {
  const question = gradeNum
    ? api.getClassList<PickedPlace[]>({ data: { ...ownSchool(), grade_num_id: [gradeNum] }, message })
    : api.getSchoolClass<PickedPlace[]>({ data: ownSchool(), message })
  return (await listOf(question)).map(one => ({ ...one, name: classNameOf(one) }))
}

export async function allStaff(): Promise<PersonOffer> {
  const staff = await listOf(api.getSchoolTeacher<PickedPerson[]>({ data: ownSchool(), message }))
  return { sections: [everybodyOf(staff)], nameKey: 'userName', listKey: 'list' }
}

/** Staff with a certain post, in certain grades or classes. */
export async function staffWithPost(
  type: number,
  places: { gradeNums?: unknown[]; classIds?: unknown[] },
): Promise<PersonOffer> {
  const data = { type, schoolId: store.userInfo?.schoolId, ...places }
  const staff = await listOf(api.getTch<PickedPerson[]>({ data, message }))
  return { sections: [everybodyOf(staff)], nameKey: 'teacherName', listKey: 'list' }
}

export async function students(classIds: unknown[]): Promise<PersonOffer> {
  const data = { classes: classIds, ...ownSchool() }
  const sections = await listOf(api.getClassStu<PersonSection[]>({ data, message }))
  // A single class stands open.
  if (sections.length === 1) sections[0]!.fold = true
  return { sections, nameKey: 'userName', listKey: 'value' }
}

/** The picker shows sections, also where there is only one. */
export function everybodyOf<T>(list: T[]): PersonSection {
  return { id: 0, name: '全部', fold: true, list }
}
