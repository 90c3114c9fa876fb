import { Answer, type Call, type Operations, Refusal, refuse } from '../office/operation'

const sides = [
  { root: 'api-Integral/', identity: 1, other: '这里是教师的积分，请先切换身份' },
  { root: 'api-student/Integral/', identity: 2, other: '这里是孩子的积分，请先切换身份' },
]

/** Some pages look for the reason of a refusal in `msg` and some in `data`: it stands in both. */
export const spoken =
  (operation: Operations[string]): Operations[string] =>
  call => {
    try {
      return operation(call)
    } catch (problem) {
      if (problem instanceof Refusal) return new Answer(problem.message, problem.code, problem.message)
      throw problem
    }
  }

/** What teachers and families ask alike, each below a root of their own. */
export function forBoth(operations: Operations): Operations {
  const all = sides.flatMap(({ root, identity, other }) =>
    Object.entries(operations).map(([path, operation]) => {
      const own = (call: Call) => (call.identity.identity === identity ? operation(call) : refuse(other))
      return [root + path, spoken(own)] as const
    }),
  )
  return Object.fromEntries(all)
}

/** A success that the page tells in the service's own words. */
export const told = (text: string) => new Answer(text, 1, text)
