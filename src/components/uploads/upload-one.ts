import { api } from '@/common/api/api'
import { readAnswer, type RequestOptions } from '@/common/api/base-request'
import type { AttachmentItem } from '@/common/types'
import { answerTo, Missing } from '@/common/utils/answers'

type UploadOptions = Pick<RequestOptions, 'message' | 'onProgress' | 'signal'>

/** Sends one local file to the school. Rejects with the reason why it is not there: `attempt` tells it. */
export async function uploadOne(filePath: string, options: UploadOptions = {}): Promise<AttachmentItem> {
  const call = api.commonUpload({ ...options, filePath })
  const { data, msg } = await answerTo(call.then(readAnswer<AttachmentItem | AttachmentItem[] | undefined>))
  const [attachment] = [data].flat()
  if (!attachment) throw new Missing(msg || '上传失败')
  return attachment
}

/** Side by side, in the order of the answers. Where one fails, all go again with the next try. */
export async function uploadAll(paths: readonly string[]): Promise<AttachmentItem[]> {
  const files: AttachmentItem[] = []
  await Promise.all(paths.map(async path => files.push(await uploadOne(path, { message: '上传中' }))))
  return files
}
