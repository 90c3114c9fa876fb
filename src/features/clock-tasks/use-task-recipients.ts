import { computed, ref } from 'vue'
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import type { Id, TeacherClassItem } from '@/common/types'
import { told } from '@/common/utils/told'
import { chosenRecipients, type RecipientTree } from '@/components/recipient-tree/recipient-tree'
import { usePage } from '@/platform/screen'
import { routes } from './clock-tasks'

/** Whom a task goes to: all classes of the teacher, until others are ticked in the tree. */
export function useTaskRecipients() {
  const page = usePage()
  /** The picker ticks it and puts it back. */
  const personList = ref<RecipientTree | null>(null)
  const toGradeNums = ref<Id[]>([])
  const toClassIds = ref<Id[]>([])
  const toStudentIds = ref<string[]>([])
  const gradeNames = ref<string[]>([])
  const toClassIdsText = ref<string[]>([])
  const teacherNumber = ref(0)

  async function loadTree(): Promise<void> {
    const data = { teacherId: store.userInfo?.id }
    const call = api.termToList<RecipientTree | null>({ method: 'get', data, message: '查询中' })
    personList.value = (await told(call))?.data ?? null
  }

  async function loadClasses(): Promise<void> {
    const call = api.SelTeacherClass<TeacherClassItem[] | null>({ method: 'get', message: '加载中' })
    const classes = (await told(call))?.data
    if (!classes) return
    toClassIds.value = classes.map(({ classId }) => classId)
    toClassIdsText.value = classes.map(({ className }) => className)
  }

  /** Without any tick the earlier choice stays. */
  function checkSelPersons(): void {
    const chosen = personList.value && chosenRecipients(personList.value)
    if (!chosen) return
    toGradeNums.value = chosen.toGradeNums ?? []
    toClassIds.value = chosen.toClassIds ?? []
    toStudentIds.value = chosen.toStudentIds ?? []
    gradeNames.value = chosen.gradeNames
    toClassIdsText.value = chosen.classNames
    teacherNumber.value = chosen.teacherNumber
  }

  void loadTree()
  void loadClasses()
  page.onShow(checkSelPersons)

  return {
    personList,
    /** One class among them, and whole grades are sent but not named. */
    toGradeNumsText: computed(() => (toClassIds.value.length ? [] : gradeNames.value)),
    toClassIdsText,
    teacherNumber,
    studentNumber: computed(() => toStudentIds.value.length - teacherNumber.value),
    async pick(): Promise<void> {
      if (!personList.value) await loadTree()
      await page.open(`/${routes.recipients}`, { arraylist: personList.value })
    },
    removeClass(index: number): void {
      toClassIds.value = toClassIds.value.filter((_, at) => at !== index)
      toClassIdsText.value = toClassIdsText.value.filter((_, at) => at !== index)
    },
    /** Nothing when nobody is chosen. */
    fields() {
      const some = (list: Id[]) => (list.length ? list : undefined)
      const to = {
        identityList: some(toStudentIds.value),
        classId: some(toClassIds.value)?.join(),
        gradeNum: some(toGradeNums.value)?.join(),
      }
      return Object.values(to).some(Boolean) ? to : undefined
    },
  }
}
