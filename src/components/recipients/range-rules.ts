import { store } from '@/App/store'
import { api, type ApiResponse } from '@/common/api/api'
import type { Id, MenuScope } from '@/common/types'
import { answerTo, reasonOf } from '@/common/utils/answers'
import { classNameOf } from '@/common/utils/class-name'
import { tip } from '@/common/utils/tip'
import { allStaff, classes, grades, students } from './recipient-lists'
import { ranges, type RecipientRules } from './use-recipients'

export const everybody = { id: 0, name: '全部' }
export const teachers = { id: 1, name: '教师' }
export const parents = { id: 2, name: '家长' }

/** Whom the service means by `obj`: everybody is 1. */
const toTeachers = 2
const toParents = 3

/** Whoever has rights on a menu writes to staff and families, as far as those rights reach. */
export async function rangeRecipients(menuId: Id | undefined): Promise<RecipientRules | undefined> {
  return rangeRules(await levelOf(menuId))
}

/** How far the rights on a menu reach; nothing where the service refuses to say. */
export async function levelOf(menuId: Id | undefined): Promise<number | undefined> {
  const call = api.getMenuLevel<MenuScope | null>({ data: { menu_id: menuId }, message: '加载数据中' })
  const level = (await rightsOf(call))?.level
  return level == null ? undefined : Number(level)
}

/** Nothing, and a word to the user, when the service refuses to say; rejects when nobody knows. */
export async function rightsOf<T>(call: Promise<ApiResponse<T>>): Promise<T | undefined> {
  try {
    return (await answerTo(call)).data
  } catch (problem) {
    const { text, why } = reasonOf(problem)
    if (why !== 'refused') throw problem
    return void tip.showNoneMessage(text)
  }
}

/** For those who reach their school (0), their grade (1) or their class (2). */
export function rangeRules(level: number | undefined): RecipientRules | undefined {
  const { schoolId, gradeNum, gradeName = '', classId } = store.userInfo ?? {}
  const offered = [
    [ranges.school, ranges.grades, ranges.classes],
    [{ ...ranges.grades, name: gradeName }, ranges.classes],
    [{ ...ranges.classes, name: classNameOf(store.userInfo ?? {}) }],
  ][level ?? Infinity]
  if (!offered) return undefined

  return {
    ranges: offered,
    audiences: range => (range === ranges.school ? [everybody, teachers, parents] : []),
    askPlaces({ range }) {
      if (range === offered[0]) return undefined
      return range === ranges.grades ? grades() : classes(level === 1 ? gradeNum : undefined)
    },
    askPersons({ range, audience, places }) {
      if (audience === teachers) return allStaff()
      const classIds = level === 2 ? [classId] : places.map(({ id }) => id)
      return range.id === ranges.classes.id && classIds.length ? students(classIds) : undefined
    },
    offersPersons: ({ range, audience, places }) =>
      audience === teachers || (range.id === ranges.classes.id && (places.length > 0 || level === 2)),
    fields({ range, audience, places }, persons) {
      const obj = audience === teachers ? toTeachers : toParents
      if (persons.length) {
        return { person_ids: persons.map(({ teacherId, studentId }) => teacherId ?? studentId), obj }
      }
      if (places.length && range.id === ranges.grades.id)
        return { grade_ids: places.map(place => place.gradeNum), obj }
      if (places.length) return { class_ids: places.map(place => place.id), obj }
      if (level === 1) return { grade_ids: [gradeNum], obj }
      if (level === 2) return { class_ids: [classId], obj }
      return { school_id: schoolId, obj: audience ? audience.id + 1 : toParents }
    },
  }
}
