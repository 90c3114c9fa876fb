import { usePage } from '@/platform/screen'

/**
 * For questions that a newer one makes pointless: another tab, another child, a longer search text.
 * Gives a function that hands on a question's answer or failure, or nothing at all when a newer
 * question was asked through it meanwhile or the page was closed.
 *
 *     const latest = useLatest()
 *     const answer = await latest(api.getClassStu<StudentItem[]>({ data: { classId } }))
 *     if (!answer) return
 */
export function useLatest(): <T>(question: Promise<T>) => Promise<T | undefined> {
  const page = usePage()
  let newest = 0

  return async question => {
    const mine = ++newest
    const wanted = () => mine === newest && !page.closed
    try {
      const answer = await question
      return wanted() ? answer : undefined
    } catch (problem) {
      if (wanted()) throw problem
      return undefined
    }
  }
}
