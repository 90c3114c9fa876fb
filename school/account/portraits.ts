import type { Office } from '../office/office'
import { refuse, type Operations } from '../office/operation'
import type { Face, Faces } from '../records/faces'
import type { Identity, StaffMember, Student } from '../records/types'

/** Register number of the children who were ill when the photographer came. */
const missed = 15

/** The face photos by which the school knows its people. */
export class Portraits {
  readonly #photos = new Set<number>()

  constructor(
    private readonly office: Office,
    private readonly faces: Faces,
  ) {
    office.attachments.keepWhile(id => this.#photos.has(id))
    for (const student of office.directory.students) if (student.number === missed) student.image = ''
  }

  /** Whose photo it is, if it is one that the identity may change. */
  #face(personCode: string, identity: Identity): Face {
    const { students, staff } = this.office.directory
    const person = [...students, ...staff].find(one => one.personCode === personCode)
    const other = this.faces.find(personCode)
    const may = person ? this.#mayPortray(identity, person) : other?.mayChange(identity)
    if (may === undefined) refuse('没有找到这个人')
    return may ? (person ?? other!.face) : refuse('您不能设置此人的照片')
  }

  /** Everybody the own face, a teacher those of the led classes, the head the colleagues' too. */
  #mayPortray(identity: Identity, person: Student | StaffMember): boolean {
    const { directory } = this.office
    if (identity.personCode === person.personCode) return true
    if ('studentId' in person) {
      return directory.addressableClasses(identity).some(({ classId }) => classId === person.classId)
    }
    return identity.schoolId === person.schoolId && directory.holdsPost(identity, 'head')
  }

  readonly operations: Operations = {
    'api-public/faceImage': ({ account, identity, fields, file }) => {
      const person = this.#face(fields.text('person_code'), identity)
      if (!file?.type.startsWith('image/')) refuse('请选择图片')
      const { id, fileUrl } = this.office.attachments.add(account, file)
      this.#photos.add(id)
      person.image = fileUrl
    },
  }
}
