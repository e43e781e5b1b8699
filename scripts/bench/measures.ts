import type { Browser, BrowserContext, CDPSession, Page } from 'playwright-core'
import { openContext, watchTraffic } from '../../test/e2e/browser'

/** The page to measure, with the selectors that differ between the app and the bare page. */
export interface BenchmarkedPage {
  url: string
  /** Selector of the goods cards on the shown page. */
  card: string
  /** Selector of the heading on the page that a tapped card opens. */
  opened: string
}

export const app: BenchmarkedPage = {
  url: '/pages/index/index',
  card: '.page-layer.is-top :is(.grid .card, .tiles button)',
  opened: '.page-layer.is-top h1',
}

export const barePage: BenchmarkedPage = { url: '/bare/', card: 'main.shown .card', opened: 'main.shown h1' }

const CPU_SLOWDOWN = 4
const slowNetwork = { offline: false, latency: 100, downloadThroughput: 9e6 / 8, uploadThroughput: 9e6 / 8 }

interface Phone {
  page: Page
  context: BrowserContext
  devtools: CDPSession
  waitUntilIdle: (ms?: number) => Promise<void>
}

/** Runs `use` on a signed-in phone with empty caches. */
async function withPhone<Result>(browser: Browser, address: string, use: (phone: Phone) => Promise<Result>): Promise<Result> {
  const context = await openContext(browser, address)
  try {
    const page = await context.newPage()
    const devtools = await context.newCDPSession(page)
    return await use({ page, context, devtools, waitUntilIdle: watchTraffic(page) })
  } finally {
    await context.close()
  }
}

async function slowDown({ devtools }: Phone) {
  await devtools.send('Network.enable')
  await devtools.send('Network.emulateNetworkConditions', slowNetwork)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN })
}

/** Milliseconds from navigation until the first goods are shown with their picture. */
export const timeFirstGoods = (browser: Browser, address: string, { url, card }: BenchmarkedPage) =>
  withPhone(browser, address, async (phone) => {
    await slowDown(phone)
    const { page } = phone
    await page.addInitScript((selector) => {
      const look = () => {
        const picture = document.querySelector(selector)?.querySelector('img')
        // The timeout runs after the frame with the picture has been painted.
        if (picture?.complete && picture.naturalWidth) setTimeout(() => console.debug('first goods', performance.now()))
        else requestAnimationFrame(look)
      }
      requestAnimationFrame(look)
    }, card)
    // The page reports the time through the console: polling it with `evaluate` would run extra scripts there and distort the
    // result.
    const report = page.waitForEvent('console', (message) => message.text().startsWith('first goods'))
    await page.goto(url, { waitUntil: 'commit' })
    return Number((await report).text().split(' ').at(-1))
  })

/** Taps a card. Returns the milliseconds until the frame in which the opened page shows its name. */
async function timePush(page: Page, { card, opened }: BenchmarkedPage, index: number): Promise<number> {
  const goods = page.locator(card).nth(index)
  await goods.scrollIntoViewIfNeeded()
  const painted = goods.evaluate(
    (element, selector) =>
      new Promise<number>((resolve) => {
        const look = (tappedAt: number) => {
          const name = document.querySelector(selector)?.textContent
          if (name && element.textContent?.includes(name)) setTimeout(() => resolve(performance.now() - tappedAt))
          else requestAnimationFrame(() => look(tappedAt))
        }
        element.addEventListener('click', ({ timeStamp }) => requestAnimationFrame(() => look(timeStamp)), { once: true })
      }),
    opened,
  )
  await goods.tap()
  return painted
}

/** Milliseconds that a user looks at the first page before tapping something. */
const VIEWING_TIME = 3000

/**
 * Fills the stack with goods pages, without slowing down the processor. Returns the time of each push in ms, and the heap in MB
 * at the end.
 */
export const fillStack = (browser: Browser, address: string, subject: BenchmarkedPage, pages: number) =>
  withPhone(browser, address, async ({ page, devtools, waitUntilIdle }) => {
    await page.goto(subject.url)
    await waitUntilIdle(VIEWING_TIME)
    const pushes: number[] = []
    while (pushes.length < pages - 1) {
      // Alternate between two cards: a page must not open itself.
      pushes.push(await timePush(page, subject, pushes.length % 2))
      await waitUntilIdle(100)
    }
    await devtools.send('HeapProfiler.collectGarbage')
    const { usedSize } = await devtools.send('Runtime.getHeapUsage')
    return { pushes, heap: usedSize / 1e6 }
  })

const FEED_SIZE = 1000
/** Pixels, and pixels per second, of a fast swipe. */
const SCROLL = { distance: 20_000, speed: 4000 }

/** Scrolls through a long feed on a slowed-down processor. Counts all frames, and those that take longer than 50 ms. */
export const scrollFeed = (browser: Browser, address: string) =>
  withPhone(browser, address, async ({ page, devtools, waitUntilIdle }) => {
    const all = await fetch(`${address}/api/product/list/1/1000`, { method: 'POST' })
    const { data } = (await all.json()) as { data: { data: { id: number }[] } }
    await page.route('**/api/product/list/**', (route) => {
      const start = (Number(route.request().url().split('/').at(-2)) - 1) * 10
      const rows = Array.from({ length: Math.min(10, FEED_SIZE - start) }, (_, at) => {
        const id = start + at + 1
        return { ...data.data[id % data.data.length], id }
      })
      return route.fulfill({ json: { code: 200, data: { data: rows, total: FEED_SIZE } } })
    })
    await page.goto(app.url)
    await waitUntilIdle()
    const scroller = page.locator('.page-layer.is-top .page-scroller')
    const deadline = Date.now() + 60_000
    while ((await page.locator(app.card).count()) < FEED_SIZE) {
      if (Date.now() > deadline) throw new Error('The feed did not load all goods in time.')
      await scroller.evaluate((element) => element.scrollTo(0, element.scrollHeight))
      await page.waitForTimeout(20)
    }
    await scroller.evaluate((element) => element.scrollTo(0, element.scrollHeight / 2))
    await waitUntilIdle()

    await devtools.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN })
    await page.evaluate(() => {
      const counts = Object.assign(window, { counts: { slowFrames: 0, frames: 0 } }).counts
      new PerformanceObserver((list) => (counts.slowFrames += list.getEntries().length)).observe({ type: 'long-animation-frame' })
      const count = () => {
        counts.frames += 1
        requestAnimationFrame(count)
      }
      count()
    })
    const finger = { x: 195, speed: SCROLL.speed, gestureSourceType: 'touch' } as const
    await devtools.send('Input.synthesizeScrollGesture', { ...finger, y: 600, yDistance: -SCROLL.distance })
    await devtools.send('Input.synthesizeScrollGesture', { ...finger, y: 200, yDistance: SCROLL.distance })
    return page.evaluate(() => (window as never as { counts: { slowFrames: number; frames: number } }).counts)
  })
