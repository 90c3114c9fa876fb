import { store } from '@/App/store'
import { api, type ApiResponse } from '@/common/api/api'
import type { Id } from '@/common/types'
import { answerTo } from '@/common/utils/answers'

/** A dormitory by its name, which lacks the word "宿舍". */
export interface DormItem {
  id: Id
  dormName: string
}

export interface SupervisedDorm extends DormItem {
  /** Who looks after it. */
  userName?: string | null
}

export interface DormSupervisorItem {
  id: Id
  userName: string
}

/** A few calls of the house say success by 200, and by nothing else. */
export async function by200(call: Promise<ApiResponse>): Promise<ApiResponse> {
  const answer = await call
  return { ...answer, code: Number(Number(answer.code) === 200) }
}

/** The dormitories of the user's school. */
export async function askDormitories(): Promise<DormItem[]> {
  const data = { schoolId: store.userInfo?.schoolId }
  const answer = await answerTo(api.getdormnameList<DormItem[]>({ data, message: '查询中' }))
  return answer.data ?? []
}

export function askSupervisedDorms(): Promise<ApiResponse<SupervisedDorm[]>> {
  const data = { schoolId: store.userInfo?.schoolId }
  return api.getLookUpAmdinToDormName({ data, message: '查询中' })
}
