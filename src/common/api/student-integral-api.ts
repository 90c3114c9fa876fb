import type { Call } from './api'
import { baseRequest, type RequestOptions } from './base-request'
import { type IntegralCall, integralCalls } from './integral-calls'

export type IntegralApi = Readonly<Record<IntegralCall, Call>>

/** Points of children and their store: the calls of `api` for teachers' points, by the same names. */
export const studentIntegralApi = Object.freeze(
  Object.fromEntries(
    Object.entries(integralCalls('api-student/Integral/')).map(([name, path]) => [
      name,
      (options: RequestOptions) => baseRequest.formDataRequest(options, path),
    ]),
  ),
) as IntegralApi
