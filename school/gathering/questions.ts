import { refuse, type Fields } from '../office/operation'
import { type Question, questionTypes } from './term'

/** A question as first records write it; without more it is a required text. */
export function question(title: string, more: Partial<Question> = {}): Omit<Question, 'number'> {
  return {
    title,
    type: questionTypes.text,
    options: null,
    required: 1,
    isAdd: 0,
    description: null,
    ...more,
  }
}

export function numbered(questions: Omit<Question, 'number'>[]): Question[] {
  return questions.map((one, index) => ({ ...one, number: index + 1 }))
}

/** What a phone has sent as questions; refuses what nobody could answer. */
export function questionsIn(fields: Fields): Question[] {
  const given = fields.json<Partial<Question>[]>('contents')
  if (!Array.isArray(given) || !given.length) refuse('请添加至少一个或一个以上的填表项')
  return given.map(({ number, title, type, options, required, isAdd, description }) => {
    const kind = Number(type)
    if (!Object.values<number>(questionTypes).includes(kind)) refuse('填表项的类型无法识别')
    const isChoice = kind === questionTypes.single || kind === questionTypes.multiple
    return {
      number: Number(number),
      title: String(title ?? ''),
      type: kind,
      options: isChoice ? (options ?? []).map(String) : null,
      required: Number(required) === 1 ? 1 : 0,
      isAdd: Number(isAdd) === 1 ? 1 : 0,
      description: description || null,
    }
  })
}

/**
 * Answers name their question by its number and an option by its place. Once there are some, a question
 * may be worded anew and another one may follow, but none may take the place of another.
 */
export function staysApart(former: Question[], questions: Question[]): boolean {
  return former.every((old, index) => {
    const now = questions[index]
    return (
      now?.number === old.number &&
      now.type === old.type &&
      staysAt(titlesOf(former), titlesOf(questions), index) &&
      (old.options ?? []).every((_, place) => staysAt(old.options!, now.options ?? [], place))
    )
  })
}

/** Whether what stands at a place now is not one of the others that stood elsewhere. */
function staysAt(before: string[], after: string[], place: number): boolean {
  const now = after[place]
  return now !== undefined && (now === before[place] || !before.includes(now))
}

const titlesOf = (questions: Question[]) => questions.map(({ title }) => title)
