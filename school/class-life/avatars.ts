import type { Office } from '../office/office'
import { type Operations, refuse } from '../office/operation'
import type { ClassLifeRecords } from '../records/class-life'
import { ownChild } from './own-child'

const folder = '/schoolApp/images/avatars/'
const names =
  'bear cat dog rabbit panda fox tiger lion koala frog chick penguin pig monkey elephant owl'.split(' ')
const avatars = names.map(name => `${name}.svg`)

/** The pictures that families choose from for their child. The school's own portrait stays as it is. */
export class Avatars {
  constructor(
    private readonly office: Office,
    private readonly records: ClassLifeRecords,
  ) {}

  readonly operations: Operations = {
    'api-avatar/SelAll': () => ({
      httpsURL: folder,
      AvatarList: avatars.map(avatarUrl => ({ avatarUrl })),
    }),
    'api-avatar/editStudentAvatar': call => {
      const avatar = avatars.find(one => one === call.fields.text('avatarUrl')) ?? refuse('请选择头像')
      this.records.avatars.set(ownChild(call, this.office.directory).studentId, folder + avatar)
      return '修改成功'
    },
  }
}
