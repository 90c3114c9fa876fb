import { computed, reactive, toRaw } from 'vue'
import { api } from '@/common/api/api'
import type { AttachmentItem } from '@/common/types'
import { attempt, quietly, type Tell } from '@/common/utils/answers'
import type { ChosenFile } from '@/common/utils/file_tool'
import { tip } from '@/common/utils/tip'
import { usePage } from '@/platform/screen'
import { uploadOne } from './upload-one'

/** One file on its way to the school. */
export interface UploadEntry extends ChosenFile {
  /** Percent sent; absent before the first report. */
  progress?: number
  uploadData?: AttachmentItem
  uploadErr?: boolean
  /** Removed by the user. The entry stays, so that those after it keep their places. */
  abort?: boolean
  /** Absent when there is something to send. */
  task?: AbortController
}

/** What the page below the upload list offers to it. */
export interface UploadListHost {
  uploadedCallBack(attachments: AttachmentItem[], entries: UploadEntry[]): void
}

const failed = { uploadErr: true, task: undefined, progress: 1 }

interface Options {
  /** Covers the screen with this text while files are on their way. */
  message?: string
  tell?: Tell
  sent?(file: AttachmentItem): unknown
}

/** Files that are sent side by side, each with its progress, its failure and its own way out. */
export function useTransfers({ message, tell = tip.error, sent }: Options = {}) {
  const page = usePage()
  const entries = reactive<UploadEntry[]>([])
  page.onClose(() => entries.forEach(({ task }) => task?.abort()))

  async function send(entry: UploadEntry): Promise<void> {
    const task = new AbortController()
    Object.assign(entry, { task, uploadErr: false, progress: undefined })
    const sending = uploadOne(entry.tempFilePath, {
      message,
      signal: task.signal,
      onProgress: percent => (entry.progress = percent),
    })
    const uploadData = await attempt(sending, text => entry.abort || tell(text))
    if (entry.abort) return
    if (uploadData) sent?.(uploadData)
    Object.assign(entry, uploadData ? { uploadData, progress: 100 } : failed)
  }

  return {
    entries,
    /** Nothing is left to wait for or to decide. */
    done: computed(() => entries.every(entry => entry.abort || entry.uploadData)),

    /** Sends the new files, and those that failed before once more. */
    async add(files: ChosenFile[]): Promise<void> {
      entries.push(...files.map(({ tempFilePath }) => ({ tempFilePath })))
      await Promise.all(entries.filter(({ task, abort }) => !task && !abort).map(send))
    },

    retry: send,

    remove(entry: UploadEntry): void {
      entry.abort = true
      entry.task?.abort()
      // The file is gone for the user either way; what stays on the server harms nobody.
      if (entry.uploadData)
        void quietly(api.delAttachment({ data: { id: entry.uploadData.id }, method: 'post' }))
    },

    result(): [attachments: AttachmentItem[], entries: UploadEntry[]] {
      const all = toRaw(entries)
      return [all.flatMap(({ abort, uploadData }) => (abort || !uploadData ? [] : { ...uploadData })), all]
    },
  }
}
