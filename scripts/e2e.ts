/**
 * npm run e2e [-- name …]: builds the app and runs the end-to-end scenarios of test/e2e in Chromium. A name is part of a file name
 * or of a scenario's title. With --built, the app in dist/ is used without a new build.
 */
import { mkdirSync, readdirSync, rmSync } from 'node:fs'
import path from 'node:path'
import { build, preview } from 'vite'
import type { PlatformApi } from '../platform/vitePlugin'
import { daytimeZone } from '../test/daytime'
import { freePort, launchBrowser } from '../test/e2e/browser'
import { scenarios, runScenario, type AppServer, type Scenario } from '../test/e2e/scenario'
import { root } from './areas'

const MAX_PARALLEL_SCENARIOS = 4
/** If more scenarios fail, it is no coincidence. */
const MAX_REPEATED_SCENARIOS = 5

process.env.TZ = daytimeZone()

const given = process.argv.slice(2)
const isBuilt = given.includes('--built')
const names = given.filter((name) => name !== '--built')

const folder = path.join(root, 'test/e2e')
for (const file of readdirSync(folder).filter((name) => name.endsWith('.e2e.ts'))) {
  const known = scenarios.length
  await import(path.join(folder, file))
  const isNamed = (scenario: string) => !names.length || names.some((name) => file.includes(name) || scenario.includes(name))
  scenarios.push(...scenarios.splice(known).filter(({ name }) => isNamed(name)))
}
if (!scenarios.length) {
  console.error(`No scenario matches ${names.join(' or ')}.`)
  process.exit(2)
}

const outDir = path.join(root, isBuilt ? 'dist' : `.cache/e2e-${process.pid}`)
const shots = path.join(root, '.cache/shots')
mkdirSync(shots, { recursive: true })
if (!isBuilt) await build({ root, logLevel: 'warn', build: { outDir, emptyOutDir: true, reportCompressedSize: false } })

async function serveApp() {
  const port = await freePort()
  const server = await preview({ root, logLevel: 'warn', build: { outDir }, preview: { port, strictPort: true, host: '127.0.0.1' } })
  const { platform } = server.config.plugins.find(({ name }) => name === 'local-platform')!.api as PlatformApi
  return { address: `http://127.0.0.1:${port}`, advanceClock: (ms: number) => platform!.schedule.advance(ms), close: () => server.close() }
}

const shared = await serveApp()
const browser = await launchBrowser()

let passed = 0
let rejections = 0
// A promise that a failed scenario left pending may reject later. That must not end the others.
process.on('unhandledRejection', (reason) => {
  rejections += 1
  console.log(`✗ unhandled rejection: ${reason instanceof Error ? reason.message : reason}`)
})

async function passes(scenario: Scenario, appServer: AppServer): Promise<boolean> {
  const started = Date.now()
  const screenshot = path.join(shots, `e2e-${scenario.name.replace(/[^\p{L}\d]+/gu, '-')}.png`)
  try {
    await runScenario(browser, appServer, scenario, screenshot)
    passed += 1
    console.log(`✓ ${scenario.name} (${Date.now() - started} ms)`)
    return true
  } catch (error) {
    console.log(`✗ ${scenario.name}\n${error instanceof Error ? error.stack : error}\n  screenshot: ${path.relative(root, screenshot)}`)
    return false
  }
}

async function passesOnOwnPlatform(scenario: Scenario): Promise<boolean> {
  const appServer = await serveApp()
  try {
    return await passes(scenario, appServer)
  } finally {
    await appServer.close()
  }
}

const waiting = [...scenarios]
const failed: Scenario[] = []
async function runWaiting() {
  for (let scenario = waiting.shift(); scenario; scenario = waiting.shift())
    if (!(await (scenario.hasOwnPlatform ? passesOnOwnPlatform(scenario) : passes(scenario, shared)))) failed.push(scenario)
}

try {
  await Promise.all(Array.from({ length: MAX_PARALLEL_SCENARIOS }, runWaiting))
  // On a busy machine, a scenario can miss a text that is shown for two seconds. So a failed one is repeated, alone.
  if (failed.length && failed.length <= MAX_REPEATED_SCENARIOS) {
    // These rejections come from what the failed scenarios have left pending.
    rejections = 0
    for (const scenario of failed.splice(0)) {
      console.log(`Repeating: ${scenario.name}`)
      if (!(await passesOnOwnPlatform(scenario))) failed.push(scenario)
    }
  }
} finally {
  await browser.close()
  await shared.close()
  if (!isBuilt) rmSync(outDir, { recursive: true, force: true })
}
const failures = failed.length + rejections
console.log(`${passed} passed, ${failures} failed`)
process.exit(failures ? 1 : 0)
