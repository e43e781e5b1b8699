/** A road through the app: `road('buys a shirt', async (phone) => { … })`. "npm run e2e" runs them all. */
import type { Browser, Page } from 'playwright-core'
import { byText, openContext, watchTraffic, type PhoneOptions } from './browser'

export interface Phone {
  /** For whatever the helpers below lack. */
  page: Page
  /** Types an address. */
  open: (url: string) => Promise<void>
  /** Waits for a text. */
  see: (text: string) => Promise<void>
  tap: (text: string) => Promise<void>
  /** Fills the field with this placeholder. */
  type: (placeholder: string, text: string) => Promise<void>
  /** Path and query in the address bar. */
  address: () => string
  /** Waits until nothing is loading any more. */
  quiet: () => Promise<void>
}

interface RoadOptions extends PhoneOptions {
  /** A platform that no other road uses: its clock can be moved on. */
  isAlone?: boolean
}

export interface Road extends RoadOptions {
  name: string
  /** `later(ms)` moves the platform's clock, where the road is alone. */
  walk: (phone: Phone, later: (ms: number) => void) => Promise<void>
}

export const roads: Road[] = []

export function road(name: string, walk: Road['walk'], options: RoadOptions = {}) {
  roads.push({ name, walk, ...options })
}

const PATIENCE = 10_000

/** A phone with storage of its own. A road with several people opens one for each more. */
export async function openPhone(browser: Browser, address: string, options: PhoneOptions = {}) {
  const context = await openContext(browser, address, options)
  context.setDefaultTimeout(PATIENCE)
  const page = await context.newPage()
  const faults: Error[] = []
  page.on('pageerror', (error) => faults.push(error))
  const quiet = watchTraffic(page)
  const phone: Phone = {
    page,
    quiet,
    open: async (url) => {
      await page.goto(url)
      await quiet()
    },
    see: (text) => byText(page, text).waitFor(),
    tap: async (text) => {
      await byText(page, text).click()
      await quiet()
    },
    type: (placeholder, text) => page.getByPlaceholder(placeholder).filter({ visible: true }).last().fill(text),
    address: () => decodeURIComponent(page.url().slice(address.length)),
  }
  return { phone, faults, close: () => context.close() }
}

/** The app with its platform, on a port of its own. */
export interface Ground {
  address: string
  later: (ms: number) => void
}

/** Walks a road on a phone of its own. A fault of the page that nothing catches fails it. */
export async function walkRoad(browser: Browser, { address, later }: Ground, { walk, ...options }: Road, screenshot: string) {
  const { phone, faults, close } = await openPhone(browser, address, options)
  try {
    await walk(phone, later)
    if (faults.length) throw faults[0]
  } catch (error) {
    await phone.page.screenshot({ path: screenshot }).catch(() => {})
    throw error
  } finally {
    await close()
  }
}
