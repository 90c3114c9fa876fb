import { api, succeeded } from '@/common/api/api'
import type { Id } from '@/common/types'
import { store } from '@/App/store'

/** A dormitory by its name, which lacks the word "宿舍". */
export interface DormItem {
  id: Id
  dormName: string
}

export interface DormSupervisorItem {
  id: Id
  userName: string
}

/** The dormitories of the user's school. */
export async function askDormitories(): Promise<DormItem[]> {
  const data = { schoolId: store.userInfo?.schoolId }
  const answer = await api.getdormnameList<DormItem[] | null>({ data, message: '查询中' })
  if (!succeeded(answer)) throw answer.msg
  return answer.data ?? []
}
