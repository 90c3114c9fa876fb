import type { Office } from '../office/office'
import { refuse, type Call } from '../office/operation'
import type { Identity } from '../records/types'

interface Template {
  id: number
  releaseType: number
  taskName: string
  content: string
  /** Whose own it is; nobody's for those of the whole school. */
  owner?: Identity
  /** A sheet that goes along with it. */
  sheet?: string
}

type Text = [releaseType: number, taskName: string, content: string, own?: boolean, sheet?: string]

const texts: Text[] = [
  [0, '预习新课', '请把新课读三遍，圈出不认识的字词。'],
  [0, '亲子共读二十分钟', '选一本喜欢的书，和爸爸妈妈一起读二十分钟。', true],
  [0, '整理书包', '对照课表，自己整理明天的书包。'],
  [
    1,
    '口算练习一页',
    '完成口算练习一页，写好用时，拍照上传。',
    false,
    '20以内加减：\n8+7=　　15-6=　　9+5=　　13-8=\n',
  ],
  [1, '练字一页', '认真临写一页，注意坐姿和握笔，拍照上传。'],
  [1, '错题订正', '把今天的错题抄一遍并订正，拍照上传。', true],
  [2, '朗读视频', '站直、声音响亮，录一段两分钟以内的朗读视频。'],
  [2, '跳绳一分钟', '录下一分钟跳绳，数一数跳了多少个。'],
  [3, '每周一句', '写一句这周最想说的话。'],
  [3, '读后感', '写下书名和最喜欢的一段，说说为什么。', true],
  [4, '课文背诵', '背诵课文，录音上传。'],
  [4, '英语跟读', '跟读三遍，选最好的一遍录音上传。'],
]

/** What homework is written from. */
export class HomeworkTemplates {
  readonly #templates: Template[]

  constructor(private readonly office: Office) {
    const [owner] = office.people.classTeacher.identities()
    this.#templates = texts.map(([releaseType, taskName, content, own, sheet]) => ({
      id: office.nextId(),
      releaseType,
      taskName,
      content,
      owner: own ? owner : undefined,
      sheet,
    }))
  }

  list(identity: Identity, releaseType: number | undefined) {
    return this.#templates
      .filter(template => template.releaseType === releaseType && isOpenTo(template, identity))
      .map(({ id, taskName, owner }) => ({ id, taskName, isSchoolAll: owner ? 0 : 1 }))
  }

  open({ fields, account, identity }: Call) {
    const template = this.#templates.find(({ id }) => id === fields.number('id'))
    if (!template || !isOpenTo(template, identity)) refuse('模板不存在或已被删除')
    const { taskName, content, releaseType, sheet } = template
    // A copy: whoever renames or deletes it changes nothing for the others.
    const file = sheet && { name: `${taskName}.txt`, type: 'text/plain', bytes: Buffer.from(sheet) }
    const enclosureList = file ? [this.office.attachments.add(account, file)] : []
    return { taskName, content, releaseType, enclosureList }
  }
}

function isOpenTo({ owner }: Template, identity: Identity): boolean {
  return identity.identity === 1 && (!owner || owner.token === identity.token)
}
