/*
 * Serves a fixed list of categories, and the question kinds, to the school app's operations. Three
 * of the four operations share one filter, which narrows by place and by owner and adds whether an
 * entry can be deleted. The fourth looks at nothing in the call.
 */
import type { Operations } from '../office/operation'
import type { Identity } from '../records/types'
import { solitaire } from './term'

export interface Category {
  id: number
  name: string
  /** Where templates of it stand. */
  place: 'class' | 'teacher' | 'list'
  /** Whose own it is. */
  createBy?: number
  icon: string
}

const picture = (name: string) => `/schoolApp/images/menu/tile-${name}.svg`

/** What forms and templates are sorted by, and the kinds of questions that a form may have. */
export class Categories {
  readonly categories: Category[] = [
    { id: 1, name: '信息收集', place: 'class', icon: picture('violet-files') },
    { id: 2, name: '活动报名', place: 'class', icon: picture('orange-list-checks') },
    { id: 3, name: '健康安全', place: 'class', icon: picture('orange-first-aid-kit') },
    { id: 4, name: '教务办公', place: 'teacher', icon: picture('blue-clipboard-text') },
    { id: solitaire, name: '接龙', place: 'list', icon: '' },
  ]

  /**
   * An entry without `createBy` falls back to the caller's own id, so the comparison holds and
   * everybody gets it; one with an owner goes to that identity alone. Without `place`, entries of
   * all places pass. The five listed above have no owner, so `deletable` comes out false for each.
   */
  #of({ id }: Identity, place?: Category['place']) {
    return this.categories
      .filter(one => (!place || one.place === place) && (one.createBy ?? id) === id)
      .map(({ id, name, icon, createBy }) => ({
        id,
        name,
        icon,
        createBy,
        deletable: createBy !== undefined,
      }))
  }

  readonly operations: Operations = {
    'api-infoGather/type/tempTypeList': ({ identity }) => this.#of(identity),
    'api-infoGather/type/typeByClass': ({ identity }) => this.#of(identity, 'class'),
    'api-infoGather/type/typeList': ({ identity }) => this.#of(identity, 'teacher'),
    'api-infoGather/type/optionTypeList': () => [
      { id: 1, name: '文本', value: 'text' },
      { id: 2, name: '数字', value: 'number' },
      { id: 3, name: '单选', value: 'radio' },
      { id: 4, name: '多选', value: 'checkbox' },
      { id: 5, name: '图片', value: 'image' },
      { id: 6, name: '视频', value: 'video' },
    ],
  }
}
