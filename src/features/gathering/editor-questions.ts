import type { Id } from '@/common/types'
import { type FillItem, type OptionTypeItem, questionTypes } from './records'

/** A question as the editor holds it. */
export interface EditorItem extends FillItem {
  /** Keeps its fields on the page while it changes its place. */
  key: number
  /** Under which it may have been answered; a question that loses an option is another one from then on. */
  formerNumber?: Id
  /** How many of its options may have been chosen. */
  formerOptions: number
  options: string[] | null
  /** Its explanation has a field. */
  isdescription: boolean
}

export const noQuestions = '请添加至少一个或一个以上的填表项'

let lastKey = 0

export function editorItems(questions: readonly FillItem[]): EditorItem[] {
  return questions.map(({ number, title, options, required, type, isAdd, description }) => ({
    key: ++lastKey,
    formerNumber: number,
    formerOptions: options?.length ?? 0,
    number,
    title,
    options: options ?? null,
    required,
    type,
    isAdd,
    description,
    isdescription: Boolean(description),
  }))
}

export function newItem({ id, value }: OptionTypeItem, number: number): EditorItem {
  const isChoice = value === 'radio' || value === 'checkbox'
  return {
    key: ++lastKey,
    formerOptions: 0,
    number,
    title: '',
    options: isChoice ? [''] : null,
    required: 1,
    type: id,
    isAdd: 0,
    description: null,
    isdescription: false,
  }
}

/** Answers name a question by its place. */
function numberAgain(items: EditorItem[]): void {
  items.forEach((item, index) => (item.number = index + 1))
}

export function moveItem(items: EditorItem[], from: number, to: number): void {
  items.splice(to, 0, ...items.splice(from, 1))
  numberAgain(items)
}

export function removeItem(items: EditorItem[], index: number): void {
  items.splice(index, 1)
  numberAgain(items)
}

export function removeOption(item: EditorItem, index: number): void {
  item.options?.splice(index, 1)
  if (index < item.formerOptions) item.formerNumber = undefined
}

/** Where a published question is gone, nothing new takes its number: the answers to it would go along. */
export function numberApart(items: readonly EditorItem[], formerCount: number): readonly EditorItem[] {
  const kept = items.filter(({ formerNumber }) => formerNumber !== undefined)
  if (kept.length === formerCount) return items
  let last = formerCount
  return items.map(item => ({ ...item, number: item.formerNumber ?? ++last }))
}

/** The questions as they travel; templates and changes do without the names of their types. */
export function asSent(items: readonly EditorItem[], types?: readonly OptionTypeItem[]) {
  return items.map(({ number, title, options, required, type, isAdd, description }) => ({
    number,
    title: title || null,
    options,
    required,
    ...(types && { typetext: typeName(types, type) }),
    type,
    isAdd,
    description: description || null,
  }))
}

export function typeName(types: readonly OptionTypeItem[], type: Id): string | undefined {
  return types.find(({ id }) => Number(id) === Number(type))?.name
}

const is = (kind: number, { type }: EditorItem) => Number(type) === kind
const hasLess = (count: number, { options }: EditorItem) => options !== null && options.length < count

/** Why the questions can't become a template or take the place of published ones. */
export function problemOfChoices(items: readonly EditorItem[]): string | undefined {
  for (const item of items) {
    if (is(questionTypes.single, item) && hasLess(2, item)) return '单选至少2项'
    if (is(questionTypes.multiple, item) && hasLess(3, item)) return '多选至少3项'
  }
}

/** Why nobody could answer the questions as they are. */
export function problemOfQuestions(items: readonly EditorItem[]): string | undefined {
  for (const [index, item] of items.entries()) {
    const isSingle = is(questionTypes.single, item)
    const isMultiple = is(questionTypes.multiple, item)
    if (!item.title) return `填表项${index + 1}标题不能为空`
    if (!item.title.trim()) return `填表项${index + 1}标题不能为空格`
    if (isSingle && hasLess(2, item)) return '单选选项至少2项'
    if (isMultiple && hasLess(3, item)) return '多选选项至少3项'
    if ((isSingle || isMultiple) && item.options?.some(option => !option))
      return '单选或多选中的选项标题不能为空！'
  }
}
