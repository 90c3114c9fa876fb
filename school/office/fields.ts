/**
 * The fields of a request, whichever way they came. Pages write lists as repeated keys, `a[]`,
 * comma texts or JSON, and numbers as texts; the operations need not know.
 */
export class Fields {
  readonly #values = new Map<string, unknown>()

  constructor(entries: Iterable<[string, unknown]> = []) {
    for (const [key, value] of entries) {
      const name = key.replace(/\[\d*\]$/, '')
      this.#values.set(name, this.#values.has(name) ? [this.#values.get(name), value].flat() : value)
    }
  }

  has(name: string): boolean {
    return this.#values.has(name)
  }

  /** '' when missing. */
  text(name: string): string {
    return asText(this.#values.get(name))
  }

  number(name: string): number | undefined {
    const text = this.text(name).trim()
    const number = Number(text)
    return text === '' || Number.isNaN(number) ? undefined : number
  }

  flag(name: string): boolean {
    return ['1', 'true'].includes(this.text(name))
  }

  list(name: string): string[] {
    const value = this.#values.get(name)
    const entries = Array.isArray(value) ? value : (jsonList(value) ?? asText(value).split(','))
    return entries.map(entry => asText(entry).trim()).filter(entry => entry !== '')
  }

  /** A record or list, sent as it is or as JSON text; nothing when it can't be read. */
  json<T>(name: string): T | undefined {
    const value = this.#values.get(name)
    return (typeof value === 'string' ? parsed(value) : (value ?? undefined)) as T | undefined
  }

  all(): Record<string, unknown> {
    return Object.fromEntries(this.#values)
  }
}

function asText(value: unknown): string {
  if (value === undefined || value === null) return ''
  if (Array.isArray(value)) return value.map(asText).join(',')
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}

function jsonList(value: unknown): unknown[] | undefined {
  const list = typeof value === 'string' && value.startsWith('[') ? parsed(value) : undefined
  return Array.isArray(list) ? list : undefined
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}
