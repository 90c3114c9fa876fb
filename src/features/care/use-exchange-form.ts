import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import type { Id, TeacherItem } from '@/common/types'
import { listOf, sent } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { useMarks } from '@/components/use-marks'
import { useOnce } from '@/components/use-once'
import { type LoadedRecord, useRecord } from '@/components/use-record'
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

/** Which lessons one hands to whom. `done` is called when somebody was asked. */
export function useExchangeForm(done: () => unknown) {
  const types = useRecord(() => listOf(api.getTrusteeshipType<AdjustTypeItem[]>({ message })), tip.error)
  const typeAt = ref(0)
  const type = computed(() => types.data?.[typeAt.value]?.trusteeshipType)
  const isQuality = computed(() => is(type.value, quality))

  const courses = useRecord(() => listOf(api.getQualityName<QualityCourseItem[]>({ message })), tip.error)
  const courseId = ref<Id>()

  const question = () => ({
    trusteeshipType: Number(type.value),
    id: isQuality.value ? courseId.value : undefined,
  })
  const found = useRecord(
    () => listOf(api.getCourseDate<AdjustLessonItem[]>({ data: question(), message })),
    { of: question, refused: tip.error },
  )
  /** Quality care first asks for a course. */
  const isAsked = ref(false)
  const lessons = computed(() => (isAsked.value && found.data) || [])
  const marks = useMarks(
    () => lessons.value,
    ({ id }) => id,
  )

  const data = { school_id: store.userInfo?.schoolId }
  const teachers = useRecord(() => listOf(api.getSchoolTeacher<TeacherItem[]>({ data, message })), tip.error)
  const teacher = shallowRef<TeacherItem>()
  const name = ref('')
  /** A text that finds nobody leaves the names as they were. */
  const wanted = ref('')
  const namesWith = (text: string) =>
    teachers.data?.filter(({ userName }) => (userName ?? '').includes(text)) ?? []

  function search(text: string) {
    name.value = text
    if (namesWith(text).length) wanted.value = text
  }

  const load = () => Promise.all([teachers.load(), types.load()])
  watch(() => types.data, offerLessons, { once: true })

  async function offerLessons() {
    if (!type.value) typeAt.value = 0
    if (type.value) await loadLessons()
  }

  function loadLessons() {
    marks.clear()
    isAsked.value = true
    return loadOffered(found)
  }

  async function loadOffered(offered: LoadedRecord<unknown[]>) {
    if ((await offered.load()) && !offered.data!.length) tip.showNoneMessage('暂无课程可调节')
  }

  function chooseType(index: number) {
    typeAt.value = index
    if (!isQuality.value) return loadLessons()
    isAsked.value = false
    courseId.value = undefined
    return loadOffered(courses)
  }

  function chooseCourse(id: Id) {
    courseId.value = id
    return loadLessons()
  }

  const sending = useOnce(async () => {
    if (!teacher.value) return tip.showNoneMessage('请选择被调课老师')
    if (!marks.rows.length) return tip.showNoneMessage('请选择调课课程')
    const { teacherId, userName: teacherName } = teacher.value
    const courseNum = marks.rows.map(({ id }) => id).join()
    await sent(api.commitAdjust({ data: { teacherId, teacherName, courseNum }, message }))
    teacher.value = undefined
    await Promise.all([load().then(offerLessons), done()])
  })

  return reactive({
    types,
    typeAt,
    chooseType,
    isQuality,
    courses: computed(() => courses.data ?? []),
    courseId,
    chooseCourse,
    lessons,
    marks,
    teachers,
    name,
    found: computed(() => namesWith(wanted.value)),
    search,
    teacher,
    chooseTeacher: (chosen: TeacherItem) => void (teacher.value = chosen),
    sending,
    load,
  })
}
