/**
 * npm run e2e [-- name …]: builds the app and walks the roads of test/e2e in Chromium. A name is part of
 * a file's name or of a road's. With --built the app in dist/ is taken as it is.
 */
import { mkdirSync, readdirSync, rmSync } from 'node:fs'
import path from 'node:path'
import { build, preview } from 'vite'
import type { PlatformApi } from '../platform/vitePlugin'
import { daytimeZone } from '../test/daytime'
import { freePort, launchBrowser } from '../test/e2e/browser'
import { roads, walkRoad } from '../test/e2e/road'
import { root } from './areas'

const ROADS_AT_ONCE = 4

process.env.TZ = daytimeZone()

const given = process.argv.slice(2)
const isBuilt = given.includes('--built')
const names = given.filter((name) => name !== '--built')

const folder = path.join(root, 'test/e2e')
for (const file of readdirSync(folder).filter((name) => name.endsWith('.e2e.ts'))) {
  const known = roads.length
  await import(path.join(folder, file))
  const isNamed = (road: string) => !names.length || names.some((name) => file.includes(name) || road.includes(name))
  roads.push(...roads.splice(known).filter(({ name }) => isNamed(name)))
}
if (!roads.length) {
  console.error(`No road is named ${names.join(' or ')}.`)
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
  return { address: `http://127.0.0.1:${port}`, later: (ms: number) => platform!.schedule.advance(ms), close: () => server.close() }
}

const shared = await serveApp()
const browser = await launchBrowser()

let passed = 0
let failed = 0
// What a failed road still waits for must not end the others.
process.on('unhandledRejection', (reason) => {
  failed += 1
  console.log(`✗ nobody heard of this: ${reason instanceof Error ? reason.message : reason}`)
})
const waiting = [...roads]
async function walkRoads() {
  for (let road = waiting.shift(); road; road = waiting.shift()) {
    const started = Date.now()
    const screenshot = path.join(shots, `e2e-${road.name.replace(/[^\p{L}\d]+/gu, '-')}.png`)
    const ground = road.isAlone ? await serveApp() : shared
    try {
      await walkRoad(browser, ground, road, screenshot)
      passed += 1
      console.log(`✓ ${road.name} (${Date.now() - started} ms)`)
    } catch (error) {
      failed += 1
      console.log(`✗ ${road.name}\n${error instanceof Error ? error.stack : error}\n  screenshot: ${path.relative(root, screenshot)}`)
    } finally {
      if (road.isAlone) await ground.close()
    }
  }
}

try {
  await Promise.all(Array.from({ length: ROADS_AT_ONCE }, walkRoads))
} finally {
  await browser.close()
  await shared.close()
  if (!isBuilt) rmSync(outDir, { recursive: true, force: true })
}
console.log(`${passed} passed, ${failed} failed`)
process.exit(failed ? 1 : 0)
