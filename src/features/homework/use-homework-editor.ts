import { computed, reactive, ref } from 'vue'
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import { succeeded } from '@/common/api/base-request'
import type { AttachmentItem, Id } from '@/common/types'
import { timeTools } from '@/common/utils/date-tools'
import { readJson } from '@/common/utils/read-json'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import { returnTo } from '@/components/return-to'
import { uploadOne } from '@/components/uploads/upload-one'
import { useUploads } from '@/components/uploads/use-uploads'
import { useOnce, useSending } from '@/components/use-once'
import { useUnsent } from '@/components/use-unsent'
import { useWritten } from '@/components/use-written'
import { localFile } from '@/platform/local-file'
import { toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { routes } from './homework'
import { useClassRecipients } from './use-class-recipients'
import { useTerms } from './use-terms'

/** What the homework list offers to the pages above it. */
interface HomeworkList {
  id: Id | undefined
  getData(): unknown
}

interface Template {
  taskName: string
  content: string
  releaseType: number
  enclosureList?: AttachmentItem[]
}

/** Writes one homework and gives it out. */
export function useHomeworkEditor() {
  const page = usePage<Record<'index' | 'modelId' | 'picture', string>>()
  const { index, modelId, picture } = page.parameters
  const from = reactive({ jobname: '', jobcontent: '' })
  const typeIndex = ref(Number(index) || 0)
  const subjectlist = ref<string[]>([])
  const subjectindex = ref(0)
  const att = ref<AttachmentItem[]>([])
  const uploads = useUploads(att)
  const photosOnTheirWay = ref(0)
  const sending = useSending(page)
  const leaving = new AbortController()
  page.onClose(() => leaving.abort())
  /** The name that the page has made up itself. */
  let proposed = ''
  const read = () => [
    from.jobname === proposed ? '' : from.jobname,
    from.jobcontent,
    att.value.map(({ id }) => id),
    recipients.chosen(),
  ]
  const written = useWritten(() => {
    if (JSON.stringify(read()) === blank) return undefined
    const [type, subject] = [typeIndex.value, subjectindex.value]
    return { from, type, subject, att: att.value, to: recipients.chosen(), terms: terms.form }
  })
  const recipients = useClassRecipients(written?.to)
  const terms = useTerms()
  /** A template that was filled in is kept over a new sign-in as well. */
  const blank = JSON.stringify(read())
  const unsent = useUnsent(read)

  function propose(subject = ''): void {
    const untouched = from.jobname === proposed
    proposed = `${timeTools.getFormatDate()}${subject}家庭作业`
    if (untouched) from.jobname = proposed
  }

  async function loadSubjects(): Promise<void> {
    const { id: teacherId, classId, schoolId } = store.userInfo ?? {}
    const data = { teacherId, classId, schoolId }
    const call = api.getSubjectOptionSynchronized<{ className: string }[] | null>({
      data,
      method: 'get',
      message: '查询中',
    })
    subjectlist.value = ((await told(call))?.data ?? []).map(({ className }) => className)
    if (subjectlist.value.length && !modelId && !written) propose(subjectlist.value[0])
  }

  async function loadTemplate(): Promise<void> {
    const data = { id: modelId }
    const template = (await told(api.getModelDesc<Template>({ data, method: 'get', message: '加载中' })))
      ?.data
    if (!template) return
    from.jobname = template.taskName
    from.jobcontent = template.content
    typeIndex.value = Number(template.releaseType)
    att.value = template.enclosureList ?? []
    unsent.settle()
  }

  /** Only what the camera has taken in this run: an address that somebody else wrote names no file here. */
  async function sendPhotos(): Promise<void> {
    const photos = (readJson<string[]>(picture) ?? []).filter(path => localFile(path))
    photosOnTheirWay.value = photos.length
    await Promise.all(photos.map(sendPhoto))
  }

  async function sendPhoto(path: string): Promise<void> {
    sending(1)
    try {
      const photo = await uploadOne(path, { message: '上传附件中', signal: leaving.signal })
      att.value = [...att.value, photo]
    } catch (problem) {
      if (problem instanceof Error) throw problem
      toast(problem as string | undefined)
    } finally {
      photosOnTheirWay.value--
      sending(-1)
    }
  }

  const publish = useOnce(
    async () => {
      if (!from.jobname.trim()) return tip.error('请输入作业名称')
      const problem = terms.problem()
      if (problem) return tip.showNoneMessage(problem)
      const to = recipients.fields()
      if (!to) return tip.showNoneMessage('请选择范围')
      const data = {
        taskName: from.jobname,
        releaseType: typeIndex.value,
        ...terms.fields(),
        course: subjectlist.value[subjectindex.value],
        fileUseIds: att.value.length ? att.value.map(({ id }) => id) : undefined,
        content: from.jobcontent || '今次作业如下',
        ...to,
      }
      const answer = await api.createStudentTask<Id | null>({ data, message: '发布中' })
      if (!succeeded(answer)) return tip.error(answer.msg)
      await showPublished(answer.data === '发布成功' ? undefined : (answer.data ?? undefined))
      return true
    },
    () => uploads.busy.value || photosOnTheirWay.value > 0,
  )

  function showPublished(id: Id | undefined): Promise<void> {
    return returnTo<HomeworkList>(page, routes.list, {
      done: '发布成功',
      call(list) {
        list.id = id
        return list.getData?.()
      },
      otherwise: id ? { path: `/${routes.detail}`, data: { isPublished: true, id } } : undefined,
    })
  }

  if (written) {
    Object.assign(from, written.from)
    Object.assign(terms.form, written.terms)
    typeIndex.value = written.type
    subjectindex.value = written.subject
    att.value = written.att
  } else {
    if (modelId) void loadTemplate()
    else propose()
    void sendPhotos()
  }
  void loadSubjects()
  void recipients.load()

  return {
    from,
    typeIndex,
    subjectlist,
    subjectindex,
    att,
    uploads,
    recipients,
    terms,
    publish,
    preview: (_file: AttachmentItem, currentIndex: number) =>
      page.open('/pages/common_pages/previewMedias', {
        files: att.value,
        currentIndex,
        fileUrlKey: 'fileUrl',
      }),
    defaults: computed(() => (recipients.personCount.value ? [] : recipients.classes.value)),
  }
}
