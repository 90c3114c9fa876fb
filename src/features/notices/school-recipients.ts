/*
 * Turns the publisher's level into rules for picking who gets a school notice. The rights are
 * asked first, and without usable ones there are no rules. The callbacks then share `level`, `id`
 * and `offered`, and `placesOf` gives both the staff query and the sent fields the same places.
 */
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { everybody, rightsOf } from '@/components/recipients/range-rules'
import {
  allStaff,
  classes,
  grades,
  type PickedPerson,
  staffWithPost,
} from '@/components/recipients/recipient-lists'
import { type Chosen, ranges, type RecipientRules } from '@/components/recipients/use-recipients'

interface PublishLevel {
  /** 1 the school, 2 a grade, 3 a class; above that one may not publish. */
  level: number
  name: string
  /** The grade's number, the class's id. */
  id: Id
}

const gradeLeaders = { id: 1, name: '级长' }
const classTeachers = { id: 2, name: '班主任' }
const subjectTeachers = { id: 3, name: '学科老师' }

/** School notices go to staff: to all of a place, to those with a certain post, or to single ones. */
export async function schoolRecipients(): Promise<RecipientRules | undefined> {
  const rights = await rightsOf(api.getTopLevel<PublishLevel | null>({ message: '加载数据中' }))
  if (!rights) return undefined
  const { name, id } = rights
  const level = Number(rights.level)
  const offered = [
    [ranges.school, ranges.grades, ranges.classes],
    [{ ...ranges.grades, name }, ranges.classes],
    [{ ...ranges.classes, name }],
  ][level - 1]
  // Level 2 finds the second row; a level outside 1 to 3 finds none.
  if (!offered) return undefined

  function audiences(range: { id: number }) {
    if (level === 3) return [everybody, subjectTeachers]
    if (level === 2 || range.id === ranges.classes.id) return [everybody, classTeachers, subjectTeachers]
    return [everybody, gradeLeaders, classTeachers, subjectTeachers]
  }

  /** The picked grades or classes; without any those that the publisher may address. */
  function placesOf({ range, places }: Chosen) {
    // Compared by id, since a publisher's own range is a renamed copy and no longer the same
    // object as in `ranges`.
    const inGrades = range.id === ranges.grades.id
    if (places.length && inGrades) return { gradeNums: places.map(place => place.gradeNum) }
    if (places.length) return { classIds: places.map(place => place.id) }
    if (level === 1) return {}
    return level === 2 ? { gradeNums: [id] } : { classIds: [id] }
  }

  return {
    ranges: offered,
    audiences,
    askPlaces({ range }) {
      // The first range is the publisher's whole place, so there is nothing to pick. At level 2 it
      // is a copy, which `=== ranges.grades` would miss.
      if (range === offered[0]) return undefined
      if (range === ranges.grades) return grades()
      return classes(level === 2 ? id : undefined)
    },
    askPersons(chosen) {
      const { range, audience = everybody, places } = chosen
      if (audience === everybody) return range === ranges.school ? allStaff() : undefined
      // A grade leader first picks the classes.
      if (level === 2 && range === ranges.classes && !places.length) return undefined
      return staffWithPost(audience.id, placesOf(chosen))
    },
    offersPersons: ({ range, audience, places }, loaded) =>
      loaded && (range === offered[0] || (places.length > 0 && audience !== everybody)),
    fields(chosen, persons: PickedPerson[]) {
      // Single persons outweigh places and audience, which are then not sent.
      if (persons.length) return { person_ids: persons.map(person => person.teacherId) }
      const { gradeNums, classIds } = placesOf(chosen)
      const school_id = gradeNums || classIds ? undefined : store.userInfo?.schoolId
      // One above the audience's id: subject teachers, 3, go out as 4.
      const obj = (chosen.audience ?? everybody).id + 1
      return { school_id, grade_ids: gradeNums, class_ids: classIds, obj }
    },
  }
}
