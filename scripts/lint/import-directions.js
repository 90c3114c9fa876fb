import path from 'node:path'
import { eachImport, resolve, root } from './modules.js'

/**
 * What each folder may use besides itself. `base` is what lies directly in src/ (settings, pages); a room is
 * a feature's folder in school/, and `school` what puts the rooms together.
 */
const mayUse = {
  platform: [],
  common: ['platform', 'base'],
  api: ['platform', 'common', 'base'],
  utils: ['platform', 'common', 'api', 'base'],
  App: ['platform', 'common', 'api', 'utils', 'base'],
  components: ['platform', 'common', 'api', 'utils', 'App', 'base'],
  features: ['platform', 'common', 'api', 'utils', 'App', 'components', 'base'],
  pages: ['platform', 'common', 'api', 'utils', 'App', 'components', 'features', 'base'],
  records: ['types'],
  office: ['records', 'types'],
  room: ['records', 'office', 'types'],
  school: ['records', 'office', 'room', 'types'],
}

/** The folder that a file counts to, and in it the room of its feature: of a page the second folder of its route. */
function placeOf(file) {
  const [top, folder = '', inner = ''] = path.relative(root, file).split(path.sep)
  if (top === 'school') return placeInSchool(folder, inner)
  if (top !== 'src') return { layer: 'outside' }
  if (folder.startsWith('pages') && inner) return { layer: 'pages', feature: `${folder}/${inner}` }
  if (folder === 'features') return { layer: 'features', feature: `${folder}/${inner}` }
  if (folder === 'common' && /^(types|agreed)(\.ts)?$/.test(inner)) return { layer: 'common', types: true }
  if (folder === 'common') return { layer: inner === 'api' || inner === 'utils' ? inner : 'common' }
  return { layer: folder in mayUse && folder !== 'pages' ? folder : 'base' }
}

function placeInSchool(folder, inner) {
  if (!inner || folder === 'seed') return { layer: 'school' }
  if (folder === 'records' || folder === 'office') return { layer: folder }
  return { layer: 'room', feature: `school/${folder}` }
}

function complaint(from, to) {
  const allowed = mayUse[from.layer]
  if (!allowed || to.layer === 'outside') return
  if (from.layer === to.layer) {
    return from.feature === to.feature ? undefined : `${from.feature} must not use ${to.feature}`
  }
  if (allowed.includes(to.layer)) return
  if (to.types && allowed.includes('types')) return
  return `${from.feature ?? from.layer} must not use ${to.feature ?? to.layer}`
}

/**
 * Keeps imports pointing downwards, and features apart: platform, common, App, components, features, pages in
 * src/; records, office, rooms, school in school/.
 */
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

    return eachImport(check)
  },
}
