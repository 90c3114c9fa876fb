/**
 * By agreement, whatever is called a time, a date, a name or a title travels as a text, and a list of
 * records has no gaps. Where the service sends a number or nothing instead, pages would break as they draw.
 */
const isText = /(time|date|name|title)$/i

export function asAgreed<T>(data: T): T {
  if (typeof data !== 'object' || data === null) return data
  if (Array.isArray(data)) {
    const ofRecords = data.every(entry => typeof entry === 'object')
    return (ofRecords ? data.filter(entry => entry !== null) : data).map(asAgreed) as T
  }
  const fields = data as Record<string, unknown>
  for (const [name, value] of Object.entries(fields)) {
    if (typeof value === 'number' && isText.test(name)) fields[name] = String(value)
    else if (typeof value === 'object') fields[name] = asAgreed(value)
  }
  return data
}

/** In place of an answer that is none. */
export const strange = { code: 0, msg: '服务器返回的内容有误', data: null }

/** The rows that a record holds, for loaders: what is no list there makes the whole answer a strange one. */
export function rowsOf<T>(rows: readonly T[] | null | undefined): readonly T[] {
  if (Array.isArray(rows ?? [])) return rows ?? []
  throw strange.msg
}
