import type { Office } from '../office/office'
import { refuse, type Operations } from '../office/operation'
import type { Identity } from '../records/types'

/** Register number of the children who were ill when the photographer came. */
const missed = 15

/** The face photos by which the school knows its people. */
export class Portraits {
  readonly #photos = new Set<number>()

  constructor(private readonly office: Office) {
    office.attachments.keepWhile(id => this.#photos.has(id))
    for (const student of office.directory.students) if (student.number === missed) student.image = ''
  }

  #person(personCode: string) {
    const { students, staff } = this.office.directory
    return [...students, ...staff].find(person => person.personCode === personCode)
  }

  readonly operations: Operations = {
    'api-public/faceImage': ({ account, identity, fields, file }) => {
      const person = this.#person(fields.text('person_code')) ?? refuse('没有找到这个人')
      if (!mayPortray(identity, person)) refuse('您不能设置此人的照片')
      if (!file?.type.startsWith('image/')) refuse('请选择图片')
      const { id, fileUrl } = this.office.attachments.add(account, file)
      this.#photos.add(id)
      person.image = fileUrl
    },
  }
}

function mayPortray(identity: Identity, { personCode, schoolId }: { personCode: string; schoolId: number }) {
  return identity.personCode === personCode || (identity.identity === 1 && identity.schoolId === schoolId)
}
