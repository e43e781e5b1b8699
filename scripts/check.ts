/** npm run check [-- area …]: layout, ESLint and types, of everything or of the named areas and what they import. */
import { spawn } from 'node:child_process'
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { placesOf, root, sourceFiles } from './areas'

async function passes(script: string, ...args: string[]): Promise<boolean> {
  const child = spawn(process.execPath, [path.join(root, 'node_modules', script), ...args], { cwd: root, stdio: 'inherit' })
  return (await new Promise((resolve) => child.on('close', resolve))) === 0
}

const cache = path.join(root, '.cache')
const areas = process.argv.slice(2)
const places = areas.flatMap((area) => {
  const found = placesOf(area)
  if (found.length) return found
  console.error(
    `No area "${area}". It is a folder below src/pages or src/pagesA, a layer (kit, core, api, components, app, platform, test, scripts) or a path.`,
  )
  process.exit(2)
})

/** The arguments by which the type checker looks at the named areas alone, with what holds in all of them. */
function typesOfPlaces(project: string): string[] {
  const files = ['src/vite-env.d.ts', 'src/app/events.ts', ...sourceFiles(places).map(({ file }) => file)].map((file) =>
    path.join(root, file),
  )
  writeFileSync(project, JSON.stringify({ extends: path.join(root, 'tsconfig.json'), files, include: [] }))
  return ['-p', project]
}

const started = Date.now()
mkdirSync(cache, { recursive: true })
const project = path.join(cache, `check${process.pid}.json`)
const where = places.length ? places : ['.']
const outcomes = await Promise.all([
  passes('prettier/bin/prettier.cjs', '--check', '--log-level=warn', ...where),
  passes(
    'eslint/bin/eslint.js',
    '--max-warnings=0',
    '--cache',
    `--cache-location=${cache}/eslint${areas.join('-').replaceAll('/', '_')}`,
    ...where,
  ),
  passes(
    'vue-tsc/bin/vue-tsc.js',
    '--noEmit',
    ...(places.length ? typesOfPlaces(project) : ['--incremental', '--tsBuildInfoFile', `${cache}/types.tsbuildinfo`]),
  ),
])
rmSync(project, { force: true })
const isFine = outcomes.every(Boolean)
console.log(
  `${isFine ? 'No faults' : 'Faults found'} in ${areas.join(', ') || 'the whole project'} (${((Date.now() - started) / 1000).toFixed(1)} s)`,
)
process.exitCode = isFine ? 0 : 1
