import { computed, reactive, ref, shallowRef } from 'vue'
import { store } from '@/App/store'
import { api, type ApiResponse, listOf } from '@/common/api/api'
import { type DayRange, today } from '@/common/utils/dates'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import { useLatest } from '@/components/use-latest'
import { usePage } from '@/platform/screen'
import type { GroupStarRank, StarClass, StarCourse, StudentStarRank } from './stars'

interface Rankings {
  studentRankList?: StudentStarRank[] | null
  groupRankList?: GroupStarRank[] | null
}

/** What comes where there is nothing to ask about, or the answer fails. */
const nothing = { data: null }

/** A class, its courses and who earned how many stars there: each question needs the answer before it. */
export function useClassStars() {
  const user = store.userInfo
  const page = usePage()
  const latest = useLatest()
  const options = { method: 'get', message: '加载中' }
  const range = ref<DayRange>({ start: today(), end: today() })
  const classes = shallowRef<StarClass[]>([])
  const classAt = ref(-1)
  const courses = shallowRef<StarCourse[]>([])
  const courseAt = ref(0)
  const rankings = shallowRef<Rankings>({})
  const state = ref<'loading' | 'here' | 'failed'>('loading')

  const course = computed(() => courses.value[courseAt.value])
  const asked = () => ({
    classId: classes.value[classAt.value]?.id,
    startTime: range.value.start,
    endTime: range.value.end,
  })

  /** Without an answer, something newer was asked meanwhile. */
  async function answerOf<T>(call: Promise<ApiResponse<T>>): Promise<{ data: T | null } | undefined> {
    state.value = 'loading'
    // The old rows stay for a moment: quick answers don't flicker.
    const keep = page.later(300, () => (rankings.value = {}))
    let failure: typeof nothing | undefined
    const answer = await told(latest(call), text => {
      failure = nothing
      state.value = 'failed'
      tip.error(text)
    })
    keep()
    return answer ?? failure
  }

  async function reload(): Promise<void> {
    const data = { teacherId: user?.id }
    const answer = await answerOf(api.getHeadTeacherClassList<StarClass[] | null>({ ...options, data }))
    if (!answer) return
    classes.value = listOf(answer) ?? []
    if (classAt.value < 0)
      classAt.value = classes.value.findIndex(({ id }) => String(id) === String(user?.classId))
    if (classes.value.length && !classes.value[classAt.value]) classAt.value = 0
    await loadCourses()
  }

  async function loadCourses(): Promise<void> {
    const answer = classes.value.length
      ? await answerOf(api.getCourseList<StarCourse[] | null>({ ...options, data: asked() }))
      : nothing
    if (!answer) return
    courses.value = listOf(answer) ?? []
    if (courses.value.length && !course.value) courseAt.value = 0
    await loadRankings()
  }

  async function loadRankings(): Promise<void> {
    const data = { ...asked(), courseId: course.value?.id }
    const answer = course.value
      ? await answerOf(api.classCourseScoreInfo<Rankings | null>({ ...options, data }))
      : nothing
    if (!answer) return
    rankings.value = answer.data ?? {}
    if (state.value === 'loading') state.value = 'here'
  }

  return reactive({
    range,
    classes,
    classAt,
    courses,
    courseAt,
    course,
    students: computed(() => rankings.value.studentRankList ?? []),
    groups: computed(() => rankings.value.groupRankList ?? []),
    state,
    reload,
    chooseRange(chosen: DayRange) {
      range.value = chosen
      return classes.value.length ? loadCourses() : reload()
    },
    chooseClass(index: number) {
      classAt.value = index
      return loadCourses()
    },
    chooseCourse(index: number) {
      courseAt.value = index
      return loadRankings()
    },
  })
}
