import { computed, reactive, ref, watch } from 'vue'
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import { dataOf, listOf } from '@/common/utils/answers'
import { type DayRange, rangeOf, today } from '@/common/utils/dates'
import { tip } from '@/common/utils/tip'
import { usePresent } from '@/components/use-present'
import { useRecord } from '@/components/use-record'
import type { GroupStarRank, StarClass, StarCourse, StudentStarRank } from './stars'

interface Rankings {
  studentRankList?: StudentStarRank[] | null
  groupRankList?: GroupStarRank[] | null
}

/** A class, its courses and who earned how many stars there: each question needs the answer before it. */
export function useClassStars() {
  const user = store.userInfo
  const options = { method: 'get', message: '加载中' }
  const range = usePresent(() => rangeOf('day', today()))
  const classAt = ref(-1)
  const courseAt = ref(0)
  const asked = () => ({
    classId: classes.data?.[classAt.value]?.id,
    startTime: range.value.start,
    endTime: range.value.end,
  })

  const classes = useRecord(
    () =>
      listOf(api.getHeadTeacherClassList<StarClass[] | null>({ ...options, data: { teacherId: user?.id } })),
    tip.error,
  )
  const courses = useRecord(
    () => listOf(api.getCourseList<StarCourse[] | null>({ ...options, data: asked() })),
    { of: asked, refused: tip.error },
  )
  const course = computed(() => courses.data?.[courseAt.value])
  const askedOfCourse = () => ({ ...asked(), courseId: course.value?.id })
  const rankings = useRecord(
    () => dataOf(api.classCourseScoreInfo<Rankings | null>({ ...options, data: askedOfCourse() })),
    { of: askedOfCourse, refused: tip.error },
  )
  const steps = [classes, courses, rankings]

  watch(
    () => classes.data,
    all => {
      if (!all?.length) return
      if (classAt.value < 0) classAt.value = all.findIndex(({ id }) => String(id) === String(user?.classId))
      if (!all[classAt.value]) classAt.value = 0
      void courses.load()
    },
  )
  watch(
    () => courses.data,
    all => {
      if (!all?.length) return
      if (!course.value) courseAt.value = 0
      void rankings.load()
    },
  )

  /** Only of what is chosen now. */
  const shown = computed(() => (course.value ? rankings.data : undefined))

  return reactive({
    range,
    classes: computed(() => classes.data ?? []),
    classAt,
    courses: computed(() => courses.data ?? []),
    courseAt,
    course,
    students: computed(() => shown.value?.studentRankList ?? []),
    groups: computed(() => shown.value?.groupRankList ?? []),
    /** There is nothing more to come. */
    here: computed(
      () => shown.value !== undefined || [classes, courses].some(({ data }) => data?.length === 0),
    ),
    failed: computed(() => steps.some(({ problem }) => problem)),
    reload: classes.load,
    chooseRange(chosen: DayRange) {
      range.value = chosen
      return classes.data?.length ? courses.load() : classes.load()
    },
    chooseClass(index: number) {
      classAt.value = index
      return courses.load()
    },
    chooseCourse(index: number) {
      courseAt.value = index
      return rankings.load()
    },
  })
}
