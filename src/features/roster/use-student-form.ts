import { computed, reactive, ref, shallowRef } from 'vue'
import { store } from '@/App/store'
import { api, listOf, succeeded } from '@/common/api/api'
import type { AttachmentItem, ClassItem, Id } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import { useUploads } from '@/components/uploads/use-uploads'
import { useOnce } from '@/components/use-once'
import { dataOf } from '@/common/utils/answers'
import { useRecord } from '@/components/use-record'
import { useUnsent } from '@/components/use-unsent'
import { useWritten } from '@/components/use-written'
import { ask, toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import type { StudentRecord } from './roster'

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

/** What the school knows of a child; without an id, of one that is new. */
export function useStudentForm(studentid: string | undefined) {
  const page = usePage()
  const { schoolId, gradeNum } = store.userInfo ?? {}

  const from = reactive<StudentFields>({ username: '', codes: [] })
  const imgsrc = ref('')
  const gracelist = shallowRef<ClassItem[]>([])
  const restlist = shallowRef<RestSchedule[]>([])
  const uploads = useUploads(computed({ get: () => from.codes, set: codes => (from.codes = codes ?? []) }), 2)
  const unsent = useUnsent(() => from)
  const written = useWritten(() => (unsent.changed() ? { ...from } : undefined))

  const student = useRecord(
    () => dataOf(api.getStudent<StudentRecord | null>({ data: { id: studentid }, message: '加载中' })),
    text => {
      if (!student.refused) return toast(text)
      tip.error(text)
      void page.back()
    },
  )

  async function load(): Promise<void> {
    if (studentid) {
      void loadClasses()
      await student.load()
      if (!student.data) return
      const { userName, image, classId, restId } = student.data
      Object.assign(from, { username: userName, classId, restId })
      imgsrc.value = image ?? ''
    }
    unsent.settle()
    Object.assign(from, written)
    await loadRests()
  }

  async function loadClasses(): Promise<void> {
    const data = { school_id: schoolId, grade_num_id: gradeNum }
    gracelist.value =
      listOf(await told(api.getClassList<ClassItem[] | null>({ data, message: '加载中' }))) ?? []
  }

  async function loadRests(): Promise<void> {
    const call = api.selSchoolRest<RestSchedule[] | null>({
      data: { school_id: schoolId },
      message: '加载中',
    })
    const rests = listOf(await told(call, tip.error)) ?? []
    restlist.value = rests.length ? [{ name: '请选择' }, ...rests] : []
  }

  const restindex = computed(() =>
    Math.max(
      0,
      restlist.value.findIndex(({ id }) => id !== undefined && String(id) === String(from.restId)),
    ),
  )

  const save = useOnce(async () => {
    if (!from.username) return toast('请输入姓名')
    if (!restindex.value) return tip.error('请选择作息')
    const data = {
      user_name: from.username,
      rest_id: restlist.value[restindex.value]!.id,
      attId: from.codes.at(-1)?.id,
    }
    const answer = await (studentid ? update(data) : create(data))
    if (!succeeded(answer)) return void ask({ title: '提示', content: answer.msg, cancel: false })
    void tip.success('操作成功')
    return page.back()
  }, uploads.busy)

  const create = (data: object) =>
    api.createStudentsNoImage({ data: { ...data, school_id: schoolId }, message: '设置中' })

  const update = (data: object) =>
    api.updateStudentNoImage({
      data: {
        ...data,
        student_id: studentid,
        class_id: from.classId,
        person_code: student.data?.personCode,
        image: imgsrc.value,
      },
      message: '设置中',
    })

  /** A photo that was taken meanwhile is shown, and not overwritten by the one before. */
  async function refreshPhoto(): Promise<void> {
    const answer = await told(api.getStudent<StudentRecord | null>({ data: { id: studentid } }), () => {})
    if (answer?.data) imgsrc.value = answer.data.image ?? ''
  }

  return reactive({
    from,
    imgsrc,
    student,
    gracelist,
    restlist,
    restindex,
    /** The picture that was sent from here, or else the stored one. */
    code: computed(() => from.codes.at(-1) ?? student.data?.attachmentList ?? undefined),
    load,
    loadClasses,
    loadRests,
    refreshPhoto,
    chooseCode: () => uploads.add(1),
    save,
  })
}
