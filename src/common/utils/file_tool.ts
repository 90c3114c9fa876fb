import { openFile } from '@/platform/files'
import { download } from '@/platform/http'
import { fileNameOf } from '@/platform/local-file'
import { choosePictures, chooseVideo, type MediaSource } from '@/platform/media'
import { choose, covered, toast } from '@/platform/overlay'
import { showPictures } from '@/platform/viewer'
import { tip } from './tip'

/** 0 and 1 pictures or a video, as the user decides; 2 pictures; 3 a video. */
export type FileKind = 0 | 1 | 2 | 3

/** A chosen file, as pages hand it on. */
export interface ChosenFile {
  tempFilePath: string
}

const sources: MediaSource[] = ['album', 'camera']
const downloading = new Set<string>()

export const fileTools = {
  /**
   * Gives the local addresses of what the user chose. A cancelled choice never settles: don't lock
   * anything while you wait for it.
   */
  async chooseFile(kind: FileKind = 0, count = 9): Promise<string[]> {
    const chosen = await chosenFiles(kind, count)
    return chosen.length ? chosen : new Promise(() => {})
  },

  async chooseFileReturnObject(kind: FileKind = 0, count = 9): Promise<ChosenFile[]> {
    const paths = await fileTools.chooseFile(kind, count)
    return paths.map(tempFilePath => ({ tempFilePath }))
  },

  /** Shows a picture in the app, anything else with what the phone has for its kind. */
  async openFile(address: string): Promise<void> {
    const kind = extensionOf(address)
    if (!isPicture(address)) return fileTools.downloadFile(address, kind)
    if (!(await showPictures([address]))) toast('资源打开异常')
  },

  async downloadFile(address: string, kind: string): Promise<void> {
    // Taps stay free meanwhile, and an impatient one must not open the file twice.
    if (downloading.has(address)) return
    downloading.add(address)
    const file = await covered('资源下载中', download({ url: address }), false).catch(() => undefined)
    downloading.delete(address)
    if (!file) return toast('资源下载异常')
    const name = fileNameOf(address)
    if (!(await openFile(file, name.includes('.') ? name : `${name}.${kind}`))) toast('资源打开异常')
  },

  openOrshareFileToWeiXinMessage(address: string, _name?: string): Promise<void> {
    return fileTools.openFile(address)
  },

  shareFileToWeiXinMessage(_address: string, _name?: string): void {
    tip.error('不支持分享到微信聊天')
  },
}

export function extensionOf(address: string): string {
  return address.slice(address.lastIndexOf('.') + 1).toLowerCase()
}

export function isPicture(address: string): boolean {
  return ['jpg', 'jpeg', 'png'].includes(extensionOf(address))
}

async function chosenFiles(kind: FileKind, count: number): Promise<string[]> {
  const source = sources[await choose(['相册', '相机'])]
  if (!source) return []
  const wanted = kind === 2 || kind === 3 ? kind : await pictureOrVideo()
  if (wanted === 2) return choosePictures({ count, source, size: 'both' })
  const video = wanted === 3 && (await chooseVideo({ source }))
  return video ? [video] : []
}

async function pictureOrVideo(): Promise<2 | 3 | undefined> {
  const index = await choose(['图片', '视频'])
  if (index < 0) tip.showNoneMessage('取消选择或选择失败："已取消"')
  return ([2, 3] as const)[index]
}
