import { api } from '@/common/api/api'
import { readAnswer, type RequestOptions, succeeded } from '@/common/api/base-request'
import type { AttachmentItem } from '@/common/types'

type UploadOptions = Pick<RequestOptions, 'message' | 'onProgress' | 'signal'>

/**
 * Sends one local file to the school. Rejects with the text to show, or with nothing when no answer
 * came.
 */
export async function uploadOne(filePath: string, options: UploadOptions = {}): Promise<AttachmentItem> {
  const text = await api.commonUpload({ ...options, filePath })
  const answer = readAnswer<AttachmentItem | AttachmentItem[] | undefined>(text)
  const [attachment] = [answer.data].flat()
  if (!succeeded(answer) || !attachment) throw answer.msg
  return attachment
}
