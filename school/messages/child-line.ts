import type { Office } from '../office/office'
import { refuse, type Call, type Operations } from '../office/operation'
import type { Student } from '../records/types'

export interface ChildMessage {
  dialogId: number
  sendTelephone: string
  sendTime: string
  content?: string
  fileUrl?: string
  /** Seconds of a recording. */
  duration?: string
}

/** `typeFlag`; a text has 1. */
const recording = 2

/** What the family writes and says to a child at school. All who are bound to the child hear the same line. */
export class ChildLine {
  readonly #lines = new Map<number, { id: number; messages: ChildMessage[] }>()

  constructor(private readonly office: Office) {
    office.attachments.keepWhile(id =>
      [...this.#lines.values()].some(({ messages }) =>
        messages.some(({ fileUrl = '' }) => attachmentOf(fileUrl) === id),
      ),
    )
  }

  of({ studentId }: Pick<Student, 'studentId'>): ChildMessage[] {
    return this.#line(studentId).messages
  }

  say(
    student: Pick<Student, 'studentId'>,
    sendTelephone: string,
    said: Pick<ChildMessage, 'content' | 'fileUrl' | 'duration'>,
    sendTime = this.office.time(),
  ): void {
    const { id, messages } = this.#line(student.studentId)
    messages.push({ dialogId: id, sendTelephone, sendTime, ...said })
    const family = this.office.directory.parentsOf({ studentId: student.studentId })
    for (const { telephone, userName } of family) {
      if (telephone === sendTelephone) continue
      this.office.push.send(
        { telephone },
        {
          dialogId: id,
          // No dialog of the messages tab is unread by it.
          stat: 1,
          openPage: '/pages/tab/message/message',
          title: `给${userName}的留言`,
          content: said.content ?? '[语音]',
        },
      )
    }
  }

  #line(studentId: number) {
    const line = this.#lines.get(studentId) ?? { id: this.office.nextId(), messages: [] }
    this.#lines.set(studentId, line)
    return line
  }

  #child({ fields, account }: Call): Student {
    const id = fields.number('studentId')
    const children = this.office.directory.childrenOf(account)
    return children.find(({ studentId }) => studentId === id) ?? refuse('只能联系自己的孩子')
  }

  /** Only what the sender has uploaded: an address from elsewhere would play on other phones. */
  #recording(call: Call): Pick<ChildMessage, 'fileUrl' | 'duration'> {
    const id = attachmentOf(call.fields.text('fileUrl')) ?? 0
    const [item] = this.office.attachments.handedIn(call, [id])
    return { fileUrl: item!.fileUrl, duration: item!.remark }
  }

  readonly operations: Operations = {
    'api-cfm/msgList': call => this.of(this.#child(call)),
    'api-cfm/sendMsg': call => {
      const { fields, account } = call
      const child = this.#child(call)
      const content = fields.text('content')
      const isRecording = fields.number('typeFlag') === recording
      if (!isRecording && !content.trim()) refuse('内容不能为空')
      const said: Partial<ChildMessage> = isRecording ? this.#recording(call) : { content }
      // A phone that has heard no answer sends the same recording once more.
      const isThere = said.fileUrl && this.of(child).some(({ fileUrl }) => fileUrl === said.fileUrl)
      if (!isThere) this.say(child, account.telephone, said)
      return this.of(child)
    },
  }
}

function attachmentOf(fileUrl: string): number | undefined {
  const [, id] = /\/files\/(\d+)-/.exec(fileUrl) ?? []
  return id === undefined ? undefined : Number(id)
}
