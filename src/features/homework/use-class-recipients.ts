import { computed, ref, shallowRef, watch } from 'vue'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { classNameOf } from '@/common/utils/class-name'
import { tip } from '@/common/utils/tip'
import { dataOf } from '@/common/utils/answers'
import type { PersonEntry, PersonSection } from '@/components/person-tree/person-sections'
import { useRecord } from '@/components/use-record'
import { usePage } from '@/platform/screen'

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

/** Which classes, or who in them, get the homework: all classes until somebody is picked. */
export function useClassRecipients() {
  const page = usePage()
  /** With the picker's marks, for its next opening. */
  const personList = shallowRef<TaughtClass[]>()
  /** Positions of the classes that were taken out. */
  const removed = ref<number[]>([])
  const picked = shallowRef<TaughtClass[]>([])
  const classes = computed(() => personList.value?.filter((_, index) => !removed.value.includes(index)) ?? [])

  const taught = useRecord(
    () => dataOf(api.getTeacherBeltStudent<TaughtClass[] | null>({ method: 'get', message: '获取中' })),
    tip.error,
  )
  watch(
    () => taught.data,
    // Those who were chosen stay.
    loaded => (personList.value ??= loaded?.map(named)),
    { flush: 'sync' },
  )

  async function open(): Promise<void> {
    if (!personList.value) await taught.load()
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

  function remove(one: TaughtClass): void {
    removed.value.push(personList.value!.indexOf(one))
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
    load: taught.load,
    open,
    selctedCallBack,
    fields,
    classes,
    /** What the user has decided, in a form that can be compared. */
    chosen: () => [removed.value, studentsOf(picked.value).map(({ studentId }) => studentId)],
    remove,
    /** Students who were picked, 0 while the classes stand for them. */
    personCount: computed(() => studentsOf(picked.value).length),
  }
}

export type ClassRecipients = ReturnType<typeof useClassRecipients>

/** As the picker reads it. */
function named(one: TaughtClass): TaughtClass {
  const students = (one.studentList ?? []).map(student => ({ ...student, studentName: student.userName }))
  return { ...one, name: classNameOf(one), studentList: students }
}

/** Whole classes, and of others only whoever is ticked. */
function pickedOf(classes: TaughtClass[]): TaughtClass[] {
  return classes.flatMap(one => {
    const studentList = one.select ? one.studentList : one.studentList.filter(({ select }) => select)
    return studentList.length ? [{ ...one, studentList }] : []
  })
}

const studentsOf = (classes: TaughtClass[]) => classes.flatMap(({ studentList }) => studentList)
