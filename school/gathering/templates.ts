/*
 * Keeps the templates from which forms are written, in one array for all owners. At the start each
 * member of staff receives a copy of the built-in ones under new ids, and later additions go to
 * the front. Reading, changing and deleting look only among the templates whose owner has the
 * caller's token. Questions pass through the same reader and numbering as those of published
 * forms.
 */
import type { Office } from '../office/office'
import { refuse, type Call, type Operations } from '../office/operation'
import type { Identity } from '../records/types'
import { numbered, question, questionsIn } from './questions'
import { type Question, questionTypes } from './term'

interface Template {
  id: number
  name: string
  description: string
  /** Category. */
  type: number
  contents: Question[]
  owner: Identity
}

/** The first category stands for all forms, as it does in the lists. */
const forms = 1

/**
 * Text is missing here because question() falls back on it when no type is given.
 */
const { number, single, multiple, pictures, videos } = questionTypes

/** With these each of the staff begins. */
const first: (Omit<Template, 'id' | 'contents' | 'owner'> & { contents: Omit<Question, 'number'>[] })[] = [
  {
    name: '外出活动回执',
    description: '请在活动前填写，方便老师安排车辆和分组。',
    type: 2,
    contents: [
      question('是否参加', { type: single, options: ['参加', '不参加'] }),
      question('陪同家长姓名', { required: 0, isAdd: 1, description: '最多两位' }),
      question('紧急联系电话', { type: number }),
      question('签字回执照片', { type: pictures }),
    ],
  },
  {
    name: '健康情况登记',
    description: '信息仅用于班级健康管理，不会公开。',
    type: 3,
    contents: [
      question('今日体温', { description: '单位：℃' }),
      question('是否有以下症状', { type: multiple, options: ['咳嗽', '流鼻涕', '发热', '没有以上症状'] }),
      question('补充说明', { required: 0 }),
    ],
  },
  {
    name: '校服尺码登记',
    description: '',
    type: forms,
    contents: [
      question('身高', { type: number, description: '单位：厘米' }),
      question('夏装尺码', { type: single, options: ['120', '130', '140', '150', '160'] }),
      question('冬装尺码', { type: single, options: ['120', '130', '140', '150', '160'] }),
    ],
  },
  {
    name: '才艺展示报名',
    description: '节目请控制在三分钟以内。',
    type: 2,
    contents: [
      question('节目名称'),
      question('节目类型', { type: single, options: ['唱歌', '舞蹈', '乐器', '朗诵', '其他'] }),
      question('排练视频', { type: videos, required: 0 }),
    ],
  },
]

/** What forms are written from. */
export class FormTemplates {
  /** Newest first. */
  readonly templates: Template[]

  /**
   * Four built-in templates for three members of staff make twelve entries, each with its own id.
   * Numbering makes new question objects, but their options arrays are still shared between
   * owners, so replace contents as a whole instead of changing options in place.
   */
  constructor(private readonly office: Office) {
    const { directory } = office
    this.templates = directory.staff.flatMap(member =>
      first.map(({ contents, ...one }) => ({
        ...one,
        id: office.nextId(),
        owner: directory.teacher(member),
        contents: numbered(contents),
      })),
    )
  }

  #of({ token }: Identity): Template[] {
    return this.templates.filter(({ owner }) => owner.token === token)
  }

  /**
   * Somebody else's template is refused in the same words as one that does not exist, and so is a
   * missing id.
   */
  #find({ identity }: Call, id: number | undefined): Template {
    return this.#of(identity).find(one => one.id === id) ?? refuse('模板不存在或已被删除')
  }

  readonly operations: Operations = {
    'api-infoGather/template/list': ({ fields, identity }) => {
      // No type and type 1 both switch the category filter off. With type 3 only 健康情况登记 is left of
      // the built-in ones.
      const type = fields.number('type') ?? forms
      return this.#of(identity)
        .filter(one => type === forms || one.type === type)
        .filter(one => one.name.includes(fields.text('name')))
        .map(({ id, name, type }) => ({ id, name, type }))
    },
    'api-infoGather/template/info': call => {
      const { id, name, description, type, contents } = this.#find(call, call.fields.number('templateId'))
      return { template: { id, name, description, type }, contents }
    },
    'api-infoGather/template/addTemplate': call => {
      const { identity: owner } = call
      if (owner.identity !== 1) refuse('您没有发布权限')
      // The fields are read before unshift runs, so a refused template is not added, though its id
      // is used up.
      this.templates.unshift({ id: this.office.nextId(), owner, ...written(call) })
    },
    'PUT api-infoGather/template': call => {
      // Neither id nor owner is among what is written, so both stay, as does the place in the
      // array.
      Object.assign(this.#find(call, call.fields.number('id')), written(call))
    },
    'DELETE api-infoGather/template': call => {
      // The search refuses when it finds nothing, so indexOf cannot give -1 here, with which
      // splice would remove the last template of the array.
      this.templates.splice(this.templates.indexOf(this.#find(call, call.fields.number('id'))), 1)
    },
  }
}

/**
 * Numbers sent along with the questions are replaced by their places, counted from 1.
 */
function written({ fields }: Call) {
  return {
    name: fields.text('name').trim() || refuse('请填写标题'),
    description: fields.text('description'),
    type: fields.number('type') ?? forms,
    contents: numbered(questionsIn(fields)),
  }
}
