import { computed, reactive, ref } from 'vue'
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { classNameOf } from '@/common/utils/class-name'
import { tip } from '@/common/utils/tip'
import { useDay } from '@/components/day-picker/use-day'
import { useWholeList } from '@/components/paged-list/use-paged-list'
import { useRecord } from '@/components/use-record'
import { choose, toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { askDormitories, type DormItem } from './records'

/** The counts of one dormitory, class or grade. */
export interface DormCountItem {
  /** Of dormitories only, as `dormName`. */
  id?: Id
  dormName?: string
  gradeName?: string
  className?: string
  classId?: Id
  gradeNum?: Id
  schoolId?: Id
  shouldArrive: number
  realto: number
  notArrived: number
  leave: number
}

/** What the class view counts: 0 the grades of a school, 1 the classes of a grade, 2 one class. */
interface Level {
  type: number
  id?: Id
}

const all: DormItem = { id: '', dormName: '全部' }

/** How many boarders are there: by dormitory for those who look after the house, else by class. */
export function useBoardingRoll() {
  const page = usePage<{ type: string; id: string; date: string }>()
  const { type, id, date } = page.parameters
  const { userInfo } = store
  const schoolId = userInfo?.schoolId
  const isSupervisor = Number(userInfo?.isDormManager) === 1
  const leads = Number(userInfo?.isGradeLeader) === 1
  const level = levelOf()

  const isDorm = ref(isSupervisor && id === undefined)
  const day = useDay({ given: date, load })
  const names = useRecord(askDormitories, tip.error)
  const dormitories = computed(() => [all, ...(names.data ?? [])])
  const dormId = ref(all.id)

  const roll = useWholeList<DormCountItem>(
    () => {
      const data = { signTime: day.chosen, schoolId }
      return isDorm.value
        ? api.getfindcheckdorm<DormCountItem[]>({ data: { ...data, id: dormId.value }, message: '查询中' })
        : api.getcheckworkattendance<DormCountItem[]>({ data: { ...data, ...ofLevel() }, message: '查询中' })
    },
    {
      key: row => row.id ?? row.classId ?? row.gradeNum,
      of: () => [isDorm.value, day.chosen, dormId.value],
    },
  )

  function levelOf(): Level {
    if (id !== undefined) return { type: Number(type), id }
    if (userInfo?.classId) return { type: 2, id: userInfo.classId }
    return leads ? { type: 1, id: userInfo?.gradeNum } : { type: 0, id: schoolId }
  }

  function ofLevel() {
    if (level.type === 2) return { classId: level.id }
    return level.type === 1 ? { gradeNum: level.id } : {}
  }

  async function loadNames(): Promise<void> {
    // The chosen one may have gone meanwhile.
    if ((await names.load()) && !dormitories.value.some(one => String(one.id) === String(dormId.value)))
      chooseDormitory(all)
  }

  function load(): void {
    if (isDorm.value) void loadNames()
    void roll.reload()
  }

  function chooseDormitory(one: DormItem): void {
    dormId.value = one.id
    void roll.reload()
  }

  /** What the button in the head offers. */
  const showlist = computed(() => {
    const own = userInfo?.classId ? '班级考勤' : leads ? '年级考勤' : undefined
    if (isSupervisor) return own ? [isDorm.value ? own : '宿舍考勤'] : []
    return own ? [] : ['宿舍列表', '修改管理员信息']
  })

  async function openMenu(): Promise<void> {
    const chosen = await choose(showlist.value)
    if (chosen < 0) return
    if (isSupervisor) {
      isDorm.value = !isDorm.value
      return load()
    }
    const folder = '/pages_manage/dormitorymanag'
    await page.open(chosen ? `${folder}/admin/modificationadmin` : `${folder}/supervisor/Attendancelist`)
  }

  /** The students behind the counts, or the classes of a grade. */
  async function open(row: DormCountItem): Promise<void> {
    const date = day.chosen
    const students = '/pages_manage/dormitorymanag/supervisor/studentstate'
    if (isDorm.value) {
      await page.open(students, { dormName: `${row.dormName}宿舍`, date, isDorm: 1, id: row.id })
    } else if (level.type > 0) {
      await page.open(students, { dormName: classNameOf(row), date, id: row.classId })
    } else {
      const below = row.classId ? { type: 2, id: row.classId } : { type: 1, id: row.gradeNum }
      tip.loading()
      await page.open('/pages_manage/dormitorymanag/supervisor/managindex', { ...below, date })
      tip.loaded()
    }
  }

  function openMembers({ dormName, id: dorm }: DormCountItem): Promise<boolean> {
    const given = { dortext: dormName, date: day.chosen, dormId: dorm }
    return page.open('/pages_manage/dormitorymanag/supervisor/setstudent', given)
  }

  if (!showlist.value.length) toast('暂无此权限', { milliseconds: 2000, mask: true })
  page.onShow(load)

  return reactive({
    isDorm,
    day,
    dormitories,
    dormitoryindex: computed(() => dormitories.value.findIndex(one => one.id === dormId.value)),
    roll,
    showlist,
    chooseDormitory,
    openMenu,
    open,
    openMembers,
  })
}
