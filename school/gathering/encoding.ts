import { usualAnswerSeparator } from '../../src/common/agreed'
import { questionTypes, type Answer, type Question } from './term'

/** Between the answers that one person gives to one question. */
export const answerSeparator = process.env.VITE_ANSWER_SEPARATOR ?? usualAnswerSeparator

export function takesFiles({ type }: Question): boolean {
  return type === questionTypes.pictures || type === questionTypes.videos
}

/** Ids of the files that an answer names. */
export function fileIds({ value }: Answer): number[] {
  const ids = String(value ?? '')
    .replaceAll(answerSeparator, ',')
    .match(/\d+/g)
  return (ids ?? []).map(Number)
}

/** What somebody answered, each of several answers in a text of its own. */
export function answerTexts({ type, options }: Question, value: Answer['value'] | undefined): string[] {
  if (value === null || value === undefined || value === '') return []
  const pieces = String(value).split(answerSeparator)
  if (type !== questionTypes.single && type !== questionTypes.multiple) return pieces
  return pieces.map(piece =>
    piece
      .split('#')
      .map(index => options?.[Number(index)] ?? '')
      .join('、'),
  )
}
