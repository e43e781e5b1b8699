import type { Browser, BrowserContext, CDPSession, Page } from 'playwright-core'
import { openContext, watchTraffic } from '../../test/e2e/browser'

/** Where the two pages differ, as far as the measures look. */
export interface Subject {
  url: string
  /** Goods that can be tapped on the shown page. */
  card: string
  /** The name at the head of the page that this opens. */
  opened: string
}

export const app: Subject = {
  url: '/pages/index/index',
  card: '.page-layer.is-top :is(.grid .card, .tiles button)',
  opened: '.page-layer.is-top h1',
}

export const barePage: Subject = { url: '/bare/', card: 'main.shown .card', opened: 'main.shown h1' }

const SLOWER_PROCESSOR = 4
const slowLine = { offline: false, latency: 100, downloadThroughput: 9e6 / 8, uploadThroughput: 9e6 / 8 }

interface Phone {
  page: Page
  context: BrowserContext
  devtools: CDPSession
  quiet: (ms?: number) => Promise<void>
}

/** A signed-in phone with empty caches. */
async function withPhone<Result>(browser: Browser, address: string, use: (phone: Phone) => Promise<Result>): Promise<Result> {
  const context = await openContext(browser, address)
  try {
    const page = await context.newPage()
    const devtools = await context.newCDPSession(page)
    return await use({ page, context, devtools, quiet: watchTraffic(page) })
  } finally {
    await context.close()
  }
}

async function slowDown({ devtools }: Phone) {
  await devtools.send('Network.enable')
  await devtools.send('Network.emulateNetworkConditions', slowLine)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER_PROCESSOR })
}

/** Milliseconds from the address until the first goods stand there with their picture. */
export const timeFirstGoods = (browser: Browser, address: string, { url, card }: Subject) =>
  withPhone(browser, address, async (phone) => {
    await slowDown(phone)
    const { page } = phone
    await page.addInitScript((selector) => {
      const look = () => {
        const picture = document.querySelector(selector)?.querySelector('img')
        // The end of the frame counts that shows it.
        if (picture?.complete && picture.naturalWidth) setTimeout(() => console.debug('first goods', performance.now()))
        else requestAnimationFrame(look)
      }
      requestAnimationFrame(look)
    }, card)
    // The page tells it by itself: who asks has a script of his own run there first.
    const told = page.waitForEvent('console', (message) => message.text().startsWith('first goods'))
    await page.goto(url, { waitUntil: 'commit' })
    return Number((await told).text().split(' ').at(-1))
  })

/** Taps a card. Milliseconds until the frame that shows the name on top of the opened page. */
async function timePush(page: Page, { card, opened }: Subject, index: number): Promise<number> {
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

/** So long a person looks at the first page before tapping something. */
const LOOK_AROUND = 3000

/** Fills the stack with goods pages at full speed: the time of each push, and the heap (MB) at the end. */
export const fillStack = (browser: Browser, address: string, subject: Subject, pages: number) =>
  withPhone(browser, address, async ({ page, devtools, quiet }) => {
    await page.goto(subject.url)
    await quiet(LOOK_AROUND)
    const pushes: number[] = []
    while (pushes.length < pages - 1) {
      // Neighbours in turn: a page must not open itself.
      pushes.push(await timePush(page, subject, pushes.length % 2))
      await quiet(100)
    }
    await devtools.send('HeapProfiler.collectGarbage')
    const { usedSize } = await devtools.send('Runtime.getHeapUsage')
    return { pushes, heap: usedSize / 1e6 }
  })

const FEED_SIZE = 1000
/** Pixels, and pixels a second: a hurried thumb. */
const SCROLL = { distance: 20_000, speed: 4000 }

/** Scrolls through a long feed on the slow processor, and counts the frames that a person sees stumble. */
export const scrollFeed = (browser: Browser, address: string) =>
  withPhone(browser, address, async ({ page, devtools, quiet }) => {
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
    await quiet()
    const scroller = page.locator('.page-layer.is-top .page-scroller')
    const patience = Date.now() + 60_000
    while ((await page.locator(app.card).count()) < FEED_SIZE) {
      if (Date.now() > patience) throw new Error('The feed does not go on.')
      await scroller.evaluate((element) => element.scrollTo(0, element.scrollHeight))
      await page.waitForTimeout(20)
    }
    await scroller.evaluate((element) => element.scrollTo(0, element.scrollHeight / 2))
    await quiet()

    await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER_PROCESSOR })
    await page.evaluate(() => {
      const counts = Object.assign(window, { counts: { stumbles: 0, frames: 0 } }).counts
      new PerformanceObserver((list) => (counts.stumbles += list.getEntries().length)).observe({ type: 'long-animation-frame' })
      const count = () => {
        counts.frames += 1
        requestAnimationFrame(count)
      }
      count()
    })
    const finger = { x: 195, speed: SCROLL.speed, gestureSourceType: 'touch' } as const
    await devtools.send('Input.synthesizeScrollGesture', { ...finger, y: 600, yDistance: -SCROLL.distance })
    await devtools.send('Input.synthesizeScrollGesture', { ...finger, y: 200, yDistance: SCROLL.distance })
    return page.evaluate(() => (window as never as { counts: { stumbles: number; frames: number } }).counts)
  })
