import { computed, reactive, ref, shallowRef } from 'vue'
import { store } from '@/App/store'
import { api, type ApiResponse } from '@/common/api/api'
import type { Id, TeacherItem } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import { useLatest } from '@/components/use-latest'
import { useMarks } from '@/components/use-marks'
import { useOnce } from '@/components/use-once'
import { is } from './care'

interface AdjustTypeItem {
  trusteeshipType: Id
}

interface QualityCourseItem {
  id: Id
  trusteeshipName: string
}

interface AdjustLessonItem {
  id: Id
  weekTime: string
  courseTime: string
}

const quality = 2
const message = '加载中'

/** Which lessons one hands to whom. */
export function useExchangeForm(sent: () => unknown) {
  const types = shallowRef<AdjustTypeItem[]>()
  const typeAt = ref(0)
  const type = computed(() => types.value?.[typeAt.value]?.trusteeshipType)
  const courses = shallowRef<QualityCourseItem[]>([])
  const courseId = ref<Id>()
  const lessons = shallowRef<AdjustLessonItem[]>([])
  const marks = useMarks(
    () => lessons.value,
    ({ id }) => id,
  )
  const teachers = shallowRef<TeacherItem[]>([])
  const found = shallowRef<TeacherItem[]>([])
  const teacher = shallowRef<TeacherItem>()
  const name = ref('')
  /** Of types, courses and lessons: what was chosen last counts. */
  const latest = useLatest()

  /** The rows of an answer that still matters. */
  async function rowsOf<T>(call: Promise<ApiResponse<T[] | null>>): Promise<T[] | undefined> {
    const answer = await told(latest(call), tip.error)
    return answer && (answer.data ?? [])
  }

  async function loadTeachers() {
    const data = { school_id: store.userInfo?.schoolId }
    const answer = await told(api.getSchoolTeacher<TeacherItem[] | null>({ data, message }), tip.error)
    if (!answer) return
    teachers.value = answer.data ?? []
    teacher.value = undefined
    found.value = teachers.value
    search(name.value)
  }

  /** A text that finds nobody leaves the names as they were. */
  function search(text: string) {
    name.value = text
    const hits = teachers.value.filter(({ userName }) => userName.includes(text))
    if (hits.length) found.value = hits
  }

  async function loadTypes() {
    const rows = await rowsOf(api.getTrusteeshipType<AdjustTypeItem[] | null>({ message }))
    if (!rows) return
    types.value = rows
    if (!type.value) typeAt.value = 0
    clearLessons()
    if (type.value) await loadLessons()
  }

  function clearLessons() {
    marks.clear()
    lessons.value = []
  }

  async function loadLessons() {
    const id = is(type.value, quality) ? courseId.value : undefined
    const data = { trusteeshipType: Number(type.value), id }
    const rows = await rowsOf(api.getCourseDate<AdjustLessonItem[] | null>({ data, message }))
    if (!rows) return
    marks.clear()
    lessons.value = rows
    if (!rows.length) tip.showNoneMessage('暂无课程可调节')
  }

  async function chooseType(index: number) {
    typeAt.value = index
    clearLessons()
    if (!is(type.value, quality)) return loadLessons()
    const rows = await rowsOf(api.getQualityName<QualityCourseItem[] | null>({ message }))
    if (!rows) return
    courses.value = rows
    courseId.value = undefined
    if (!rows.length) tip.showNoneMessage('暂无课程可调节')
  }

  function chooseCourse(id: Id) {
    courseId.value = id
    clearLessons()
    return loadLessons()
  }

  const sending = useOnce(async () => {
    if (!teacher.value) return tip.showNoneMessage('请选择被调课老师')
    if (!marks.rows.length) return tip.showNoneMessage('请选择调课课程')
    const { teacherId, userName: teacherName } = teacher.value
    const data = { teacherId, teacherName, courseNum: marks.rows.map(({ id }) => id).join() }
    if (!(await told(api.commitAdjust({ data, message }), tip.error))) return
    await Promise.all([loadTeachers(), loadTypes(), sent()])
  })

  const isQuality = computed(() => is(type.value, quality))
  const chooseTeacher = (chosen: TeacherItem) => void (teacher.value = chosen)
  const load = () => Promise.all([loadTeachers(), loadTypes()])

  return reactive({
    types,
    typeAt,
    chooseType,
    isQuality,
    courses,
    courseId,
    chooseCourse,
    lessons,
    marks,
    name,
    found,
    search,
    teacher,
    chooseTeacher,
    sending,
    load,
  })
}
