import type { Office } from '../office/office'
import { type Operations, refuse } from '../office/operation'
import type { ClassLifeRecords, CommentKind } from '../records/class-life'
import { commentPictures } from './pictures'

/** What teachers can say with one tap: the school's comments, and their own. */
export class CommentTypes {
  constructor(
    private readonly office: Office,
    private readonly records: ClassLifeRecords,
  ) {}

  readonly operations: Operations = {
    'api-classroom/getAssessment': ({ fields, identity }) =>
      this.records
        .typesFor(identity)
        .filter(({ assessmentType }) => assessmentType === fields.number('assessmentType')),
    'api-classroom/selAssessmentImg': ({ fields }) =>
      commentPictures(kindOf(fields.number('assessmentType'))).map(assessmentImg => ({ assessmentImg })),
    'api-classroom/addAssessment': ({ fields, identity }) => {
      if (identity.identity !== 1) refuse('只有教师可以设置点评项')
      const assessmentName = fields.text('assessmentName').trim()
      const points = fields.number('assessmentScore') ?? 0
      const assessmentType = kindOf(fields.number('assessmentType'))
      // The phone names the picture by its whole address.
      const assessmentImg = commentPictures(assessmentType).find(path =>
        fields.text('assessmentImg').endsWith(path),
      )
      if (!assessmentName) refuse('请输入名称')
      if ([...assessmentName].length > 10) refuse('名称不能超过10个字符')
      if (!Number.isInteger(points) || points < 1 || points > 10) refuse('分值应为1到10')
      if (!assessmentImg) refuse('请选择图标')

      const made = {
        assessmentName,
        assessmentType,
        assessmentScore: assessmentType ? points : -points,
        assessmentImg,
        createBy: identity.id,
      }
      const { types } = this.records
      if (!fields.has('id')) return void types.push({ id: this.office.nextId(), ...made })
      const known = types.find(({ id }) => id === fields.number('id')) ?? refuse('点评项已被删除')
      if (known.createBy !== identity.id) refuse('只能修改自己创建的点评项')
      types[types.indexOf(known)] = { id: known.id, ...made }
    },
    /** What was given with them stays. */
    'api-classroom/delAssessmentImg': ({ fields, identity }) => {
      const ids = fields.list('personalScoreListInfo').map(Number)
      const { types } = this.records
      const wanted = types.filter(({ id }) => ids.includes(id))
      if (!wanted.length) refuse(ids.length ? '点评项已被删除' : '请选择要删除的点评项')
      if (wanted.some(({ createBy }) => createBy !== identity.id)) refuse('只能删除自己创建的点评项')
      for (const type of wanted) types.splice(types.indexOf(type), 1)
    },
  }
}

const kindOf = (number: number | undefined): CommentKind => (number === 1 ? 1 : 0)
