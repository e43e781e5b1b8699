/** npm run routes [-- filter …]: how many routes have a page, and which have none yet, by directory. */
import { existsSync } from 'node:fs'
import path from 'node:path'
import { routes } from '../src/app/routes'
import { root } from './areas'

const filters = process.argv.slice(2)
const paths = routes.map((route) => route.path).filter((route) => filters.every((filter) => route.includes(filter)))
const missing = paths.filter((route) => !existsSync(path.join(root, 'src', `${route}.vue`)))

const byDirectory = new Map<string, string[]>()
for (const route of missing) {
  const directory = route.split('/').slice(0, 2).join('/')
  byDirectory.set(directory, [...(byDirectory.get(directory) ?? []), route.slice(directory.length + 1)])
}
for (const [directory, pages] of byDirectory) console.log(`${directory}/ lacks ${pages.length}\n  ${pages.join('  ')}`)
console.log(`${paths.length - missing.length} of ${paths.length} routes have a page.`)
