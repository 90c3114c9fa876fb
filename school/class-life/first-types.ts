import type { Office } from '../office/office'
import type { CommentKind, CommentType } from '../records/class-life'
import { commentPicture } from './pictures'

type Line = [name: string, score: number, glyph: string]

const praise: Line[] = [
  ['积极发言', 1, 'hand-palm'],
  ['认真听讲', 1, 'ear'],
  ['乐于助人', 2, 'hand-heart'],
  ['团结合作', 2, 'users-three'],
  ['作业优秀', 2, 'notebook'],
  ['遵守纪律', 1, 'shield-check'],
  ['进步明显', 3, 'trend-up'],
  ['讲究卫生', 1, 'broom'],
  ['勇于尝试', 2, 'rocket-launch'],
]
const improve: Line[] = [
  ['上课走神', -1, 'cloud'],
  ['随意讲话', -1, 'chats-circle'],
  ['忘带学具', -1, 'backpack'],
  ['未交作业', -2, 'file-x'],
  ['上课迟到', -1, 'alarm'],
  ['追逐打闹', -2, 'warning'],
]

const own: Line[] = [
  ['口算小能手', 3, 'lightbulb'],
  ['书写工整', 2, 'pencil-line'],
]

/** What the school gives every teacher, in the order in which they are offered, and what one of them has added. */
export function firstTypes(office: Office): CommentType[] {
  const typesOf = (assessmentType: CommentKind, lines: Line[], createBy?: number) =>
    lines.map(([assessmentName, assessmentScore, glyph]) => ({
      id: office.nextId(),
      assessmentName,
      assessmentType,
      assessmentScore,
      assessmentImg: commentPicture(assessmentType, glyph),
      createBy,
    }))
  const [teacher] = office.people.classTeacher.identities()
  return [...typesOf(1, praise), ...typesOf(0, improve), ...typesOf(1, own, teacher!.id)]
}
