import path from 'node:path'
import { eachImport, importsOf, moduleAt, resolve, root } from './modules.js'

/** The shortest way along imports from one of the files to the last, both ends within; nothing where none leads there. */
function way(starts, end) {
  const cameFrom = new Map(starts.map(file => [file, undefined]))
  for (const file of cameFrom.keys()) {
    if (file === end) return trail(cameFrom, end)
    for (const next of importsOf(file)) if (!cameFrom.has(next)) cameFrom.set(next, file)
  }
}

function trail(cameFrom, end) {
  const files = []
  for (let file = end; file; file = cameFrom.get(file)) files.unshift(file)
  return files
}

const short = file => path.relative(root, file)

/** Refuses imports that lead back to where they stand, also by way of others, and for types alone. */
export default {
  meta: {
    type: 'problem',
    schema: [],
    messages: { circle: 'This import goes round in a circle: {{circle}}.' },
  },
  create(context) {
    const { filename } = context
    if (!moduleAt(filename) || !way(importsOf(filename), filename)) return {}

    function check({ source }) {
      if (typeof source?.value !== 'string') return
      const place = resolve(filename, source.value)
      const file = place && moduleAt(place)
      const back = file && way([file], filename)
      if (!back) return
      const circle = [filename, ...back].map(short).join(' → ')
      context.report({ node: source, messageId: 'circle', data: { circle } })
    }

    return eachImport(check)
  },
}
