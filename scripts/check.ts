/**
 * npm run check [-- area …]: ESLint and types, of everything or of the named areas and what they import.
 * The types of everything are checked in several programs: one program of 500 pages takes three times as long.
 */
import { spawn } from 'node:child_process'
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { pageAreas, placesOf, root, sourceFiles } from './areas'

const PROGRAMS_AT_ONCE = 4
/** Bytes of source that one program takes on, besides what it imports. */
const PROGRAM_SIZE = 700_000

interface Outcome {
  failed: boolean
  output: string
}

function run(script: string, args: string[]): Promise<Outcome> {
  return new Promise((resolve) => {
    const child = spawn(process.execPath, ['--max-old-space-size=2000', path.join(root, 'node_modules', script), ...args], { cwd: root })
    let output = ''
    child.stdout.on('data', (text) => (output += text))
    child.stderr.on('data', (text) => (output += text))
    child.on('close', (code) => resolve({ failed: code !== 0, output }))
  })
}

const lint = (places: string[], fileCount: number): Promise<Outcome> =>
  run('eslint/bin/eslint.js', [...places, '--max-warnings=0', `--concurrency=${fileCount > 500 ? 3 : 'off'}`])

const folder = path.join(root, '.cache/check', String(process.pid))

async function checkTypes(files: string[], name: string): Promise<Outcome> {
  const project = path.join(folder, `${name}.json`)
  const include = ['src/vite-env.d.ts', ...files].map((file) => path.join(root, file))
  writeFileSync(project, JSON.stringify({ extends: path.join(root, 'tsconfig.json'), files: include, include: [] }))
  return run('vue-tsc/bin/vue-tsc.js', ['--noEmit', '--pretty', 'false', '-p', project])
}

/** Puts whole areas together until a program is full. */
function planPrograms(): string[][] {
  const programs: string[][] = [
    sourceFiles(['src/kit', 'src/core', 'src/api', 'src/components', 'src/app', 'src/main.ts', 'platform', 'test', 'scripts', 'vite.config.ts', 'vitest.config.ts']).map(({ file }) => file),
  ]
  let size = Infinity
  for (const area of pageAreas()) {
    const files = sourceFiles(placesOf(area))
    const areaSize = files.reduce((sum, { size }) => sum + size, 0)
    if (size + areaSize > PROGRAM_SIZE) {
      programs.push([])
      size = 0
    }
    programs.at(-1)!.push(...files.map(({ file }) => file))
    size += areaSize
  }
  return programs.filter((files) => files.length)
}

async function checkPrograms(programs: string[][]): Promise<Outcome[]> {
  const outcomes: Outcome[] = []
  const waiting = programs.map((files, index) => ({ files, name: `program${index}` }))
  const work = async () => {
    for (let next = waiting.shift(); next; next = waiting.shift()) outcomes.push(await checkTypes(next.files, next.name))
  }
  await Promise.all(Array.from({ length: PROGRAMS_AT_ONCE }, work))
  return outcomes
}

const areas = process.argv.slice(2)
const places = areas.flatMap((area) => {
  const found = placesOf(area)
  if (found.length) return found
  console.error(`No area "${area}". It is a folder below src/pages or src/pagesA, a layer (kit, core, api, components, app, platform, test, scripts) or a path.`)
  process.exit(2)
})

const started = Date.now()
mkdirSync(folder, { recursive: true })
try {
  const typeFiles = places.length ? [sourceFiles(places).map(({ file }) => file)] : planPrograms()
  const outcomes = await Promise.all([
    lint(places.length ? places : ['.'], typeFiles.flat().length),
    checkPrograms(typeFiles).then((outcomes) => ({
      failed: outcomes.some(({ failed }) => failed),
      // Programs share files, and so their faults.
      output: [...new Set(outcomes.flatMap(({ output }) => output.split('\n')))].join('\n'),
    })),
  ])
  for (const { output } of outcomes) if (output.trim()) console.log(output.trim())
  const failed = outcomes.some((outcome) => outcome.failed)
  console.log(`${failed ? 'Faults found' : 'No faults'} in ${areas.join(', ') || 'the whole project'} (${((Date.now() - started) / 1000).toFixed(1)} s)`)
  process.exitCode = failed ? 1 : 0
} finally {
  rmSync(folder, { recursive: true, force: true })
}
