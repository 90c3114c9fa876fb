import { computed, reactive, ref, shallowRef } from 'vue'
import { api, type ApiResponse } from '@/common/api/api'
import { type DayRange, today } from '@/common/utils/dates'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import { oneAtATime } from '@/common/utils/one-at-a-time'
import type { ShownList } from '@/components/paged-list/use-paged-list'
import { usePresent } from '@/components/use-present'
import { usePage } from '@/platform/screen'
import { type Period, type PeriodKind, periodOf, type Semester, semesterPeriod, stepped } from './periods'

export interface PeriodOptions {
  kind?: PeriodKind
  /** What the page was opened for, where that is not the present. */
  range?: DayRange & { id?: Period['id'] }
  /** Which of the semesters it was opened for, if not for the newest. */
  semesterAt?: number
  /** Kinds that follow a day tapped in a calendar. Every other choice is its own kind's alone. */
  together?: readonly PeriodKind[]
  /** Where the semesters come from, if not from the attendance service. */
  askSemesters?(): Promise<ApiResponse<Semester[] | null>>
  /** The school has no semesters, and the page wants to show one. */
  none?(period: ChosenPeriod): unknown
  /** Why the semesters did not come. */
  failed?(text?: string): unknown
}

export interface ChosenPeriod {
  readonly kind: PeriodKind
  /** What to ask for; nothing while a semester is wanted and none is known. */
  readonly current: Period | undefined
  /** What is chosen for each kind. */
  readonly chosen: Readonly<Partial<Record<PeriodKind, Period>>>
  /** The one day that it is about, if it is one. */
  readonly chosenDay: string | undefined
  /** The day last tapped. */
  readonly day: string
  readonly semesters: readonly Semester[]
  /** A list of its figures. Where no semester is known nobody can ask for them: the list says so, and asks again. */
  list<T>(figures: ShownList<T>): ShownList<T>
  show(kind: PeriodKind): Promise<void>
  /** The period of the present kind that holds a day. */
  pick(day: string): Promise<void>
  /** Marks a day that counts with the next choice only. */
  mark(day: string): void
  /** Shows the first of these, and keeps the others for their kinds. */
  put(...periods: [Period, ...Period[]]): Promise<void>
  /** Chooses these for their kinds, and shows none of them. */
  keep(...periods: Period[]): void
  step(count: number): Promise<void>
  /** Asks again for what is shown. */
  reload(): Promise<void>
  /** Happens by itself when a semester is wanted; for pages that want them sooner, or anew. */
  loadSemesters(): Promise<boolean>
}

/**
 * The period that a page's figures are for. `load` gets it after every choice; `<PeriodField>`,
 * `<PeriodKinds>`, `<PeriodArrows>` and `<PeriodChips>` draw and change it.
 *
 *     const period = usePeriod(load, { kind: 'week' })
 *     page.onShow(period.reload)
 */
export function usePeriod(
  load: (period: Period) => unknown,
  {
    kind: first = 'day',
    range,
    semesterAt = 0,
    together = [],
    askSemesters = () => api.getSemesterDate<Semester[] | null>({ message: '加载中' }),
    none = () => tip.showNoneMessage('暂无学期'),
    failed = tip.error,
  }: PeriodOptions = {},
): ChosenPeriod {
  const page = usePage()
  const kind = ref(first)
  const day = usePresent(today)
  const semesters = shallowRef<readonly Semester[]>([])
  const chosen: Partial<Record<PeriodKind, Period>> = reactive({
    day: usePresent(() => periodOf('day')),
    week: usePresent(() => periodOf('week')),
    month: usePresent(() => periodOf('month')),
  })
  if (range) chosen[first] = { kind: first, ...range }
  const current = computed(() => chosen[kind.value])
  /** How the question for the semesters has ended. */
  const known = ref<'loading' | 'end' | 'failed'>('loading')
  let marked = false

  function show(wanted: PeriodKind) {
    kind.value = wanted
    return marked ? pick(day.value) : reload()
  }

  function mark(tapped: string) {
    day.value = tapped
    marked = true
  }

  function pick(tapped: string) {
    day.value = tapped
    marked = false
    const calendar = (['day', 'week', 'month'] as const).filter(
      each => each === kind.value || together.includes(each),
    )
    for (const each of calendar) chosen[each] = periodOf(each, tapped)
    return reload()
  }

  function put(...periods: [Period, ...Period[]]) {
    kind.value = periods[0].kind
    keep(...periods)
    return reload()
  }

  function keep(...periods: Period[]) {
    for (const period of periods) chosen[period.kind] = period
  }

  async function step(count: number) {
    if (current.value) await put(stepped(current.value, count))
  }

  async function reload() {
    const arrived = kind.value === 'semester' && !semesters.value.length ? loadSemesters() : true
    if (!current.value && !((await arrived) && takeSemester())) return
    if (current.value) await load(current.value)
  }

  /** False where there is none, or where the user has gone over to something else meanwhile. */
  function takeSemester(): boolean {
    const wanted = semesters.value[semesterAt]
    if (!wanted || current.value) return false
    chosen.semester = semesterPeriod(wanted)
    return true
  }

  const loadSemesters = oneAtATime(async () => {
    const answer = await told(askSemesters(), text => !page.closed && failed(text))
    known.value = answer ? 'end' : 'failed'
    if (!answer || page.closed) return false
    semesters.value = answer.data ?? []
    if (!semesters.value.length && kind.value === 'semester') none(period)
    return true
  })

  function list<T>(figures: ShownList<T>): ShownList<T> {
    if (current.value) return figures
    const nothing = semesters.value.length ? '请选择学期' : '暂无学期'
    const why = known.value === 'failed' ? '学期加载失败' : nothing
    return { ...figures, rows: [], state: known.value, why, reload }
  }

  const period: ChosenPeriod = reactive({
    kind,
    day,
    current,
    chosen,
    chosenDay: computed(() => (kind.value === 'day' ? current.value?.start : undefined)),
    semesters,
    list,
    show,
    mark,
    pick,
    put,
    keep,
    step,
    reload,
    loadSemesters,
  })
  return period
}

/** Class life and meals take their semesters from here. */
export function askMenuSemesters(data = {}): Promise<ApiResponse<Semester[] | null>> {
  return api.selectMenu({ method: 'get', message: '查询中', data })
}
