/**
 * npm test [-- filter …]: Vitest. Filters are parts of paths, as Vitest takes them; the name of an area
 * also opens each of its pages. Vitest's own options pass through.
 */
import { spawnSync } from 'node:child_process'
import path from 'node:path'
import { pageAreas, root } from './areas'

const given = process.argv.slice(2)
const areas = given.filter((name) => pageAreas().includes(name))
// "mine" is the folder, not every path with these letters.
const filters = given.map((name) => (areas.includes(name) ? `/${name}/` : name))
if (areas.length) filters.push('test/routes/group1')

const { status } = spawnSync(process.execPath, [path.join(root, 'node_modules/vitest/vitest.mjs'), 'run', ...filters], {
  cwd: root,
  stdio: 'inherit',
  env: { ...process.env, ...(areas.length && { ORVANE_AREAS: areas.join() }) },
})
process.exitCode = status ?? 1
