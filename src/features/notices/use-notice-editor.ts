import { reactive, ref } from 'vue'
import { type ApiResponse, succeeded } from '@/common/api/api'
import type { AttachmentItem } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { returnTo } from '@/components/return-to'
import { useUploads } from '@/components/uploads/use-uploads'
import { useOnce } from '@/components/use-once'
import { useUnsent } from '@/components/use-unsent'
import { useWritten } from '@/components/use-written'
import { usePage } from '@/platform/screen'
import type { NoticeFamily } from './families'
import { givenFields } from './given-fields'
import type { Recipients } from '@/components/recipients/use-recipients'
import type { Schedule } from './use-schedule'

type Body = Record<string, unknown>

/** What the lists offer to the pages above them. */
interface List {
  tabIndex: number
  listindex: number
  jumpToList(): unknown
}

/** Without a schedule a notice goes out at once. */
const now = { auto_send: 0, is_repeat: 0 }
const sentTab = 1
const timedTab = 2
const ownTemplates = 0

/** Writes a notice: to be published, or to be kept as a draft or template. `NoticeEditor` draws it. */
export function useNoticeEditor(family: NoticeFamily, recipients: Recipients, schedule?: Schedule) {
  const page = usePage<{ id: string; type: string; menuId: string }>()
  const { id, type, menuId } = page.parameters
  const isDraft = type === '1'
  const isTemplate = type === '2'
  const text = reactive({ title: '', content: '' })
  const attachments = ref<AttachmentItem[]>([])
  const uploads = useUploads(attachments)
  /** Position in `receiptKinds`. */
  const receipt = ref(0)
  const unsent = useUnsent(() => [text, attachments.value.map(file => file.id)])
  const written = useWritten(() => {
    const isEmpty = !text.title && !text.content && !attachments.value.length
    return isEmpty ? undefined : { text, attachments: attachments.value }
  })
  /** What the service has stored beside text and attachments: it gets it back as it was. */
  let stored: Body = {}

  async function load(): Promise<void> {
    if (id) await loadText()
    if (written) {
      Object.assign(text, written.text)
      attachments.value = written.attachments
    }
    await recipients.load()
  }

  async function loadText(): Promise<void> {
    try {
      const answer = await family.calls.load<Body | null>({ data: { id }, message: '加载中' })
      if (!succeeded(answer)) return tip.error(answer.msg)
      const { title, content, attachments: files, ...others } = answer.data ?? {}
      text.title = String(title ?? '')
      text.content = String(content ?? '')
      attachments.value = (files as AttachmentItem[] | undefined) ?? []
      stored = givenFields(others)
      unsent.settle()
    } catch (problem) {
      tip.error(problem)
    }
  }

  /** Nothing, and a word to the user, while something is missing. */
  function body(record: Body): Body | undefined {
    const { title, content } = text
    if (!title) return void tip.showNoneMessage('请先输入标题')
    if (!title.trim()) return void tip.error('标题不能全是空格')
    if (!content) return void tip.showNoneMessage('请先输入内容')
    if (!content.trim()) return void tip.error('内容不能全是空格')
    const files = attachments.value.length ? attachments.value.map(file => file.id) : undefined
    return { ...record, title, content, attachments: files }
  }

  const publish = useOnce(async () => {
    const to = await recipients.fields()
    if (!to) return
    const notice = body(isDraft ? stored : {})
    const times = notice && (schedule ? schedule.fields() : now)
    if (!times) return
    const data = { ...notice, ...to, ...times, type: receipt.value + 1 }
    const answer = await family.calls.publish({ data, message: '发布中' })
    return leave(answer, 'list')
  })

  const saveDraft = useOnce(async () => {
    const data = body(isDraft ? stored : {})
    const answer =
      data && (await family.calls.saveDraft({ data, message: '保存中' }).catch(family.draftFailed))
    return answer && leave(answer, 'drafts')
  })

  const saveTemplate = useOnce(async () => {
    const data = body(isTemplate ? stored : {})
    const answer = data && (await family.calls.saveTemplate({ data, message: '保存中' }))
    return answer && leave(answer, 'templates')
  })

  /** To the list that shows what was done; the editor stays where nothing was. */
  async function leave(answer: ApiResponse, target: 'list' | 'drafts' | 'templates'): Promise<boolean> {
    if (!succeeded(answer)) {
      tip.error(answer.msg)
      return false
    }
    const route = family.routes[target]
    const tabIndex = schedule?.waits() ? timedTab : sentTab
    await returnTo<List>(page, route, {
      done: `${target === 'list' ? '发布' : '保存'}成功`,
      call(list) {
        if (target === 'list') list.tabIndex = tabIndex
        if (target === 'templates') list.listindex = ownTemplates
        return list.jumpToList?.()
      },
      otherwise: { path: `/${route}`, data: { tabIndex, menuId: family.isCampus && menuId } },
    })
    return true
  }

  void load()

  return { text, attachments, uploads, receipt, recipients, schedule, publish, saveDraft, saveTemplate }
}
