/** The project's import rules as one ESLint rule. Each message says where the imported code belongs. */
import path from 'node:path'

const root = path.resolve(import.meta.dirname, '..')
const aliases = { '@/': 'src/', '~platform/': 'platform/', '~test/': 'test/' }

/** @typedef {{ layer: string, area?: string, isPart?: boolean, isPage?: boolean, folder?: string }} Place */

/**
 * @param {string} file relative to the project root
 * @returns {Place}
 */
function placeOf(file) {
  const [top, second, third, ...rest] = file.split('/')
  if (top !== 'src') return { layer: top }
  if (second === 'pages' || second === 'pagesA') {
    const isPart = rest.includes('parts') || rest[0] === 'parts'
    // An import may leave out the file extension, so everything outside `parts` counts as a page.
    return { layer: 'pages', area: third, isPart, isPage: !isPart }
  }
  return { layer: second in below ? second : 'shell', folder: second === 'components' ? third : undefined }
}

/** The folders of src/components/ in order: each may only import those before it. */
const componentFolders = [
  ...['page', 'popup', 'permission', 'list', 'media', 'form', 'address', 'calendar', 'chart', 'ownShops', 'chat', 'search'],
  ...['goods', 'goodsEditor', 'shortVideos', 'liveRoom', 'pay', 'orders', 'mallConsole', 'shopApplication', 'localConsole', 'map'],
  ...['localShops', 'moments', 'profile', 'settlement', 'shopWindow'],
]

/** Which layers of src/ each layer may import. The shell may import all of them. */
const below = {
  kit: ['kit'],
  core: ['core', 'kit'],
  api: ['api', 'core'],
  components: ['components', 'api', 'core', 'kit'],
  pages: ['pages', 'components', 'api', 'core', 'kit'],
}

const advice = {
  kit: 'The kit knows nothing of Orvane: pass the value as an argument, or move the code to src/core/.',
  core: 'The core stands below the API, the components and the pages: move what it needs to src/core/, or the code up.',
  api: 'An API function goes through src/core/: wrap what it needs of the kit there, or move the code to a page or component.',
  components: 'A shared component knows no page and no shell: hand the value in as a prop, or move the code to src/core/.',
  pages: 'Pages stand below the shell: move what they need to src/core/ or src/components/.',
}

/**
 * @param {Place} from
 * @param {Place} to
 * @param {boolean} isType
 * @returns {string | undefined} why the import is refused
 */
function refuse(from, to, isType) {
  if (from.layer === 'test' || from.layer === 'scripts') return undefined
  const isSource = (/** @type {Place} */ place) => place.layer in below || place.layer === 'shell'
  if (from.layer === 'platform') {
    if (isSource(to) && !isType)
      return 'The local platform takes only types from src/ (`import type`): client and stand-in are two programs.'
    return undefined
  }
  if (!isSource(from)) return undefined
  // Importing single fields, such as the version, is fine.
  if (to.layer === 'package.json') return undefined
  if (!isSource(to)) {
    return `The app runs without ${to.layer}/: move what it needs into src/.`
  }
  if (to.layer === 'pages' && from.layer === 'pages') {
    if (to.isPage) return "A page imports no other page: move what they share to the area's parts/, or to src/components/."
    if (to.area !== from.area)
      return `parts/ belong to their area alone: move what "${from.area}" and "${to.area}" share to src/components/ or src/core/.`
  }
  if (from.folder && to.folder && !isType) {
    const [own, other] = [from.folder, to.folder].map((folder) => componentFolders.indexOf(folder))
    if (own < 0) return `Give "${from.folder}" a place in the list of folders in scripts/importRules.js.`
    if (other > own)
      return `"${to.folder}" stands after "${from.folder}" and builds on it: pass the value as an argument, or move what both need to an earlier folder.`
  }
  if (from.layer === 'shell' || below[from.layer].includes(to.layer)) return undefined
  if (from.layer === 'api' && to.layer === 'kit' && isType) return undefined
  return advice[from.layer]
}

/** @type {import('eslint').Rule.RuleModule} */
export const importRules = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const file = path.relative(root, context.filename)
    // A test may import anything.
    if (file.startsWith('..') || /\.test\.ts$/.test(file)) return {}
    const from = placeOf(file)

    /** @param {any} node @param {any} source @param {boolean} isType */
    const check = (node, source, isType) => {
      const name = source?.value
      if (typeof name !== 'string') return
      const alias = Object.keys(aliases).find((start) => name.startsWith(start))
      if (!alias && !name.startsWith('.')) return
      const target = alias ? aliases[alias] + name.slice(alias.length) : path.relative(root, path.resolve(root, path.dirname(file), name))
      const message = refuse(from, placeOf(target), isType)
      if (message) context.report({ node: source, message })
    }
    /** @param {any} node */
    const isTypeImport = (node) =>
      node.importKind === 'type' ||
      (node.specifiers.length > 0 && node.specifiers.every((/** @type {any} */ part) => part.importKind === 'type'))
    return {
      ImportDeclaration: (node) => check(node, node.source, isTypeImport(node)),
      ExportAllDeclaration: (/** @type {any} */ node) => check(node, node.source, node.exportKind === 'type'),
      ExportNamedDeclaration: (/** @type {any} */ node) => check(node, node.source, node.exportKind === 'type'),
      ImportExpression: (node) => check(node, node.source, false),
      TSImportType: (/** @type {any} */ node) => check(node, node.source, true),
    }
  },
}
