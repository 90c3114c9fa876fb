import { api, type ApiResponse } from '@/common/api/api'
import { type IntegralApi, studentIntegralApi } from '@/common/api/student-integral-api'

/** Teachers and children have points and a store each: alike but for what stands here. */
export interface PointsSet {
  calls: IntegralApi
  root: '/pages_other/integral' | '/pages_stushop/student'
  staff: boolean
}

export const staffPoints: PointsSet = { calls: api, root: '/pages_other/integral', staff: true }
export const childPoints: PointsSet = {
  calls: studentIntegralApi,
  root: '/pages_stushop/student',
  staff: false,
}

/** For the calls that say in `data` what there is to say: it comes as `msg`, where everybody looks for it. */
export async function spoken<T>(call: Promise<ApiResponse<T>>): Promise<ApiResponse<T>> {
  const answer = await call
  return typeof answer.data === 'string' && answer.data ? { ...answer, msg: answer.data } : answer
}
