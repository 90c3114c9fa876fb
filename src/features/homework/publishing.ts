import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { answerTo, sent } from '@/common/utils/answers'
import { surelyAdded } from '@/common/utils/surely-added'

/** What tells one homework from others, in what is sent and in the teachers' list. */
interface Named {
  taskName?: string
  releaseType?: Id
  course?: string | null
  endTime: string
}

async function newest(): Promise<(Named & { id: Id })[]> {
  const data = { currentPage: 1, pageSize: 10 }
  const call = api.getTeacherReleaseTaskPage<{ rows?: (Named & { id: Id })[] } | null>({
    data,
    method: 'get',
  })
  return (await answerTo(call)).data?.rows ?? []
}

const nameOf = ({ taskName, releaseType, course, endTime }: Named) =>
  [taskName, releaseType, course || '', endTime.slice(0, 16)].join('\n')

/** Gives homework out; settles with its id, if the service tells one. For `useOnce`. */
export function usePublishing() {
  const add = surelyAdded(
    newest,
    ({ id }) => id,
    (row, homework: Named) => nameOf(row) === nameOf(homework),
  )

  return async (data: Named & Record<string, unknown>): Promise<Id | undefined> => {
    const call = add(() => api.createStudentTask<Id>({ data, message: '发布中' }), data)
    const { data: given } = await sent(call)
    const id = typeof given === 'object' ? given?.id : given
    return id === '发布成功' ? undefined : id || undefined
  }
}
