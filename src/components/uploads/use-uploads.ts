import type { Ref } from 'vue'
import { api } from '@/common/api/api'
import type { AttachmentItem } from '@/common/types'
import { attempt, told } from '@/common/utils/answers'
import { type FileKind, fileTools } from '@/common/utils/file_tool'
import { tip } from '@/common/utils/tip'
import { askText } from '@/components/ask-text'
import { useSendingFiles } from '@/components/use-once'
import { type Page, usePage } from '@/platform/screen'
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
  const sending = useSendingFiles(page)

  const send = (path: string) => attempt(uploadOne(path, { message: '上传中' }), tip.showNoneMessage)

  return {
    /** Sends the chosen files from here, under a cover; a form with few places says how many it takes. */
    async add(count?: number): Promise<void> {
      const paths = await fileTools.chooseFile(kind, count)
      const sent = await sending(Promise.all(paths.map(send)))
      // In the order of the choice, whichever arrived first.
      attachments.value = [...(attachments.value ?? []), ...sent.filter(file => file !== undefined)]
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
      const call = api.delAttachment({ data: { id }, method: 'post', message: '删除中' })
      if (await told(call, tip.showNoneMessage))
        attachments.value = attachments.value?.filter(attachment => attachment.id !== id)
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
  const data = { id: attachment.id, fileName }
  const answer = await told(api.updateAttachementName({ data, message: '修改中' }), tip.error)
  if (answer) attachment.fileName = fileName
  return Boolean(answer)
}
