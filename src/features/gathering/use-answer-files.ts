import { computed, ref } from 'vue'
import type { AttachmentItem } from '@/common/types'
import { fileTools } from '@/common/utils/file_tool'
import { tip } from '@/common/utils/tip'
import { uploadOne } from '@/components/uploads/upload-one'
import { useSending } from '@/components/use-once'
import { ask } from '@/platform/overlay'
import { holdTaps } from '@/platform/taps'
import type { VlItem } from './answers'

/** Pictures and videos as answers: each goes to the one for which it was chosen. */
export function useAnswerFiles() {
  const running = ref(0)
  const sending = useSending()

  async function send(instance: VlItem, path: string): Promise<void> {
    running.value++
    sending(1)
    try {
      const file = await uploadOne(path, { message: '上传中' })
      instance.submitData = [...filesOf(instance), file]
    } catch (problem) {
      if (problem instanceof Error) throw problem
      tip.showNoneMessage(problem)
    } finally {
      running.value--
      sending(-1)
    }
  }

  return {
    /** A form must not go out before its files have. */
    busy: computed(() => running.value > 0),

    /** Up to nine pictures, or one video. */
    async add(instance: VlItem, video: boolean): Promise<void> {
      const paths = await fileTools.chooseFile(video ? 3 : 2)
      await Promise.all(paths.map(path => send(instance, path)))
    },

    async remove(instance: VlItem, file: AttachmentItem, video: boolean): Promise<void> {
      const content = video ? '确定删除该视频吗？' : '确定删除该图片吗？'
      if (!(await ask({ title: '删除', content }))) return
      holdTaps()
      instance.submitData = filesOf(instance).filter(({ id }) => id !== file.id)
    },
  }
}

function filesOf({ submitData }: VlItem): AttachmentItem[] {
  return (submitData ?? []) as AttachmentItem[]
}
