import path from 'node:path'

const root = path.resolve(import.meta.dirname, '../..')

/** What each folder may use of src/ besides itself. `base` is what lies directly in src/ (settings, pages). */
const mayUse = {
  platform: [],
  common: ['platform', 'base'],
  api: ['platform', 'common', 'base'],
  utils: ['platform', 'common', 'api', 'base'],
  App: ['platform', 'common', 'api', 'utils', 'base'],
  components: ['platform', 'common', 'api', 'utils', 'App', 'base'],
  features: ['platform', 'common', 'api', 'utils', 'App', 'components', 'base'],
  pages: ['platform', 'common', 'api', 'utils', 'App', 'components', 'features', 'base'],
  school: ['types'],
}

/** The folder that a file counts to, and in it the room of its feature: of a page the second folder of its route. */
function placeOf(file) {
  const [top, folder = '', inner = ''] = path.relative(root, file).split(path.sep)
  if (top === 'school') return { layer: 'school' }
  if (top !== 'src') return { layer: 'outside' }
  if (folder.startsWith('pages') && inner) return { layer: 'pages', feature: `${folder}/${inner}` }
  if (folder === 'features') return { layer: 'features', feature: `${folder}/${inner}` }
  if (folder === 'common' && /^types(\.ts)?$/.test(inner)) return { layer: 'common', types: true }
  if (folder === 'common') return { layer: inner === 'api' || inner === 'utils' ? inner : 'common' }
  return { layer: folder in mayUse && folder !== 'pages' ? folder : 'base' }
}

function resolve(from, request) {
  const source = request.replace(/\?.*$/, '')
  if (source.startsWith('@/')) return path.join(root, 'src', source.slice(2))
  if (source.startsWith('.')) return path.resolve(path.dirname(from), source)
}

function complaint(from, to) {
  const allowed = mayUse[from.layer]
  if (!allowed || to.layer === 'outside') return
  if (from.layer === to.layer) {
    return from.feature === to.feature ? undefined : `${from.feature} must not use ${to.feature}`
  }
  if (allowed.includes(to.layer)) return
  if (to.types && allowed.includes('types')) return
  return `${from.layer} must not use ${to.layer}`
}

/** Keeps imports pointing downwards (platform, common, App, components, features, pages), and features apart. */
export default {
  meta: { type: 'problem', schema: [], messages: { upwards: '{{complaint}} ("{{source}}").' } },
  create(context) {
    const from = placeOf(context.filename)

    function check({ source }) {
      if (typeof source?.value !== 'string') return
      const target = resolve(context.filename, source.value)
      const found = target && complaint(from, placeOf(target))
      if (found)
        context.report({
          node: source,
          messageId: 'upwards',
          data: { complaint: found, source: source.value },
        })
    }

    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
      TSImportType: check,
    }
  },
}
