import type { Given, Parameters } from './types'

/** Longer values travel with the entry of the stack, not in the browser's address. */
const longestInAddress = 1500

export function toParameters(given: Given = {}): Parameters {
  const parameters: Parameters = {}
  for (const [name, value] of Object.entries(given)) {
    if (!name || value === undefined || value === null) continue
    parameters[name] = typeof value === 'object' ? JSON.stringify(value) : String(value)
  }
  return parameters
}

export function toHash(route: string, parameters: Parameters): string {
  const parts = Object.entries(parameters)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(value)}`)
    .filter(part => part.length <= longestInAddress)
  return `#/${route}${parts.length ? `?${parts.join('&')}` : ''}`
}

/**
 * Reads an address as other systems write it: parameters joined by "&" or "&&", values with
 * whatever they hold, a lone "%" included.
 */
export function readAddress(address: string): { target: string; parameters: Parameters } {
  const cut = address.indexOf('?')
  const target = cut < 0 ? address : address.slice(0, cut)
  const parameters: Parameters = {}
  for (const part of cut < 0 ? [] : address.slice(cut + 1).split('&')) {
    if (!part) continue
    const equals = part.indexOf('=')
    const name = equals < 0 ? part : part.slice(0, equals)
    if (name) parameters[name] = equals < 0 ? '' : part.slice(equals + 1)
  }
  return { target, parameters }
}

/** Reads what `toHash` wrote, or what somebody typed. */
export function readHash(hash: string): { target: string; parameters: Parameters } {
  const { target, parameters } = readAddress(hash.replace(/^#/, ''))
  const plain = Object.entries(parameters).map(([name, value]) => [decoded(name), decoded(value)])
  return { target, parameters: Object.fromEntries(plain) as Parameters }
}

/** People type addresses too: what is no escape stays as it stands. */
function decoded(text: string): string {
  return text.replace(/(%[\da-f]{2})+/gi, escaped => {
    try {
      return decodeURIComponent(escaped)
    } catch {
      return escaped
    }
  })
}

/** "/a/b" is a route from the root; "b", "./b" and "../c/b" count from the folder of `from`. */
export function resolve(target: string, from: string): string {
  if (target.startsWith('/')) return target.slice(1)
  const folder = from.split('/').slice(0, -1)
  let rest = target.replace(/^\.\//, '')
  while (rest.startsWith('../')) {
    folder.pop()
    rest = rest.slice(3)
  }
  return [...folder, rest].join('/')
}
