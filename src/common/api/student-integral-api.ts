import { formCalls } from './form-calls'
import { integralCalls } from './integral-calls'

/** Points of children and their store: the calls of `api` for teachers' points, by the same names. */
export const studentIntegralApi = formCalls(integralCalls('api-student/Integral/'))

export type IntegralApi = typeof studentIntegralApi
