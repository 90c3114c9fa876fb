import dayjs from 'dayjs'
import type { Office } from '../office/office'
import { type Call, type Operations, paged, refuse, refuseReader } from '../office/operation'
import { photographOf } from '../office/photographs'
import type { Identity } from '../records/types'

/** A picture that a teacher has shown to a class, or to the family of one child. */
interface ClassFile {
  id: number
  classId: number
  /** Missing when it is for the whole class. */
  studentId?: number
  /** Missing for those that were there from the first day. */
  attachment?: number
  fileName: string
  fileUrl: string
  createTime: string
}

interface Share {
  studentId?: number | string
  attachmentList?: (number | string)[]
}

const firstDays: [photographs: string, name: string, count: number][] = [
  ['sports', '运动会', 3],
  ['autumn', '秋游', 3],
  ['paintings', '美术课', 2],
  ['library', '阅读课', 2],
  ['garden', '小菜园', 2],
  ['laboratory', '科学实验', 2],
  ['football', '足球赛', 2],
  ['lanterns', '元宵灯会', 2],
  ['lake', '湖边写生', 2],
  ['lunch', '营养午餐', 1],
  ['stage', '文艺汇演', 1],
  ['chess', '围棋社团', 1],
]

const pageOf = (classId: number | undefined) => `/pages_class/teacherClass/attachmentList?classId=${classId}`

/** The files that teachers share with their classes. */
export class ClassFiles {
  /** Newest first; what was shared together, in the order of the choice. */
  files: ClassFile[] = []

  constructor(private readonly office: Office) {
    office.attachments.keepWhile(id => this.files.some(({ attachment }) => attachment === id))
    for (const { classId } of [office.classes.grade3class1, office.classes.kindergarten1]) this.#seed(classId)
  }

  #seed(classId: number): void {
    const photos = firstDays.flatMap(([photographs, name, count], days) =>
      Array.from({ length: count }, (_, at) => ({ photographs, name, days, number: at + 1 })),
    )
    for (const { photographs, name, days, number } of photos) {
      const day = dayjs(this.office.now()).subtract(4 * days + 1, 'day')
      this.files.push({
        id: this.office.nextId(),
        classId,
        fileName: `${name}${number}`,
        fileUrl: photographOf(`${photographs}-${number}`),
        createTime: day.format('YYYY-MM-DD 15:20:00'),
      })
    }
  }

  #mayShare(identity: Identity, classId: number | undefined): boolean {
    return this.office.directory.classesTaughtBy(identity).some(one => one.classId === classId)
  }

  #isIn(identity: Identity, classId: number | undefined): boolean {
    if (identity.identity === 1) return this.#mayShare(identity, classId)
    return (
      identity.classId === classId ||
      this.files.some(file => file.classId === classId && this.#isFor(identity, file))
    )
  }

  /** Families see what is for their child, and what a class was shown while the child was there. */
  #isFor({ identity, id: studentId, classId: own }: Identity, file: ClassFile): boolean {
    if (identity === 1) return true
    if (file.studentId !== undefined) return file.studentId === studentId
    const { classId, createTime } = file
    return classId === own || this.office.directory.studentsIn({ classId, studentId }, createTime).length > 0
  }

  /** Refuses files of classes that somebody does not teach. */
  #own({ identity }: Call, ids: number[]): ClassFile[] {
    const files = this.files.filter(({ id }) => ids.includes(id))
    if (!files.every(({ classId }) => this.#mayShare(identity, classId))) refuse('只能修改自己任教班级的文件')
    return files
  }

  #filesOf({ account }: Call, { studentId, attachmentList = [] }: Share, classId: number): ClassFile[] {
    const { attachments, directory } = this.office
    const child = Number(studentId) || undefined
    if (child && directory.student(child)?.classId !== classId) refuse('这个学生不在这个班级')
    // A phone that has heard no answer sends the same once more.
    const there = this.files
      .filter(file => file.classId === classId && file.studentId === child)
      .map(({ attachment }) => attachment)
    const items = attachments.handedIn({ account }, attachmentList).filter(({ id }) => !there.includes(id))
    const createTime = this.office.time()
    return items.map(({ id: attachment, fileName, fileUrl }) => {
      const id = this.office.nextId()
      return { id, classId, studentId: child, attachment, fileName, fileUrl, createTime }
    })
  }

  /** Each family hears once, of as many files as it will find. */
  #tell({ identity }: Call, shared: ClassFile[], classId: number): void {
    for (const to of this.office.directory.parentsOf({ classId })) {
      const count = shared.filter(file => this.#isFor(to, file)).length
      if (!count) continue
      this.office.messages.send({
        to,
        title: '课堂分享',
        body: `${identity.userName}老师分享了${count}个课堂文件`,
        openPage: pageOf(classId),
      })
    }
  }

  readonly operations: Operations = {
    'api-shareFiles/addShareFiles': call => {
      const { fields, identity } = call
      const classId = fields.number('classId') ?? identity.classId
      if (classId === undefined || !this.#mayShare(identity, classId)) refuse('只能分享给自己任教的班级')
      const shares = fields.json<Share[]>('shareFilesList')
      const filled = Array.isArray(shares) ? shares.filter(share => share.attachmentList?.length) : []
      if (!filled.length) refuse('请选择要分享的文件')
      // All of them or none: whoever is refused sends the same groups again.
      const shared = filled.flatMap(share => this.#filesOf(call, share, classId))
      this.files.unshift(...shared)
      this.#tell(call, shared, classId)
      return '分享成功'
    },
    'api-shareFiles/selShareFilesList': call => {
      const { fields, identity } = call
      const classId = fields.number('classId') ?? identity.classId
      if (!this.#isIn(identity, classId)) {
        refuseReader(call, one => this.#isIn(one, classId), '只能查看自己班级的文件')
      }
      this.office.messages.markRead(identity, { openPage: pageOf(classId) })
      // What is for one child alone goes with it into its next class.
      const files = this.files.filter(
        file => (file.classId === classId || file.studentId === identity.id) && this.#isFor(identity, file),
      )
      return paged(files, call, 20).records
    },
    'api-shareFiles/editShareFilesList': call => {
      const [file] = this.#own(call, [call.fields.number('id') ?? 0])
      if (!file) refuse('文件不存在')
      file.fileName = call.fields.text('fileName').trim() || refuse('请输入文件名称')
    },
    'api-shareFiles/delShareFilesList': call => {
      const ids = call.fields.list('ids').map(Number)
      const gone = this.#own(call, ids)
      if (!gone.length) refuse(ids.length ? '文件已被删除' : '请选择要删除的文件')
      this.files = this.files.filter(file => !gone.includes(file))
    },
  }
}
