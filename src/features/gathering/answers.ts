import type { AttachmentItem, Id } from '@/common/types'
import { type FillItem, type GatherAnswer, questionTypes } from './records'

/** A ticked or unticked option. */
export interface Tick {
  title: string
  select: boolean
}

/**
 * A typed text, the place of the chosen option, the ticks of all options or the files; nothing while there
 * is no answer.
 */
export type SubmitData = Id | Tick[] | AttachmentItem[] | null

/** One answer to a question: some questions take several. */
export interface VlItem {
  options?: string[] | null
  title: string
  submitData: SubmitData
}

/** A question with its answers, as a form holds it. */
export interface FilledItem extends FillItem {
  valueList: VlItem[]
  isdescription: boolean
}

/**
 * Answers travel as texts, with a `joiner` between those that one person gives to one question: the
 * service's `answerSeparator`, or on an older page a character of its own, which also stands for each empty
 * answer.
 */
export const olderJoiner = '*'

export function emptyInstance({ options, title, type }: FillItem): VlItem {
  const isMultiple = Number(type) === questionTypes.multiple
  const submitData = isMultiple ? (options ?? []).map(option => ({ title: option, select: false })) : null
  return { options, title, submitData }
}

/** Whether an answer to a single choice names this option. */
export function isSameOption(data: SubmitData, index: number): boolean {
  return data !== null && Number(data) === index
}

/**
 * By which a question is known wherever it stands: whoever published the form may have changed it since. One
 * that is worded anew is another question.
 */
function namesIn(questions: readonly FillItem[]): (question: FillItem) => string {
  const words = ({ type, title, options, description }: FillItem) =>
    JSON.stringify([Number(type), title, options ?? [], description || null])
  const all = questions.map(words)
  // Those that nobody can tell apart have their place alone.
  return question => {
    const isAlone = all.filter(one => one === words(question)).length === 1
    return words(question) + (isAlone ? '' : question.number)
  }
}

/** Lays answers over the questions to which they were given. */
export function takeOver(questions: FilledItem[], answered: readonly FilledItem[]): FilledItem[] {
  const nameOf = namesIn(questions)
  const given = new Map(answered.map(question => [nameOf(question), question.valueList]))
  return questions.map(question => ({
    ...question,
    valueList: given.get(nameOf(question)) ?? question.valueList,
  }))
}

/** The answers whose question is not among these any more. */
export function leftOver(questions: FilledItem[], answered: readonly FilledItem[]): FilledItem[] {
  const nameOf = namesIn(questions)
  const asked = new Set(questions.map(nameOf))
  const given = new Map(answered.map(question => [nameOf(question), question]))
  return [...given].flatMap(([name, question]) =>
    asked.has(name) || !isAnswered(question) ? [] : [question],
  )
}

const isAnswered = ({ valueList }: FilledItem) =>
  valueList.some(({ submitData }) => partOf(submitData) !== undefined)

/** Whether these answers hold something that none of the others says. */
export function hasNews(answered: readonly FilledItem[], known: readonly FilledItem[]): boolean {
  const wordsOf = ({ title, valueList }: FilledItem) =>
    JSON.stringify([title, ...valueList.map(({ submitData }) => String(partOf(submitData) ?? ''))])
  const said = new Set(known.map(wordsOf))
  return answered.some(question => isAnswered(question) && !said.has(wordsOf(question)))
}

/** What was put in, however the service orders the fields around it. */
const wordsIn = (question?: FilledItem) =>
  JSON.stringify(question?.valueList.map(({ submitData }) => submitData))

/** The questions whose answers are others than before. */
export function changedSince(before: readonly FilledItem[], now: readonly FilledItem[]): FilledItem[] {
  return now.filter((question, index) => wordsIn(question) !== wordsIn(before[index]))
}

/** As it is before anybody has answered. */
export function unanswered<T extends FillItem>(question: T): T & Pick<FilledItem, 'valueList'> {
  return { ...question, valueList: [emptyInstance(question)] }
}

/** Whether anything was put in, even if it was taken out again. */
export function isBegun(question: FilledItem): boolean {
  return wordsIn(question) !== wordsIn(unanswered(question))
}

/** The answers as they travel, or the text of the first thing that is wrong with them. */
export function encodeAnswers(questions: readonly FilledItem[], joiner: string): GatherAnswer[] | string {
  const answers: GatherAnswer[] = []
  for (const question of questions) {
    const wrong = question.valueList.map(instance => problemOf(question, instance)).find(Boolean)
    if (wrong) return wrong
    answers.push({ number: question.number, value: valueOf(question, joiner) })
  }
  return answers
}

/** The questions with what one person has answered; without answers, ready to be filled. */
export function decodeAnswers(
  questions: readonly FillItem[],
  answers: readonly GatherAnswer[] | undefined,
  joiner: string,
): FilledItem[] {
  return questions.map(question => ({
    ...question,
    isdescription: Boolean(question.description),
    valueList: instancesOf(
      question,
      answers?.find(({ number }) => Number(number) === Number(question.number)),
      joiner,
    ),
  }))
}

export function instancesOf(question: FillItem, answer: GatherAnswer | undefined, joiner: string): VlItem[] {
  const value = answer?.value ?? ''
  if (value === '') return [emptyInstance(question)]
  return String(value)
    .split(joiner)
    .map(piece => {
      const instance = emptyInstance(question)
      // Only the older page leaves a place for what was not answered.
      const isUnanswered = piece === '' && joiner === olderJoiner
      return isUnanswered ? instance : { ...instance, submitData: read(question, piece, answer?.attachment) }
    })
}

function read({ type, options }: FillItem, piece: string, files: AttachmentItem[] = []): SubmitData {
  switch (Number(type)) {
    // Where a place is missing, the first one is meant.
    case questionTypes.single:
      return piece || '0'
    case questionTypes.multiple: {
      const chosen = piece.split('#').map(Number)
      return (options ?? []).map((title, index) => ({ title, select: chosen.includes(index) }))
    }
    case questionTypes.pictures:
    case questionTypes.videos:
      return piece.split(',').flatMap(id => files.filter(file => isSameId(file.id, id)))
    default:
      return piece
  }
}

/** Long ids lose their last digits as numbers. */
function isSameId(one: Id, other: Id): boolean {
  const [a, b] = [one, other].map(id =>
    String(id)
      .trim()
      .replace(/^0+(?=\d)/, ''),
  )
  return a === b
}

function valueOf({ type, valueList }: FilledItem, joiner: string): Id | null {
  const parts = valueList.map(({ submitData }) => partOf(submitData))
  const given = parts.filter(part => part !== undefined)
  if (joiner === olderJoiner && given.length) {
    const first = parts.findIndex(part => part !== undefined)
    return joined(parts.slice(first), joiner)
  }
  if (given.length) return joined(given, joiner)
  // A text that was typed and taken out again.
  const typed = Number(type) <= questionTypes.single && valueList.at(-1)?.submitData === ''
  return typed ? '' : null
}

/** One bare place or id goes out as it is. */
function joined(parts: (Id | undefined)[], joiner: string): Id {
  const [only = ''] = parts
  return parts.length === 1 ? only : parts.map(part => part ?? '').join(joiner)
}

function partOf(data: SubmitData): Id | undefined {
  if (!Array.isArray(data)) return data === null || data === '' ? undefined : data
  if (data.some(entry => 'select' in entry)) {
    const ticked = (data as Tick[]).flatMap(({ select }, index) => (select ? [index] : []))
    return ticked.length > 1 ? ticked.join('#') : ticked[0]
  }
  const ids = (data as AttachmentItem[]).map(({ id }) => id)
  return ids.length > 1 ? ids.join(',') : ids[0]
}

function problemOf({ type, title, required }: FilledItem, { submitData }: VlItem): string | undefined {
  if (Number(required) !== 1) return undefined
  const kind = Number(type)
  const isEmpty = partOf(submitData) === undefined
  if (kind === questionTypes.multiple) return isEmpty ? '必填的多选要选择一个或以上选项' : undefined
  if (isEmpty || (typeof submitData === 'string' && !submitData.trim())) return '请填写好带星的选项'
  if (kind === questionTypes.number && /\D/.test(String(submitData)))
    return `标题为${title}的输入框中含有数字以外的字符，请重新输入`
}
