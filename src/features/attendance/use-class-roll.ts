import { computed, reactive, ref } from 'vue'
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { dataOf, listOf, Missing, sent } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { useDay } from '@/components/day-picker/use-day'
import { useHalfDay } from '@/components/periods/use-half-day'
import { useMarks } from '@/components/use-marks'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { type Half, type RollAnswer, type RollRow, sortRoll } from './roll'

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
  const day = useDay({ load: refreshBtnClick })
  const shownHalf = useHalfDay(() => day.chosen, { afternoonFrom: 13 })
  const half = computed((): Half => (shownHalf.value ? 2 : 1))
  const chosenClass = ref(store.userInfo?.classId)
  const tabindex = ref(0)
  const inputtext = ref('')
  const isselect = ref(false)

  const classes = useRecord(() => listOf(api.selectGrade<RollClass[]>({})), tip.error)
  /** The own class until another one is chosen. */
  const classSelIndex = computed(() => {
    const at = classes.data?.findIndex(({ classId }) => String(classId) === String(chosenClass.value)) ?? 0
    return Math.max(at, 0)
  })

  const question = () => ({
    id: classes.data?.[classSelIndex.value]?.classId ?? store.userInfo?.classId,
    signTime: day.chosen,
    schoolId: store.userInfo?.schoolId,
    status: half.value,
  })
  /** With what it is the roll of: changes go there, whatever has been chosen since. */
  const roll = useRecord(
    async () => {
      const data = question()
      const answer = await dataOf(api.getStudentAttendance<RollAnswer>({ data, message: '查询中' }))
      return { half: data.status, day: data.signTime, tabs: sortRoll(answer, data.status) }
    },
    { of: question, refused: tip.error },
  )

  /** Each tab's rows, without those whose name the search leaves out. */
  const lists = computed(() => {
    const isFound = ({ userName }: RollRow) => (userName ?? '').includes(inputtext.value)
    return roll.data?.tabs.map(rows => rows.filter(isFound))
  })
  const stist = computed(() => lists.value?.[tabindex.value] ?? [])
  /** The afternoon has the same children: whoever is ticked for the morning is not ticked there. */
  const marks = useMarks(
    () => stist.value,
    row => `${roll.data?.half} ${keyOf(row)}`,
  )

  function tellIfNone(): void {
    if (inputtext.value && lists.value && !stist.value.length) toast('没有数据')
  }

  async function refreshBtnClick(): Promise<void> {
    if (await roll.load()) tellIfNone()
  }

  async function start(): Promise<void> {
    if (await classes.load()) await refreshBtnClick()
  }

  function chooseHalf(wanted: Half): void {
    shownHalf.value = wanted - 1
    void refreshBtnClick()
  }

  function chooseClass(_: number, { classId }: RollClass): void {
    chosenClass.value = classId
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
    const status = roll.data?.half
    await checkMarks(rows, state)
    const data = {
      status,
      ids: rows.map(({ signId }) => signId),
      leaveId: rows.map(({ leaveId }) => leaveId ?? ''),
      state,
    }
    await sent(api.attupdateStatus({ data, message: '查询中' }))
    select(false)
    await refreshBtnClick()
  })

  /** Somebody else may have marked them meanwhile, or the gate has seen them come. */
  async function checkMarks(rows: RollRow[], wanted: number): Promise<void> {
    const { tabs } = await roll.now()
    const now = new Map(tabs[0]!.map(row => [keyOf(row), stateOf(row)]))
    const changed = rows.find(row => ![stateOf(row), wanted].includes(now.get(keyOf(row)) ?? NaN))
    if (changed) throw new Missing(`${changed.userName}的考勤有变化，请核对后再修改`)
  }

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
    day,
    half,
    shownHalf: computed(() => roll.data?.half ?? half.value),
    classes,
    classSelIndex,
    tabindex,
    tabs: computed(() => rollTabs.map((text, at) => `${text}(${lists.value?.[at]!.length ?? ''})`)),
    inputtext,
    isselect,
    marks,
    isLeaveTab: computed(() => tabindex.value === leaveTab),
    isMarkable: computed(() => markable.includes(tabindex.value)),
    list: computed(() => {
      const awaited = classes.data ? roll : classes
      return { ...awaited.list(stist.value, keyOf), reload: start }
    }),
    refreshBtnClick,
    chooseHalf,
    chooseClass,
    select,
    showTab,
    search,
    statusPickerChange,
    openLeaves,
  })
}

const stateOf = ({ state1 }: RollRow) => Number(state1 ?? 0)
const keyOf = ({ signId, studentId }: RollRow) => signId ?? studentId
