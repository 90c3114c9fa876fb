import { randomUUID } from 'node:crypto'
import dayjs from 'dayjs'
import type { Account } from '../records/types'
import type { Ground } from './ground'
import { refuse, type Call, type Operations, type UploadedFile } from './operation'

export interface AttachmentItem {
  id: number
  fileName: string
  fileUrl: string
  /** Seconds of a recording. */
  remark: string
}

interface Stored {
  item: AttachmentItem
  owner: Account
  file: UploadedFile
  /** Stands in the address, so that nobody finds files by counting. */
  key: string
}

/** The app records sound with 96,000 bits a second, always. */
const soundBytesPerSecond = 96_000 / 8

export class Attachments {
  readonly #stored = new Map<number, Stored>()
  readonly #uses: ((id: number) => boolean)[] = []

  constructor(private readonly ground: Ground) {}

  add(owner: Account, file: UploadedFile): AttachmentItem {
    const id = this.ground.nextId()
    const key = randomUUID()
    const seconds = Math.max(1, Math.round(file.bytes.length / soundBytesPerSecond))
    const item = {
      id,
      fileName: file.name,
      fileUrl: `/schoolApp/files/${id}-${key}/${encodeURIComponent(file.name)}`,
      remark: file.type.startsWith('audio/') ? String(seconds) : '',
    }
    this.#stored.set(id, { item, owner, file, key })
    return item
  }

  /** For what is fetched once: the address ends after a day. */
  lend(owner: Account, file: UploadedFile): string {
    const { id, fileUrl } = this.add(owner, file)
    const tomorrow = dayjs(this.ground.now()).add(1, 'day').format('YYYY-MM-DD HH:mm:ss')
    this.ground.at(tomorrow, () => this.#stored.delete(id))
    return fileUrl
  }

  /** The records of ids as a page sent them, in this order; unknown ones are left out. */
  items(ids: (string | number)[]): AttachmentItem[] {
    return ids.flatMap(id => this.#stored.get(Number(id))?.item ?? [])
  }

  /**
   * What somebody hands in, as a record keeps it. Only one's own uploads can be named, and those that the
   * room has opened to the person before: the files of a template, for example.
   */
  handedIn(
    { account }: Pick<Call, 'account'>,
    ids: (string | number)[],
    isOpen: (id: number) => boolean = () => false,
  ): AttachmentItem[] {
    return ids.map(Number).map(id => {
      const stored = this.#stored.get(id)
      return stored && (stored.owner === account || isOpen(id))
        ? stored.item
        : refuse('附件不存在，请重新上传')
    })
  }

  file(id: number): UploadedFile | undefined {
    return this.#stored.get(id)?.file
  }

  /** By the part of the address that nobody can guess. */
  fileAt(address: string): UploadedFile | undefined {
    const stored = this.#stored.get(Number.parseInt(address))
    return stored && address === `${stored.item.id}-${stored.key}` ? stored.file : undefined
  }

  /** A feature whose records hold attachments says which: deleting one from a form must not empty what was handed in before. */
  keepWhile(inUse: (id: number) => boolean): void {
    this.#uses.push(inUse)
  }

  isFrom(account: Account, id: number): boolean {
    return this.#stored.get(id)?.owner === account
  }

  /** Refuses what somebody else has uploaded. */
  own(account: Account, id: number | undefined): Stored {
    const stored = this.#stored.get(id ?? 0) ?? refuse('附件不存在')
    return stored.owner === account ? stored : refuse('只能修改自己上传的附件')
  }

  readonly operations: Operations = {
    'api-public/upload': ({ account, file }) => this.add(account, file ?? refuse('请选择文件')),
    'api-public/delAttachment': ({ account, fields }) => {
      const id = fields.number('id') ?? 0
      // Whoever writes from a template takes its file off his own form only.
      if (!this.#uses.some(inUse => inUse(id))) this.#stored.delete(this.own(account, id).item.id)
    },
    'api-homework/updateAttachementName': ({ account, fields }) => {
      const { item } = this.own(account, fields.number('id'))
      item.fileName = fields.text('fileName').trim() || refuse('名称不能为空')
    },
  }
}
