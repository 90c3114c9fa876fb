import { shallowReactive } from 'vue'
import { api, type ApiResponse } from '@/common/api/api'
import type { ClassItem, GradeItem, SchoolItem } from '@/common/types'
import { told } from '@/common/utils/answers'
import { oneAtATime } from '@/common/utils/one-at-a-time'
import { useLatest } from '@/components/use-latest'
import { toast } from '@/platform/overlay'

const lookup = { method: 'post', noToken: true, message: '加载中' }

interface Chosen {
  schools: SchoolItem[]
  school?: SchoolItem
  grades: GradeItem[]
  grade?: GradeItem
  classes: ClassItem[]
  class?: ClassItem
}

export interface SchoolPlace extends Readonly<Chosen> {
  /** Does nothing when they are there already. */
  loadSchools(): Promise<void>
  chooseSchool(school: SchoolItem): Promise<void>
  chooseGrade(grade: GradeItem): Promise<void>
  chooseClass(one: ClassItem): void
}

/**
 * A school, one of its grades, one of the grade's classes: each choice loads the next list and clears
 * what hung on the choice before it. `PlaceFields` draws it.
 */
export function useSchoolPlace(): SchoolPlace {
  const latest = useLatest()
  const place = shallowReactive<Chosen>({ schools: [], grades: [], classes: [] })

  const loadSchools = oneAtATime(async () => {
    if (place.schools.length) return
    place.schools = (await listFrom(api.getSchoolList<SchoolItem[]>(lookup))) ?? []
  })

  async function chooseSchool(school: SchoolItem): Promise<void> {
    // A record of its own: what hangs on the school is asked for again when the same one is tapped again.
    const cleared = { grade: undefined, class: undefined, grades: [], classes: [] }
    Object.assign(place, { school: { ...school }, ...cleared })
    const data = { school_id: school.schoolId }
    const grades = await listFrom(latest(api.getGradeList<GradeItem[]>({ ...lookup, data })))
    if (grades) place.grades = grades
  }

  async function chooseGrade(grade: GradeItem): Promise<void> {
    Object.assign(place, { grade, class: undefined, classes: [] })
    const data = { school_id: place.school?.schoolId, grade_num_id: grade.gradeNum }
    const classes = await listFrom(latest(api.getClassList<ClassItem[]>({ ...lookup, data })))
    if (classes) place.classes = classes
  }

  function chooseClass(one: ClassItem): void {
    place.class = one
  }

  void loadSchools()
  return Object.assign(place, { loadSchools, chooseSchool, chooseGrade, chooseClass })
}

/** Nothing for a list that failed or is no longer wanted. */
async function listFrom<T>(call: Promise<ApiResponse<T[] | null> | undefined>): Promise<T[] | undefined> {
  const answer = await told(call)
  if (answer && !answer.data) toast(answer.msg)
  return answer?.data ?? undefined
}
