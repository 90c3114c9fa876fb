import { computed, reactive, ref } from 'vue'
import { store } from '@/App/store'
import { api, succeeded } from '@/common/api/api'
import type { Id } from '@/common/types'
import { today } from '@/common/utils/dates'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import { halfDayNow } from '@/components/periods/periods'
import { useLatest } from '@/components/use-latest'
import { useMarks } from '@/components/use-marks'
import { useOnce } from '@/components/use-once'
import { toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { type Half, type RollAnswer, type RollRow, sortRoll } from './roll'
import { useAnswer } from '@/components/use-answer'

interface RollClass {
  classId: Id
  gradeName: string
  className: string
}

const rollTabs = ['全部', '已到校', '未签到', '迟到', '请假']
const leaveTab = 4
/** The tabs whose children can be ticked. */
const markable = [1, 2]

/** Each one's position is the state that it sends; the last is no state but a form to fill in. */
export const rollStates = ['未签到', '已到校', '迟到', '请假']
const leaveForm = 3

/** One class on one half of a day: who is there, and what the teacher makes of it. */
export function useClassRoll() {
  const page = usePage()
  const latestClasses = useLatest()
  const enddate = today()
  const date = ref(enddate)
  const half = ref<Half>(halfDayNow(13) ? 2 : 1)
  const classList = ref<RollClass[]>()
  const classSelIndex = ref<number>()
  const classesFailed = ref(false)
  const tabindex = ref(0)
  const inputtext = ref('')
  const isselect = ref(false)

  const question = () => ({
    id: classList.value?.[classSelIndex.value ?? -1]?.classId ?? store.userInfo?.classId,
    signTime: date.value,
    schoolId: store.userInfo?.schoolId,
    status: half.value,
  })
  /** With what it is the roll of: changes go there, whatever has been chosen since. */
  const roll = useAnswer<{ half: Half; day: string; rows: RollAnswer }>(
    async () => {
      const data = question()
      const answer = await api.getStudentAttendance<RollAnswer | null>({ data, message: '查询中' })
      return { ...answer, data: answer.data && { half: data.status, day: data.signTime, rows: answer.data } }
    },
    { of: question },
  )

  /** Each tab's rows, without those whose name the search leaves out. */
  const lists = computed(() => {
    if (!roll.data) return undefined
    const isFound = ({ userName }: RollRow) => (userName ?? '').includes(inputtext.value)
    return sortRoll(roll.data.rows, roll.data.half).map(rows => rows.filter(isFound))
  })
  const stist = computed(() => lists.value?.[tabindex.value] ?? [])
  const marks = useMarks(() => stist.value, keyOf)

  function tellIfNone(): void {
    if (inputtext.value && lists.value && !stist.value.length) toast('没有数据')
  }

  async function refreshBtnClick(): Promise<void> {
    if (await roll.load()) tellIfNone()
  }

  async function start(): Promise<void> {
    const answer = await told(latestClasses(api.selectGrade<RollClass[] | null>({})), tip.error)
    classesFailed.value = !answer && !classList.value
    if (!answer) return
    const classes = answer.data ?? []
    const own = classes.findIndex(({ classId }) => String(classId) === String(store.userInfo?.classId))
    const wanted = classSelIndex.value ?? own
    classSelIndex.value = wanted in classes ? wanted : 0
    classList.value = classes
    await refreshBtnClick()
  }

  function chooseDate(day: string): void {
    date.value = day
    void refreshBtnClick()
  }

  function chooseHalf(wanted: Half): void {
    half.value = wanted
    void refreshBtnClick()
  }

  function chooseClass(index: number): void {
    classSelIndex.value = index
    void refreshBtnClick()
  }

  function select(on: boolean): void {
    isselect.value = on
    marks.clear()
  }

  function showTab(index: number): void {
    tabindex.value = index
    select(false)
    tellIfNone()
  }

  function search(text: string): void {
    inputtext.value = text
    tellIfNone()
  }

  const statusPickerChange = useOnce(async (state: number) => {
    const { rows } = marks
    if (!rows.length) return toast('请先选择学生')
    if (state === leaveForm) return fileLeave(rows)
    const data = {
      status: roll.data?.half,
      ids: rows.map(({ signId }) => signId),
      leaveId: rows.map(({ leaveId }) => leaveId ?? ''),
      state,
    }
    const answer = await api.attupdateStatus({ data, message: '查询中' })
    if (!succeeded(answer)) return tip.error(answer.msg)
    select(false)
    await refreshBtnClick()
  })

  function fileLeave([row, ...others]: RollRow[]): void {
    if (others.length) return toast('请假只能单选')
    const student = { name: row?.userName, id: row?.studentId }
    // The next change is for others.
    marks.clear()
    void page.open('/pages_manage/leave/leaveApplyIndex', { student })
  }

  function openLeaves(row: RollRow): void {
    const list = { ...row, schoolId: store.userInfo?.schoolId, signTime: roll.data?.day }
    void page.open('/pages_manage/checkingIn/sicknote', { list })
  }

  page.onShow(start)

  return reactive({
    date,
    enddate,
    half,
    shownHalf: computed(() => roll.data?.half ?? half.value),
    classList,
    classSelIndex,
    tabindex,
    tabs: computed(() => rollTabs.map((text, at) => `${text}(${lists.value?.[at]!.length ?? ''})`)),
    inputtext,
    isselect,
    marks,
    isLeaveTab: computed(() => tabindex.value === leaveTab),
    isMarkable: computed(() => markable.includes(tabindex.value)),
    list: computed(() => {
      const list = { ...roll.list(stist.value, keyOf), reload: start }
      return classesFailed.value && !roll.data ? { ...list, state: 'failed' as const } : list
    }),
    refreshBtnClick,
    chooseDate,
    chooseHalf,
    chooseClass,
    select,
    showTab,
    search,
    statusPickerChange,
    openLeaves,
  })
}

const keyOf = ({ signId, studentId }: RollRow) => signId ?? studentId
