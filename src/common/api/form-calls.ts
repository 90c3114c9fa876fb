import type { Call } from './api'
import { baseRequest, type RequestOptions } from './base-request'
import { agreedBy } from './lists'

/** A catalogue of its own beside `api`, whose names stand there already: the calls to these paths, by their names. */
export function formCalls<Name extends string>(
  paths: Record<Name, string>,
): { readonly [Each in Name]: Call<Each> } {
  const calls = Object.entries<string>(paths).map(([name, path]) => [
    name,
    agreedBy(name, (options: RequestOptions) => baseRequest.formDataRequest(options, path)),
  ])
  return Object.freeze(Object.fromEntries(calls)) as { [Each in Name]: Call<Each> }
}
