import type { AttachmentItem } from '@/common/types'
import { attempt } from '@/common/utils/answers'
import { fileTools } from '@/common/utils/file_tool'
import { uploadOne } from '@/components/uploads/upload-one'
import { useSendingFiles } from '@/components/use-once'
import { ask } from '@/platform/overlay'
import type { VlItem } from './answers'

/** Pictures and videos as answers: each goes to the one for which it was chosen. */
export function useAnswerFiles() {
  const sending = useSendingFiles()

  async function send(instance: VlItem, path: string): Promise<void> {
    const file = await attempt(uploadOne(path, { message: '上传中' }))
    if (file) instance.submitData = [...filesOf(instance), file]
  }

  return {
    /** Up to nine pictures, or one video. */
    async add(instance: VlItem, video: boolean): Promise<void> {
      const paths = await fileTools.chooseFile(video ? 3 : 2)
      await sending(Promise.all(paths.map(path => send(instance, path))))
    },

    async remove(instance: VlItem, file: AttachmentItem, video: boolean): Promise<void> {
      const content = video ? '确定删除该视频吗？' : '确定删除该图片吗？'
      if (!(await ask({ title: '删除', content, grave: true }))) return
      instance.submitData = filesOf(instance).filter(({ id }) => id !== file.id)
    },
  }
}

function filesOf({ submitData }: VlItem): AttachmentItem[] {
  return (submitData ?? []) as AttachmentItem[]
}
