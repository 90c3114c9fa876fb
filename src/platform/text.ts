import { md5 } from '@noble/hashes/legacy.js'
import { bytesToHex } from '@noble/hashes/utils.js'

/** The MD5 digest of the text in UTF-8: 32 upper-case hexadecimal digits. */
export function digest(text: string): string {
  return bytesToHex(md5(new TextEncoder().encode(text))).toUpperCase()
}

interface Reading {
  text: string
  read(initials: string): void
  failed(): void
}

let reader: Worker | undefined
let asked: Reading[] = []
const underWay: Reading[][] = []

/**
 * The first letter of each character's pinyin reading, in lower case, a surname read as a surname
 * (单 as "s"). What is not Chinese stays as it is. Rejects with the text to show.
 */
export function initials(text: string): Promise<string> {
  return new Promise((read, reject) => {
    const failed = () => reject('拼音加载失败，暂时不能搜索')
    // Whoever has a list asks for all of it at once: it goes to the reader in one piece.
    if (!asked.length) queueMicrotask(sendAsked)
    asked.push({ text, read, failed })
  })
}

function sendAsked(): void {
  reader ??= startReader()
  reader.postMessage(asked.map(({ text }) => text))
  underWay.push(asked)
  asked = []
}

function startReader(): Worker {
  const worker = new Worker(new URL('./initials.worker.ts', import.meta.url), { type: 'module' })
  worker.onmessage = ({ data }: MessageEvent<string[]>) => {
    underWay.shift()?.forEach(({ read }, index) => read(data[index]!))
  }
  worker.onerror = () => {
    reader = undefined
    underWay.splice(0).forEach(readings => readings.forEach(({ failed }) => failed()))
  }
  return worker
}
