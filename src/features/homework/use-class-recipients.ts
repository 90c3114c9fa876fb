import { computed, ref, shallowRef } from 'vue'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import type { PersonEntry, PersonSection } from '@/components/person-tree/person-sections'
import { usePage } from '@/platform/screen'
import { holdTaps } from '@/platform/taps'

interface ClassStudent extends PersonEntry {
  studentId: Id
  userName: string
}

/** A class that the teacher gives lessons in; what else the service knows of it travels along. */
export interface TaughtClass extends PersonSection {
  gradeName: string
  className: string
  studentList: ClassStudent[]
}

/** What was chosen before the classes are there: positions of those taken out, and ids of those picked. */
export interface ChosenRecipients {
  removed: number[]
  students: Id[]
}

/** Which classes, or who in them, get the homework: all classes until somebody is picked. */
export function useClassRecipients(before: ChosenRecipients = { removed: [], students: [] }) {
  const page = usePage()
  /** With the picker's marks, for its next opening. */
  const personList = shallowRef<TaughtClass[]>()
  /** Positions of the classes that were taken out. */
  const removed = ref(before.removed)
  const picked = shallowRef<TaughtClass[]>([])
  const classes = computed(() => personList.value?.filter((_, index) => !removed.value.includes(index)) ?? [])

  async function load(): Promise<void> {
    const call = api.getTeacherBeltStudent<TaughtClass[] | null>({ method: 'get', message: '获取中' })
    const answer = await told(call, tip.error)
    if (!answer) return
    const students = new Set(before.students)
    personList.value = (answer.data ?? []).map(one => {
      const studentList = (one.studentList ?? []).map(student => ({
        ...student,
        studentName: student.userName,
        select: students.has(student.studentId),
      }))
      return { ...one, name: nameOf(one), studentList, select: isWhole(studentList) }
    })
    picked.value = pickedOf(personList.value)
  }

  async function open(): Promise<void> {
    if (!personList.value) await load()
    if (!personList.value) return
    await page.open('/pages/common_pages/select_person', {
      isMore: true,
      list: personList.value,
      sectionKey: 'name',
      itemKey: 'userName',
      itemListKey: 'studentList',
    })
  }

  function selctedCallBack(_isMore: boolean, sections: PersonSection[]): void {
    personList.value = sections as TaughtClass[]
    picked.value = pickedOf(personList.value)
  }

  /** The next class takes its place. */
  function remove(one: TaughtClass): void {
    removed.value.push(personList.value!.indexOf(one))
    holdTaps()
  }

  /** As the service reads them; nothing without anybody. */
  function fields() {
    const recipients = picked.value.length ? picked.value : classes.value
    if (!recipients.length) return undefined
    return {
      taskList: JSON.stringify(
        recipients.map(({ studentList, ...one }) => ({ ...one, studentNameAndIdList: studentList })),
      ),
      usersId: picked.value.length ? studentsOf(picked.value).map(({ studentId }) => studentId) : undefined,
    }
  }

  return {
    load,
    open,
    selctedCallBack,
    fields,
    classes,
    chosen: (): ChosenRecipients =>
      personList.value
        ? { removed: removed.value, students: studentsOf(picked.value).map(({ studentId }) => studentId) }
        : before,
    remove,
    /** Students who were picked, 0 while the classes stand for them. */
    personCount: computed(() => studentsOf(picked.value).length),
  }
}

export type ClassRecipients = ReturnType<typeof useClassRecipients>

export function nameOf({ gradeName, className }: TaughtClass): string {
  return `${gradeName ?? ''}${className ?? ''}`
}

/** Whole classes, and of others only whoever is ticked. */
function pickedOf(classes: TaughtClass[]): TaughtClass[] {
  return classes.flatMap(one => {
    const studentList = one.select ? one.studentList : one.studentList.filter(({ select }) => select)
    return studentList.length ? [{ ...one, studentList }] : []
  })
}

const isWhole = (students: PersonEntry[]) => students.length > 0 && students.every(({ select }) => select)
const studentsOf = (classes: TaughtClass[]) => classes.flatMap(({ studentList }) => studentList)
