import { computed, reactive, ref, watch } from 'vue'
import { store } from '@/App/store'
import { api } from '@/common/api/api'
import type { AttachmentItem, Id } from '@/common/types'
import { dataOf } from '@/common/utils/answers'
import { timeTools } from '@/common/utils/date-tools'
import { readJson } from '@/common/utils/read-json'
import { tip } from '@/common/utils/tip'
import { useWholeList } from '@/components/paged-list/use-paged-list'
import { returnTo } from '@/components/return-to'
import { useTransfers } from '@/components/uploads/use-transfers'
import { useUploads } from '@/components/uploads/use-uploads'
import { useOnce, useSendingFiles } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { useUnsent } from '@/components/use-unsent'
import { localFile } from '@/platform/local-file'
import { toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { routes } from './homework'
import { usePublishing } from './publishing'
import { useClassRecipients } from './use-class-recipients'
import { useTerms } from './use-terms'

/** What the homework list offers to the pages above it. */
interface HomeworkList {
  id: Id | undefined
  getData(): unknown
}

interface Template {
  taskName?: string
  content?: string
  releaseType: number
  enclosureList?: AttachmentItem[]
}

/** Writes one homework and gives it out. */
export function useHomeworkEditor() {
  const page = usePage<Record<'index' | 'modelId' | 'picture', string>>()
  const { index, modelId, picture } = page.parameters
  const from = reactive({ jobname: '', jobcontent: '' })
  const template = useRecord(
    () => dataOf(api.getModelDesc<Template>({ data: { id: modelId }, method: 'get', message: '加载中' })),
    toast,
  )
  const typeIndex = ref(Number(index) || 0)
  const subjects = useWholeList<{ className: string }>(
    () => {
      const { id: teacherId, classId, schoolId } = store.userInfo ?? {}
      const data = { teacherId, classId, schoolId }
      return api.getSubjectOptionSynchronized({ data, method: 'get', message: '查询中' })
    },
    { refused: toast, failed: toast },
  )
  const subjectlist = computed(() => subjects.rows.map(({ className }) => className))
  const subjectindex = ref(0)
  const att = ref<AttachmentItem[]>([])
  const uploads = useUploads(att)
  const photos = useTransfers({ message: '上传附件中', tell: toast, sent: photo => att.value.push(photo) })
  const sending = useSendingFiles(page)
  const recipients = useClassRecipients()
  const terms = useTerms()
  const publishing = usePublishing()
  /** The name that the page has made up itself. */
  let proposed = ''
  const unsent = useUnsent(
    () => [
      from.jobname === proposed ? '' : from.jobname,
      from.jobcontent,
      att.value.map(({ id }) => id),
      photos.done.value,
      recipients.chosen(),
      terms.form,
    ],
    () => {
      proposeName()
      terms.propose()
    },
  )

  function proposeName(): void {
    if (modelId) return
    const untouched = from.jobname === proposed
    proposed = `${timeTools.getFormatDate()}${subjectlist.value[0] ?? ''}家庭作业`
    if (untouched) from.jobname = proposed
  }

  // Loaded anew the next morning, the same subjects change no name of what was written in the evening.
  watch(() => subjectlist.value[0], proposeName)
  watch(
    () => template.data,
    (given, before) => {
      // Loaded anew, it finds what the user has made of it.
      if (!given || before) return
      from.jobname = given.taskName ?? ''
      from.jobcontent = given.content ?? ''
      typeIndex.value = Number(given.releaseType) || 0
      att.value = given.enclosureList ?? []
      unsent.settle()
    },
  )

  /** Only what the camera has taken in this run: an address that somebody else wrote names no file here. */
  async function sendPhotos(): Promise<void> {
    const paths = (readJson<string[]>(picture) ?? []).filter(path => localFile(path))
    await sending(photos.add(paths.map(tempFilePath => ({ tempFilePath }))))
  }

  const publish = useOnce(async () => {
    if (!from.jobname.trim()) return tip.error('请输入作业名称')
    const problem = terms.problem()
    if (problem) return tip.showNoneMessage(problem)
    const to = recipients.fields()
    if (!to) return tip.showNoneMessage('请选择范围')
    if (!photos.done.value) return tip.showNoneMessage('照片还没有上传成功，请重新上传或移除')
    const id = await publishing({
      taskName: from.jobname,
      releaseType: typeIndex.value,
      ...terms.fields(),
      course: subjectlist.value[subjectindex.value],
      fileUseIds: att.value.length ? att.value.map(({ id }) => id) : undefined,
      content: from.jobcontent || '今次作业如下',
      ...to,
    })
    await showPublished(id)
    return true
  })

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

  proposeName()
  if (modelId) void template.load()
  void sendPhotos()
  void subjects.reload()
  void recipients.load()

  return {
    from,
    typeIndex,
    subjects,
    subjectlist,
    subjectindex,
    att,
    photos,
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
