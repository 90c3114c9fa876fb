/*
 * Holds the state behind a class's homework account: tabs for records, writing, counts and
 * ranking, with class, subject, kind and time range as filters. `reload` settles the class, then
 * its subjects, and only then lets `load` ask for the list of the tab in front, because class id
 * and subject go into each list's question. Changing tab or class goes through `reload`; another
 * filter at most calls `load`. The questions are functions, so a request reads the filters as they
 * stand when it goes out.
 */
import { computed, reactive, ref, shallowRef } from 'vue'
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import type { Id, TeacherClassItem } from '@/common/types'
import { quietly, silently } from '@/common/utils/answers'
import { classNameOf } from '@/common/utils/class-name'
import { usePagedList, useWholeList } from '@/components/paged-list/use-paged-list'
import { allChips, customRange, newRange, rangeFields, type TimeRange } from '@/components/RangeChips.vue'
import { toast } from '@/platform/overlay'
import type { ClassStudents, EvaluationRecord } from './evaluation'
import type { RankingRow } from './RankingRows.vue'

interface SubjectOption {
  subjectId: Id
  /** The subject's. */
  className: string
}

/** How one child did in one subject. */
export interface CountRow {
  studentId: Id
  studentName: string
  course: string
  lackNum: number
  submitNum: number
  /** Handed in late. */
  repairNum: number
  /** Points. */
  levelCount: number
}

/**
 * The order matters: `reload` treats the tabs below `counts` differently from the rest.
 */
export const tabs = { records: 0, writing: 1, counts: 2, ranking: 3 } as const
export const recordRanges = ['全部', customRange] as const

const size = 15

/** The account of a class's homework, by subject and time. */
export function useEvaluations() {
  const { userInfo } = store
  const tab = ref<number>(tabs.writing)
  const classes = shallowRef<TeacherClassItem[]>([])
  /** They did not come, and there is no class of one's own to go on with. */
  const lost = ref(false)
  const classAt = ref(0)
  const chosenSubject = ref(0)
  /** 0 all, 1 set in the app, 2 written down. */
  const kind = ref(0)
  const recordRange = ref(newRange())
  const countRange = ref(newRange())
  /** 1: the fewest points first. */
  const sortType = ref<0 | 1>(1)
  /** Whom the next record is for; the whole class without it. */
  const students = shallowRef<ClassStudents[]>()

  const shownClass = computed(
    () =>
      classes.value[classAt.value] ?? {
        classId: userInfo?.classId,
        className: classNameOf(userInfo ?? {}),
      },
  )
  const class_id = computed(() => shownClass.value.classId)
  const subjects = useWholeList<SubjectOption>(
    () => {
      const data = { teacherId: userInfo?.id, classId: class_id.value, schoolId: userInfo?.schoolId }
      return api.getSubjectOption({ data, method: 'get', message: '查询中' })
    },
    { key: ({ subjectId }) => subjectId, of: () => class_id.value, failed: toast },
  )
  // The chosen position is kept when a class has fewer subjects: position 3 among two reads as 0,
  // and counts again once a class has four.
  const subjectAt = computed(() => (subjects.rows[chosenSubject.value] ? chosenSubject.value : 0))
  const course = computed(() => subjects.rows[subjectAt.value]?.className)
  /** The class that they belong to. */
  let subjectsOf: Id | undefined
  const countAt = computed(() => allChips.indexOf(countRange.value.chip))

  const recordFilters = () => ({
    class_id: class_id.value,
    course: course.value,
    type: kind.value || undefined,
    ...rangeFields(recordRange.value),
  })
  const records = usePagedList<EvaluationRecord>(
    (number, refreshing) =>
      api.homeworkList({
        data: { ...recordFilters(), page: number, pageNum: size },
        message: refreshing ? undefined : '加载中',
      }),
    {
      size,
      of: recordFilters,
      empty: () => toast('到底啦~'),
      emptyFirst: () => toast('暂无数据'),
      failed: silently,
    },
  )

  // The service's codes start at 1 here, so the first chip sends 1.
  const countFilters = () => ({
    type: countAt.value + 1,
    ...rangeFields(countRange.value),
  })
  const countQuestion = () => ({
    class_id: class_id.value,
    sortType: sortType.value,
    course: course.value,
    ...countFilters(),
  })
  const counts = useWholeList<CountRow>(() => api.personCount({ data: countQuestion(), message: '加载中' }), {
    // One child can have a row for each subject, so the id alone would not tell rows apart.
    key: ({ studentId, course }) => `${studentId} ${course}`,
    of: countQuestion,
    empty: () => toast('未发布作业'),
  })
  const rankingQuestion = () => ({ classId: class_id.value, subject: course.value, ...countFilters() })
  const ranking = useWholeList<RankingRow>(
    () => api.selRanking({ data: rankingQuestion(), message: '加载中' }),
    { of: rankingQuestion },
  )

  /** What the tab in front shows, by the filters as they are now. */
  function load(): Promise<unknown> {
    if (tab.value === tabs.counts) return counts.reload()
    if (tab.value === tabs.ranking) return ranking.reload()
    return records.reload()
  }

  async function reload(): Promise<unknown> {
    // Cleared here and not in `load`, so a choice of students outlasts a new subject, range or
    // kind.
    students.value = undefined
    // An empty list is asked for again at each reload, so a failed call gets another try.
    if (!classes.value.length) await askClasses()
    if (lost.value) return
    const asked = class_id.value
    // Records and writing ask for the subjects each time; counts and ranking only when the last
    // ones fetched belong to another class.
    if (tab.value < tabs.counts || subjectsOf !== asked) {
      await subjects.reload()
      // Meanwhile another class was chosen, which loads by itself.
      if (asked !== class_id.value) return
      // After a failure the class is forgotten, so that counts and ranking ask again too.
      subjectsOf = subjects.state === 'failed' ? undefined : asked
    }
    return load()
  }

  async function askClasses(): Promise<void> {
    const call = api.SelTeacherClass<TeacherClassItem[] | null>({ method: 'get', message: '加载中' })
    const answer = await quietly(call)
    classes.value = answer?.data ?? []
    // An answer without classes is no loss, and neither is a failed call when the user has a
    // class.
    lost.value = !answer && !userInfo?.classId
    const own = classes.value.findIndex(({ classId }) => String(classId) === String(userInfo?.classId))
    // Without a match `findIndex` gives -1, which becomes the first class.
    classAt.value = Math.max(0, own)
  }

  function show(index: number): void {
    tab.value = index
    void reload()
  }

  function chooseClass(index: number): void {
    classAt.value = index
    void reload()
  }

  function chooseSubject(index: number): void {
    chosenSubject.value = index
    // On the writing tab no list is loaded here; `course` follows the choice by itself.
    if (tab.value !== tabs.writing) void load()
  }

  function chooseRange(next: TimeRange): void {
    // Counts and ranking share one range; records keep their own.
    const range = tab.value === tabs.records ? recordRange : countRange
    range.value = next
    void load()
  }

  function chooseKind(index: number): void {
    kind.value = index
    void load()
  }

  function turnOrder(): void {
    sortType.value = sortType.value ? 0 : 1
    void load()
  }

  void reload()

  return reactive({
    tab,
    classes,
    lost,
    classAt,
    shownClass,
    subjects,
    subjectAt,
    course,
    kind,
    recordRange,
    countRange,
    countAt,
    sortType,
    students,
    records,
    counts,
    ranking,
    reload,
    show,
    chooseClass,
    chooseSubject,
    chooseRange,
    chooseKind,
    turnOrder,
  })
}

export type Evaluations = ReturnType<typeof useEvaluations>
