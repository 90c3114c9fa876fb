import { computed, reactive, shallowRef, watch } from 'vue'
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import type { AttachmentItem, ClassItem, Id } from '@/common/types'
import { dataOf, listOf, sent, told } from '@/common/utils/answers'
import { classNameOf } from '@/common/utils/class-name'
import { surelyAdded } from '@/common/utils/surely-added'
import { tip } from '@/common/utils/tip'
import { useUploads } from '@/components/uploads/use-uploads'
import { useHeldForm } from '@/components/use-held-form'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { ask, toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import type { RosterStudent, StudentRecord } from './roster'

interface RestSchedule {
  id?: Id
  name: string
}

interface StudentFields {
  username: string
  classId?: Id | null
  restId?: Id | null
  /** Pictures of the test code that were sent from here; the last one counts. */
  codes: AttachmentItem[]
}

const fieldsOf = ({ userName, classId, restId }: StudentRecord): StudentFields => ({
  username: userName,
  classId,
  restId,
  codes: [],
})

/** What the school knows of a child; without an id, of one that is new. */
export function useStudentForm(studentid: string | undefined) {
  const page = usePage()
  const { schoolId, gradeNum } = store.userInfo ?? {}

  const gracelist = shallowRef<ClassItem[]>([])
  const restlist = shallowRef<RestSchedule[]>([])

  const student = useRecord(
    () => dataOf(api.getStudent<StudentRecord | null>({ data: { id: studentid }, message: '加载中' })),
    text => {
      if (!student.refused) return toast(text)
      tip.error(text)
      void page.back()
    },
  )
  const { form: from, check } = useHeldForm(
    student,
    { username: '', codes: [] },
    fieldsOf,
    held => `资料刚被他人修改（${held.userName}，${classNameOf(held)}），请核对后再保存`,
  )
  const codes = computed({ get: () => from.value.codes, set: all => (from.value.codes = all) })
  const uploads = useUploads(codes, 2)
  watch(
    () => student.data,
    () => void loadRests(),
    { once: true },
  )

  function load(): void {
    if (!studentid) return void loadRests()
    void loadClasses()
    void student.load()
  }

  async function loadClasses(): Promise<void> {
    const data = { school_id: schoolId, grade_num_id: gradeNum }
    const answer = await told(api.getClassList<ClassItem[] | null>({ data, message: '加载中' }))
    gracelist.value = answer?.data ?? []
  }

  async function loadRests(): Promise<void> {
    const call = api.selSchoolRest<RestSchedule[] | null>({
      data: { school_id: schoolId },
      message: '加载中',
    })
    const rests = (await told(call, tip.error))?.data ?? []
    restlist.value = rests.length ? [{ name: '请选择' }, ...rests] : []
  }

  const restindex = computed(() =>
    Math.max(
      0,
      restlist.value.findIndex(({ id }) => id !== undefined && String(id) === String(from.value.restId)),
    ),
  )

  const save = useOnce(async () => {
    if (!from.value.username) return toast('请输入姓名')
    if (!restindex.value) return tip.error('请选择作息')
    if (studentid) await check()
    const data = {
      user_name: from.value.username,
      rest_id: restlist.value[restindex.value]!.id,
      attId: codes.value.at(-1)?.id,
    }
    await sent(enter ? enter(() => create(data), data) : update(data), explain, tip.error)
    void tip.success('操作成功')
    return page.back()
  })

  const explain = (content: string) => ask({ title: '提示', content, cancel: false })

  const askRoster = () => listOf(api.isYesOrNoBind<RosterStudent[]>({ data: { schoolId, status: '' } }))
  const enter = studentid
    ? undefined
    : surelyAdded(
        askRoster,
        ({ studentId }) => studentId,
        ({ userName }, { user_name }: { user_name: string }) => userName === user_name.trim(),
      )
  const create = (data: object) =>
    api.createStudentsNoImage({ data: { ...data, school_id: schoolId }, message: '设置中' })

  const update = (data: object) =>
    api.updateStudentNoImage({
      data: {
        ...data,
        student_id: studentid,
        class_id: from.value.classId,
        person_code: student.data?.personCode,
        image: student.data?.image ?? '',
      },
      message: '设置中',
    })

  return reactive({
    from,
    student,
    gracelist,
    restlist,
    restindex,
    /** The picture that was sent from here, or else the stored one. */
    code: computed(() => codes.value.at(-1) ?? student.data?.attachmentList ?? undefined),
    load,
    loadClasses,
    loadRests,
    chooseCode: () => uploads.add(1),
    save,
  })
}
