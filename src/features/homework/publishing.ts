import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { answerTo } from '@/common/utils/answers'
import { addOnce } from './add-once'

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
  const add = addOnce(newest, (row, wanted: Named) => (nameOf(row) === nameOf(wanted) ? row.id : undefined))

  return async (data: Named & Record<string, unknown>): Promise<Id | undefined> => {
    const { data: id } = await add(data, () => api.createStudentTask<Id>({ data, message: '发布中' }))
    return id === '发布成功' ? undefined : id || undefined
  }
}
