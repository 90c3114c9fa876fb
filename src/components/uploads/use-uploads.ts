import { computed, ref, type Ref } from 'vue'
import { api } from '@/common/api/api'
import { succeeded } from '@/common/api/base-request'
import type { AttachmentItem } from '@/common/types'
import { type FileKind, fileTools } from '@/common/utils/file_tool'
import { tip } from '@/common/utils/tip'
import { askText } from '@/components/ask-text'
import { useSending } from '@/components/use-once'
import { type Page, usePage } from '@/platform/screen'
import { holdTaps } from '@/platform/taps'
import { uploadOne } from './upload-one'

/**
 * The attachments of a form: chosen, sent, renamed, deleted. `FileRows` draws them.
 *
 *     const attachments = ref<AttachmentItem[]>([])
 *     const uploads = useUploads(attachments)
 *     defineExpose({ uploadedCallBack: uploads.take })      // with `addOnList`
 */
export function useUploads(
  attachments: Ref<AttachmentItem[] | undefined>,
  kind: FileKind = 0,
  page: Page = usePage(),
) {
  const running = ref(0)
  const sending = useSending(page)

  async function send(path: string): Promise<AttachmentItem[]> {
    try {
      return [await uploadOne(path, { message: '上传中' })]
    } catch (problem) {
      tip.showNoneMessage(problem)
      return []
    }
  }

  return {
    /** A form must not go out before its files have. */
    busy: computed(() => running.value > 0),

    /** Sends the chosen files from here, under a cover; a form with few places says how many it takes. */
    async add(count?: number): Promise<void> {
      const paths = await fileTools.chooseFile(kind, count)
      running.value++
      sending(1)
      const sent = await Promise.all(paths.map(send))
      running.value--
      sending(-1)
      // In the order of the choice, whichever arrived first.
      attachments.value = [...(attachments.value ?? []), ...sent.flat()]
    },

    /** Sends them on the upload list, which hands all attachments back to the page: `take`. */
    async addOnList(): Promise<void> {
      const list = await fileTools.chooseFileReturnObject(kind)
      const uploadedList = attachments.value?.length ? attachments.value : undefined
      await page.open('/pages/common_pages/upload_list', { list, uploadedList, fileType: kind || undefined })
    },

    take(all: AttachmentItem[]): void {
      attachments.value = all
    },

    async remove({ id }: AttachmentItem): Promise<void> {
      try {
        const answer = await api.delAttachment({ data: { id }, method: 'post', message: '删除中' })
        if (!succeeded(answer)) return tip.showNoneMessage(answer.msg)
        attachments.value = attachments.value?.filter(attachment => attachment.id !== id)
        holdTaps()
      } catch (problem) {
        tip.showNoneMessage(problem)
      }
    },

    async rename(attachment: AttachmentItem, nameless = '名称不能为空'): Promise<void> {
      await askText({
        title: '修改标题',
        placeholder: '请输入标题',
        value: attachment.fileName,
        cancel: '取消',
        confirm: '确认',
        send: fileName => (fileName ? sendName(attachment, fileName) : tip.showNoneMessage(nameless)),
      })
    },
  }
}

/** `false` when the name is still the old one. */
async function sendName(attachment: AttachmentItem, fileName: string): Promise<boolean> {
  try {
    const data = { id: attachment.id, fileName }
    const answer = await api.updateAttachementName({ data, message: '修改中' })
    if (succeeded(answer)) attachment.fileName = fileName
    else tip.error(answer.msg)
    return succeeded(answer)
  } catch (problem) {
    tip.error(problem)
    return false
  }
}
