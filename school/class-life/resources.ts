/*
 * Keeps the files that teachers upload for their lessons, in one list in memory that starts with
 * examples owned by the class teacher. Uploading stores an attachment and puts an entry pointing
 * to it at the front; listing, renaming and deleting reach only entries of the calling account.
 * The list also decides how long an attachment is kept.
 */
import type { Office } from '../office/office'
import { type Call, type Operations, paged, refuse } from '../office/operation'
import { photographOf } from '../office/photographs'
import type { Account } from '../records/types'

interface Resource {
  id: number
  owner: Account
  /**
   * Ties the entry to its stored file; the examples have none.
   */
  attachment?: number
  title: string
  /** Empty where the app's general icon will do. */
  fileImg: string
  fileUrl: string
  createTime: string
}

const firstTitles = ['板书', '课堂练习', '实验步骤', '小组作品', '错题整理', '课前导入', '单元小结']

/** What teachers have put by for their lessons: each sees only their own. */
export class Resources {
  /** Newest first. */
  resources: Resource[] = []

  constructor(private readonly office: Office) {
    // The list is read anew at each question, so it may be replaced as a whole, and a deleted
    // entry no longer holds its file.
    office.attachments.keepWhile(id => this.resources.some(({ attachment }) => attachment === id))
    // Counts down while pushing, so the newest comes first: number 24 gets 10:34 and number 1 gets
    // 10:11.
    for (let number = 24; number > 0; number--) {
      const fileUrl = photographOf(['laboratory-1', 'library-2', 'paintings-2'][number % 3]!)
      this.resources.push({
        id: office.nextId(),
        owner: office.people.classTeacher,
        title: `${firstTitles[number % firstTitles.length]}${number}`,
        fileImg: fileUrl,
        fileUrl,
        createTime: `${office.semesters()[0]!.startTime} 10:${String(number + 10)}:00`,
      })
    }
  }

  #own({ account }: Call, ids: number[]): Resource[] {
    return this.resources.filter(({ id, owner }) => owner === account && ids.includes(id))
  }

  readonly operations: Operations = {
    'api-cmsResource/addCmsResource': ({ account, identity, file }) => {
      if (identity.identity !== 1) refuse('只有老师可以上传资源')
      if (!file) refuse('请选择文件')
      const { id, fileName, fileUrl } = this.office.attachments.add(account, file)
      this.resources.unshift({
        id: this.office.nextId(),
        owner: account,
        attachment: id,
        title: fileName,
        fileImg: file.type.startsWith('image/') ? fileUrl : '',
        fileUrl,
        createTime: this.office.time(),
      })
    },
    'api-cmsResource/selectResourceList': call =>
      paged(
        this.resources.filter(({ owner }) => owner === call.account),
        call,
        20,
      ).records.map(({ id, title, fileImg, fileUrl, createTime }) => ({
        id,
        title,
        fileImg,
        fileUrl,
        createTime,
      })),
    'api-cmsResource/updateResource': call => {
      const [resource] = this.#own(call, [call.fields.number('id') ?? 0])
      if (!resource) refuse('文件不存在')
      // The refusal comes before the assignment, so a blank name leaves the old title in place.
      resource.title = call.fields.text('title').trim() || refuse('请输入文件名称')
    },
    'api-cmsResource/deleteResourceByIds': call => {
      const ids = call.fields.list('ids').map(Number)
      const gone = this.#own(call, ids)
      // Ids that are gone or belong to somebody else are passed over as long as one own entry is
      // left to delete.
      if (!gone.length) refuse(ids.length ? '文件已被删除' : '请选择要删除的文件')
      this.resources = this.resources.filter(resource => !gone.includes(resource))
    },
  }
}
