import { numbered, question } from '../../school/gathering/questions'
import { questionTypes } from '../../school/gathering/term'
import type { School } from '../../school/school'
import type { Phone } from '../fixtures'

const folder = '/pages_task/informationGathering'
export const pages = {
  list: `${folder}/collection/collectionlist`,
  form: `${folder}/collection/statisticalResult`,
  olderForm: `${folder}/collection/statisticalResult1`,
  tracking: `${folder}/collection/submitCase`,
  deletion: `${folder}/collection/deleteBatches`,
  export: `${folder}/creation/export`,
}

/** One question of each kind; the first takes several answers. */
export const everyKind = numbered([
  question('同行的家长', { isAdd: 1 }),
  question('联系电话', { type: questionTypes.number }),
  question('是否参加', { type: questionTypes.single, options: ['参加', '不参加'] }),
  question('需要准备', { type: questionTypes.multiple, options: ['午餐', '雨衣', '晕车药'], required: 0 }),
  question('签字的回执', { type: questionTypes.pictures, required: 0 }),
])

export function publishForm(school: School, given: Partial<Parameters<School['terms']['publish']>[0]> = {}) {
  const [publisher] = school.people.classTeacher.identities()
  const { classId } = school.classes.grade3class1
  return school.terms.publish({
    publisher: publisher!,
    name: '科技馆回执',
    toClassIds: [classId],
    contents: everyKind,
    ...given,
  })
}

export async function addPicture(app: Phone, name: string): Promise<void> {
  const chooser = app.page.waitForEvent('filechooser')
  await app.tap('添加图片')
  await app.tap('相册')
  const png =
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='
  await (await chooser).setFiles([{ name, mimeType: 'image/png', buffer: Buffer.from(png, 'base64') }])
}
