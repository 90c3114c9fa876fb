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
  const png =
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='
  await app.choosePictures(['添加图片', '相册'], [name], Buffer.from(png, 'base64'))
}

/** A question's card in the editor. */
export const card = (app: Phone, number: number) => app.top.getByLabel(`填表项${number}`, { exact: true })

export async function addQuestion(
  app: Phone,
  kind: string,
  title: string,
  options: string[] = [],
): Promise<void> {
  const number = (await app.top.getByPlaceholder('请输入标题').count()) + 1
  await app.tap('添加填表项')
  await app.tap(app.page.getByRole('menuitem', { name: kind, exact: true }))
  await card(app, number).getByPlaceholder('请输入标题').fill(title)
  for (const [index, option] of options.entries()) {
    if (index) await app.tap(card(app, number).getByText('添加选项'))
    await card(app, number)
      .getByPlaceholder(`选项${index + 1}`)
      .fill(option)
  }
}

export async function addVideo(app: Phone, name: string): Promise<void> {
  const chooser = app.page.waitForEvent('filechooser')
  await app.tap('添加视频')
  await app.tap('相册')
  await (await chooser).setFiles([{ name, mimeType: 'video/mp4', buffer: Buffer.from('video') }])
}
