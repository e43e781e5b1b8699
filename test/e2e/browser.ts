/** Chromium in the size of a phone, for the end-to-end tests and for screenshots. */
import { accessSync, constants } from 'node:fs'
import { createServer } from 'node:net'
import path from 'node:path'
import { chromium, type Browser, type BrowserContext, type Locator, type Page } from 'playwright-core'
import { signInTokens, type Account } from '../accounts'

function findChromium(): string {
  if (process.env.CHROMIUM) return process.env.CHROMIUM
  for (const folder of (process.env.PATH ?? '').split(path.delimiter)) {
    const file = path.join(folder, 'chromium')
    try {
      accessSync(file, constants.X_OK)
      return file
    } catch {
      // Not in this folder.
    }
  }
  throw new Error('Chromium is not on the PATH. Install it, or set CHROMIUM to its path.')
}

export const launchBrowser = (): Promise<Browser> =>
  chromium.launch({
    executablePath: findChromium(),
    args: [
      '--headless',
      '--disable-gpu',
      '--disable-quic',
      '--no-first-run',
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      // A moving test picture in place of a camera, for live streams.
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      // Chromium refuses to start its sandbox as root.
      ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
    ],
  })

export const freePort = () =>
  new Promise<number>((resolve, reject) => {
    const probe = createServer()
    probe.once('error', reject)
    probe.listen(0, '127.0.0.1', () => {
      const { port } = probe.address() as { port: number }
      probe.close(() => resolve(port))
    })
  })

export interface PhoneOptions {
  /** The signed-in account, or null for a guest. */
  as?: Account | null
  size?: { width: number; height: number }
}

/** The app ignores taps on something that has just appeared, because nobody can have aimed at it yet. */
const REACTION_MS = 700

/** Makes every tap wait until a closed page has slid away, and keeps `REACTION_MS` between two taps at the same place. */
function slowDownTaps(page: Page) {
  const locators = Object.getPrototypeOf(page.locator('html')) as Locator & { isSlowedDown?: true }
  if (locators.isSlowedDown) return
  locators.isSlowedDown = true
  const latest = new WeakMap<Page, { time: number; x: number; y: number }>()
  for (const name of ['tap', 'click'] as const) {
    const originalAction = locators[name]
    locators[name] = async function (this: Locator, options) {
      const element = await this.elementHandle(options)
      await this.page().waitForFunction(() => document.querySelectorAll('.page-layer.is-top').length < 2)
      await element?.waitForElementState('stable').catch(() => {})
      const isClosing = await element?.evaluate((shown) => !!shown.closest('[inert]'))
      const box = isClosing ? null : await element?.boundingBox()
      const before = latest.get(this.page())
      // The element belongs to a closing sheet. Its successor may appear where the last tap was.
      const place = box ? { x: box.x + box.width / 2, y: box.y + box.height / 2 } : before
      const isSamePlace = before && Math.hypot(place!.x - before.x, place!.y - before.y) < 40
      if (isSamePlace) await this.page().waitForTimeout(Math.max(0, before.time + REACTION_MS - Date.now()))
      await originalAction.call(this, options)
      if (place) latest.set(this.page(), { ...place, time: Date.now() })
    }
  }
}

/** A phone with its own storage. */
export async function openContext(
  browser: Browser,
  baseURL: string,
  { as = 'buyer', size = { width: 390, height: 844 } }: PhoneOptions = {},
): Promise<BrowserContext> {
  const tokens = as ? await signInTokens((address, init) => fetch(baseURL + address, init), as) : {}
  const localStorage = Object.entries(tokens).map(([name, value]) => ({ name, value }))
  const context = await browser.newContext({
    baseURL,
    viewport: size,
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    locale: 'zh-CN',
    geolocation: { latitude: 30.2741, longitude: 120.1551 },
    permissions: ['geolocation', 'camera', 'microphone'],
    storageState: { cookies: [], origins: [{ origin: new URL(baseURL).origin, localStorage }] },
  })
  context.on('page', slowDownTaps)
  // tsx wraps named functions in a helper, which functions passed to `page.evaluate` would not find.
  await context.addInitScript('globalThis.__name = (named) => named')
  return context
}

/** Returns a function that resolves once nothing has been loading for a moment. */
export function watchTraffic(page: Page) {
  let open = 0
  let changedAt = Date.now()
  const count = (change: number) => () => {
    open += change
    changedAt = Date.now()
  }
  page.on('request', count(1))
  page.on('requestfinished', count(-1))
  page.on('requestfailed', count(-1))
  return async function waitUntilIdle(ms = 350) {
    const end = Date.now() + 15_000
    while (Date.now() < end && (open > 0 || Date.now() - changedAt < ms)) await page.waitForTimeout(50)
  }
}

/** Finds visible text. Covered pages are hidden, and the last match is on top. */
export const byText = (page: Page, text: string) => page.getByText(text).filter({ visible: true }).last()
