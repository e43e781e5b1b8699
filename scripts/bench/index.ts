/**
 * npm run bench: measures the built app in Chromium against a bare Vue page with one list, and fails when the app misses a
 * target. Both are served with gzip.
 */
import { launchBrowser } from '../../test/e2e/browser'
import { app, barePage, fillStack, scrollFeed, timeFirstGoods } from './measures'
import { startServer } from './server'

const STARTS = 7
const FIRST_PUSHES = 5
const STACK = 30

/** Other load on the computer can only add time, so the lower quartile is closest to the app's own time. */
const typical = (times: number[]) => [...times].sort((a, b) => a - b)[Math.floor(times.length / 4)]!

interface Row {
  what: string
  app: number
  bare?: number
  limit: number
  unit: string
}

const server = await startServer()
const browser = await launchBrowser()
const rows: Row[] = []
try {
  const starts: { app: number; bare: number }[] = []
  while (starts.length < STARTS)
    starts.push({
      app: await timeFirstGoods(browser, server.address, app),
      bare: await timeFirstGoods(browser, server.address, barePage),
    })
  const bareStart = typical(starts.map(({ bare }) => bare))
  rows.push({
    what: 'First goods on a slow phone',
    app: typical(starts.map((start) => start.app)),
    bare: bareStart,
    limit: bareStart * 1.3,
    unit: 'ms',
  })

  const full = await fillStack(browser, server.address, app, STACK)
  const bare = await fillStack(browser, server.address, barePage, STACK)
  const firstPushes = [full.pushes[0]!]
  while (firstPushes.length < FIRST_PUSHES) firstPushes.push((await fillStack(browser, server.address, app, 2)).pushes[0]!)
  rows.push({ what: 'First push', app: typical(firstPushes), bare: bare.pushes[0], limit: 100, unit: 'ms' })
  rows.push({ what: 'Further pushes', app: typical(full.pushes), bare: typical(bare.pushes), limit: 100, unit: 'ms' })
  rows.push({ what: `Heap with ${STACK} pages`, app: full.heap, bare: bare.heap, limit: 40, unit: 'MB' })

  const { slowFrames, frames } = await scrollFeed(browser, server.address)
  rows.push({ what: 'Frames over 50 ms, 1,000 goods', app: slowFrames, limit: frames / 100, unit: '' })
} finally {
  await browser.close()
  await server.close()
}

const cell = (value: number | undefined, unit: string) => (value === undefined ? '' : `${Math.round(value)} ${unit}`.trim()).padStart(10)
console.log(`\n${''.padEnd(32)}${['app', 'bare page', 'limit'].map((head) => head.padStart(10)).join('')}`)
for (const { what, unit, ...row } of rows)
  console.log(
    `${what.padEnd(32)}${cell(row.app, unit)}${cell(row.bare, unit)}${cell(row.limit, unit)}  ${row.app > row.limit ? 'missed' : 'ok'}`,
  )
process.exit(rows.some((row) => row.app > row.limit) ? 1 : 0)
