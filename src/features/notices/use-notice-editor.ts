import { reactive, ref, watch } from 'vue'
import type { AttachmentItem } from '@/common/types'
import { dataOf, sent } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { returnTo } from '@/components/return-to'
import { useUploads } from '@/components/uploads/use-uploads'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { useUnsent } from '@/components/use-unsent'
import { usePage } from '@/platform/screen'
import { type NoticeFamily, sentTab, timedTab } from './families'
import { givenFields } from './given-fields'
import type { Recipients } from '@/components/recipients/use-recipients'
import { useRelease } from './use-release'
import type { Schedule } from './use-schedule'

type Body = Record<string, unknown>

interface StoredText extends Body {
  title?: string | null
  content?: string | null
  attachments?: AttachmentItem[] | null
}

/** What the lists offer to the pages above them. */
interface List {
  tabIndex: number
  listindex: number
  jumpToList(): unknown
}

/** Without a schedule a notice goes out at once. */
const now = { auto_send: 0, is_repeat: 0 }
const ownTemplates = 0

/** Writes a notice: to be published, or to be kept as a draft or template. `NoticeEditor` draws it. */
export function useNoticeEditor(family: NoticeFamily, recipients: Recipients, schedule?: Schedule) {
  const page = usePage<{ id: string; type: string; menuId: string }>()
  const { id, type, menuId } = page.parameters
  const isDraft = type === '1'
  const isTemplate = type === '2'
  /** A new notice has none: it begins empty. */
  const draft = useRecord(async () => {
    return id ? dataOf(family.calls.load<StoredText>({ data: { id }, message: '加载中' })) : {}
  })
  const text = reactive({ title: '', content: '' })
  const attachments = ref<AttachmentItem[]>([])
  const uploads = useUploads(attachments)
  /** Position in `receiptKinds`. */
  const receipt = ref(0)
  const unsent = useUnsent(() => [text, attachments.value.map(file => file.id)])
  /** What the service has stored beside text and attachments: it gets it back as it was. */
  let stored: Body = {}

  function edit({ title, content, attachments: files, ...others }: StoredText = {}): void {
    Object.assign(text, { title: title ?? '', content: content ?? '' })
    attachments.value = files ?? []
    stored = givenFields(others)
    unsent.settle()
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

  const release = useRelease(family)
  const publish = useOnce(async () => {
    const to = await recipients.fields()
    if (!to) return
    const notice = body(isDraft ? stored : {})
    const times = notice && (schedule ? schedule.fields() : now)
    if (!times) return
    const data = { ...notice, ...to, ...times, type: receipt.value + 1 }
    await release(data)
    return leave('list')
  })

  const saveDraft = useOnce(async () => {
    const data = body(isDraft ? stored : {})
    if (!data) return
    await sent(family.calls.saveDraft({ data, message: '保存中' }), tip.error, family.draftFailed)
    return leave('drafts')
  })

  const saveTemplate = useOnce(async () => {
    const data = body(isTemplate ? stored : {})
    if (!data) return
    await sent(family.calls.saveTemplate({ data, message: '保存中' }))
    return leave('templates')
  })

  /** To the list that shows what was done. */
  async function leave(target: 'list' | 'drafts' | 'templates'): Promise<true> {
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

  // Loaded anew, it leaves alone what has been written since.
  watch(() => draft.data, edit, { once: true })
  void draft.load().then(recipients.load)

  return {
    draft,
    text,
    attachments,
    uploads,
    receipt,
    recipients,
    schedule,
    publish,
    saveDraft,
    saveTemplate,
  }
}
