/**
 * npm run look -- /pages/index/index "/pages/commodity/index?ids=5" [options]: opens routes in Chromium as a demo user, saves a
 * screenshot of each and reports what went wrong.
 */
import { mkdirSync } from 'node:fs'
import path from 'node:path'
import { parseArgs } from 'node:util'
import type { Page, Response } from 'playwright-core'
import { createServer } from 'vite'
import type { Account } from '../test/accounts'
import { byText, freePort, launchBrowser, openContext, watchTraffic } from '../test/e2e/browser'
import { root } from './areas'

const { values, positionals: routes } = parseArgs({
  allowPositionals: true,
  options: {
    as: { type: 'string', default: 'buyer' },
    port: { type: 'string', default: '5173' },
    size: { type: 'string', default: '390x844' },
    full: { type: 'boolean', default: false },
    tap: { type: 'string', multiple: true, default: [] },
  },
})
const [width = 0, height = 0] = values.size.split('x').map(Number)
if (!routes.length || !width || !height || !['buyer', 'seller', 'new', 'none'].includes(values.as)) {
  console.error(
    'Usage: npm run look -- /pages/index/index … [--as buyer|seller|new|none] [--tap "text" …] [--full] [--size 390x844] [--port 5173]',
  )
  process.exit(2)
}

const servesApp = (address: string) =>
  fetch(address).then(
    async (reply) => (await reply.text()).includes('<title>Orvane</title>'),
    () => false,
  )

/** Uses the dev server on the given port, or starts one for this run. */
async function findServer() {
  const running = `http://localhost:${values.port}`
  if (await servesApp(running)) return { address: running, close: async () => {} }
  const port = await freePort()
  const server = await createServer({
    root,
    logLevel: 'error',
    cacheDir: '.cache/look',
    server: { port, strictPort: true, host: '127.0.0.1', hmr: false, watch: null },
  })
  await server.listen()
  return { address: `http://127.0.0.1:${port}`, close: () => server.close() }
}

async function describeReply(response: Response): Promise<string | undefined> {
  const request = response.request()
  const { pathname } = new URL(response.url())
  const type = response.headers()['content-type'] ?? ''
  // The server answers an unknown path with the app's start page.
  if (request.resourceType() === 'image' && type.includes('text/html')) return `missing picture: ${pathname}`
  if (type.includes('application/json') && ['fetch', 'xhr'].includes(request.resourceType())) {
    const reply = (await response.json().catch(() => null)) as { code?: number; msg?: string } | null
    if (reply?.code === 404) return `unknown endpoint: ${request.method()} ${pathname}`
    if (reply?.code && ![200, 900].includes(Number(reply.code)))
      return `refused: ${request.method()} ${pathname}: ${reply.code} ${reply.msg ?? ''}`
  }
  return response.status() >= 400 ? `status ${response.status()}: ${request.method()} ${pathname}` : undefined
}

/** Collects what a developer would see in the browser's console and network panel. */
function collectProblems(page: Page) {
  const problems = new Set<string>()
  page.on('pageerror', (error) => problems.add(`uncaught: ${error.stack ?? error}`))
  page.on('console', (message) => {
    const text = message.text()
    const isDuplicate = text.startsWith('Failed to load resource')
    if (!isDuplicate && (message.type() === 'error' || text.startsWith('[Vue warn]'))) problems.add(`console: ${text}`)
  })
  page.on('requestfailed', (request) => {
    const reason = request.failure()?.errorText
    if (reason !== 'net::ERR_ABORTED') problems.add(`failed: ${request.method()} ${request.url()} (${reason})`)
  })
  page.on('response', async (response) => {
    const problem = await describeReply(response).catch(() => undefined)
    if (problem) problems.add(problem)
  })
  return problems
}

/** Pages scroll inside the window, so the window is made high enough to show the whole page. */
async function fitWindowToPage(page: Page) {
  const hidden = await page
    .locator('.page-layer.is-top .page-scroller')
    .evaluate((scroller) => scroller.scrollHeight - scroller.clientHeight)
  if (hidden > 0) await page.setViewportSize({ width, height: Math.min(height + hidden, 8000) })
}

const folder = path.join(root, '.cache/shots')
mkdirSync(folder, { recursive: true })
const server = await findServer()
const browser = await launchBrowser()
try {
  const context = await openContext(browser, server.address, {
    as: values.as === 'none' ? null : (values.as as Account),
    size: { width, height },
  })
  for (const route of routes) {
    const page = await context.newPage()
    const problems = collectProblems(page)
    const waitUntilIdle = watchTraffic(page)
    await page.goto(route)
    await waitUntilIdle()
    for (const text of values.tap) {
      await byText(page, text)
        .click({ timeout: 5000 })
        .catch(() => {
          problems.add(`nothing to tap: "${text}"`)
          process.exitCode = 1
        })
      await waitUntilIdle()
    }
    if (values.full) {
      await fitWindowToPage(page)
      await waitUntilIdle()
    }
    const file = path.join(folder, `${route.replace(/^\//, '').replace(/[^\p{L}\d]+/gu, '-')}.png`)
    await page.screenshot({ path: file })
    const { pathname, search } = new URL(page.url())
    console.log(path.relative(root, file) + (pathname + search === route ? '' : `  (now at ${pathname}${search})`))
    for (const problem of problems) console.log(`  ${problem}`)
    await page.close()
  }
} finally {
  await browser.close()
  await server.close()
}
