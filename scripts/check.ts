/** npm run check [-- area …]: formatting, ESLint and types of the whole project, or of the named areas and what they import. */
import { spawn } from 'node:child_process'
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { placesOf, root, sourceFiles } from './areas'

const cache = path.join(root, '.cache')
const project = path.join(cache, `check${process.pid}.json`)

async function passes(script: string, ...args: string[]): Promise<boolean> {
  const env = { ...process.env, ...(places.length && { ORVANE_LINT_PROJECT: project }) }
  const child = spawn(process.execPath, [path.join(root, 'node_modules', script), ...args], { cwd: root, stdio: 'inherit', env })
  return (await new Promise((resolve) => child.on('close', resolve))) === 0
}

const areas = process.argv.slice(2)
const places = areas.flatMap((area) => {
  const found = placesOf(area)
  if (found.length) return found
  console.error(
    `Unknown area "${area}". An area is a folder below src/pages or src/pagesA, a layer (kit, core, api, components, app, platform, test, scripts) or a path.`,
  )
  process.exit(2)
})

/** Writes a tsconfig for the named areas and the global type declarations. */
function writeProject() {
  const files = ['src/vite-env.d.ts', 'src/app/events.ts', ...sourceFiles(places).map(({ file }) => file)].map((file) =>
    path.join(root, file),
  )
  writeFileSync(project, JSON.stringify({ extends: path.join(root, 'tsconfig.json'), files, include: [] }))
}

const started = Date.now()
mkdirSync(cache, { recursive: true })
if (places.length) writeProject()
const where = places.length ? places : ['.']
const outcomes = await Promise.all([
  passes('prettier/bin/prettier.cjs', '--check', '--log-level=warn', ...where),
  // No cache: a change in one file can cause an error in another.
  passes('eslint/bin/eslint.js', '--max-warnings=0', ...where),
  passes(
    'vue-tsc/bin/vue-tsc.js',
    '--noEmit',
    ...(places.length ? ['-p', project] : ['--incremental', '--tsBuildInfoFile', `${cache}/types.tsbuildinfo`]),
  ),
])
rmSync(project, { force: true })
const isFine = outcomes.every(Boolean)
console.log(
  `${isFine ? 'No errors' : 'Errors found'} in ${areas.join(', ') || 'the whole project'} (${((Date.now() - started) / 1000).toFixed(1)} s)`,
)
process.exitCode = isFine ? 0 : 1
