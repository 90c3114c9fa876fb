/*
 * Offers ready-made texts from which a clock-in task can be started. The constructor turns the
 * table of texts into categories and templates with ids from the office, and the three operations
 * then lead from the categories to the templates of one and on to a single template. Nothing
 * changes after construction.
 */
import type { Office } from '../office/office'
import { refuse, type Operations } from '../office/operation'
import type { ClockKind } from './task'

interface Template {
  id: number
  categoryId: number
  title: string
  content: string
  kind: ClockKind
  shared: boolean
}

/**
 * The fourth place may be left out, which means not shared.
 */
type Text = [title: string, content: string, kind: ClockKind, shared?: boolean]

/**
 * The keys are the category titles and also the way back from a category to its texts; their order
 * here is the order in which categories are listed.
 */
const texts: Record<string, Text[]> = {
  阅读打卡: [
    ['每天阅读二十分钟', '选一本喜欢的书，安静地读二十分钟，拍下今天读到的那一页。', 2, true],
    ['大声朗读课文', '站直，声音响亮地读一遍课文，录一段两分钟以内的视频。', 3],
    ['今日好句', '抄下今天读到的最喜欢的一句话。', 5, true],
    ['睡前故事', '和爸爸妈妈一起读一个故事，读完点一下打卡。', 1],
  ],
  学习打卡: [
    ['口算每日一练', '完成一页口算，写好用时，拍照上传。', 2],
    ['每日一诗', '背诵一首古诗，录下背诵的视频。', 3, true],
    ['错题整理', '整理今天的错题，写下错在哪里。', 5],
    ['练字一页', '认真临写一页，注意坐姿和握笔，拍照上传。', 2, true],
  ],
  运动健康: [
    ['一分钟跳绳', '热身后跳一分钟，记下跳了多少个。', 6, true],
    ['户外运动一小时', '到户外走一走、跑一跑，拍一张运动的照片。', 2, true],
    ['仰卧起坐', '一分钟仰卧起坐，记下个数。', 6],
  ],
  生活习惯: [
    ['早睡早起', '晚上九点前睡觉，早上七点前起床，做到了就打卡。', 1],
    ['自己整理书包', '对照课表整理明天的书包，拍照上传。', 2],
    ['今天我做的家务', '写一写今天帮家里做了什么。', 5, true],
  ],
  假期打卡: [
    ['假期作息', '按计划作息，每天打卡。', 1],
    ['假期见闻', '拍下今天最有意思的一件事。', 2, true],
    ['我的小实验', '录下一个小实验，说说你的发现。', 3, true],
  ],
}

const createTime = '2026-08-20 09:00:00'

/** What clock-in tasks are made from, by category. */
export class ClockTemplates {
  readonly categories: { id: number; title: string; createTime: string }[]
  readonly #templates: Template[]

  constructor(office: Office) {
    this.categories = Object.keys(texts).map(title => ({ id: office.nextId(), title, createTime }))
    // Has to come after the categories are set, since each template takes over the id its category
    // has just been given.
    this.#templates = this.categories.flatMap(({ id: categoryId, title: category }) =>
      texts[category]!.map(([title, content, kind, shared = false]) => ({
        id: office.nextId(),
        categoryId,
        title,
        content,
        kind,
        shared,
      })),
    )
  }

  /**
   * A category id that matches nothing gives an empty list, whereas an unknown template id is
   * refused.
   */
  readonly operations: Operations = {
    'api-clock/in/getClassList': () => this.categories,
    'api-clock/in/getClassModelList': ({ fields }) =>
      this.#templates
        .filter(({ categoryId }) => categoryId === fields.number('id'))
        .map(({ id, title, content }) => ({ id, title, content })),
    'api-clock/in/getModelById': ({ fields }) => {
      const template = this.#templates.find(({ id }) => id === fields.number('id')) ?? refuse('模板不存在')
      const { id, title, content, kind, shared } = template
      // Uses the same codes as an opened task does: type is the kind, and see is 2 for shared, 1
      // for not shared.
      return { id, title, content, type: kind, see: shared ? 2 : 1 }
    },
  }
}
