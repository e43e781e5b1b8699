/**
 * npm test [-- filter …]: runs Vitest. A filter is part of a path, as in Vitest; the name of an area also runs the test that
 * opens each of its pages. Vitest's own options are passed on.
 */
import { spawnSync } from 'node:child_process'
import path from 'node:path'
import { pageAreas, root } from './areas'

const given = process.argv.slice(2)
const areas = given.filter((name) => pageAreas().includes(name))
// "mine" means the folder, not every path that contains these letters.
const filters = given.map((name) => (areas.includes(name) ? `/${name}/` : name))
if (areas.length) filters.push('test/routes/group1')

const { status } = spawnSync(process.execPath, [path.join(root, 'node_modules/vitest/vitest.mjs'), 'run', ...filters], {
  cwd: root,
  stdio: 'inherit',
  env: { ...process.env, ...(areas.length && { ORVANE_AREAS: areas.join() }) },
})
process.exitCode = status ?? 1
