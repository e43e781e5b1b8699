/** End-to-end tests through the app: `scenario('buys a shirt', async (phone) => { … })`. "npm run e2e" runs them all. */
import type { Browser, Page } from 'playwright-core'
import { byText, openContext, watchTraffic, type PhoneOptions } from './browser'

export interface Phone {
  /** For everything that the helpers below don't cover. */
  page: Page
  open: (url: string) => Promise<void>
  /** Waits for a text. */
  see: (text: string) => Promise<void>
  tap: (text: string) => Promise<void>
  /** Fills the field with this placeholder. */
  type: (placeholder: string, text: string) => Promise<void>
  /** Path and query in the address bar. */
  address: () => string
  /** Waits until nothing is loading any more. */
  waitUntilIdle: () => Promise<void>
}

interface ScenarioOptions extends PhoneOptions {
  /** Runs with its own platform, whose clock can be moved on. */
  hasOwnPlatform?: boolean
}

export interface Scenario extends ScenarioOptions {
  name: string
  /** `advanceClock(ms)` moves the platform's clock on, which requires `hasOwnPlatform`. */
  run: (phone: Phone, advanceClock: (ms: number) => void) => Promise<void>
}

export const scenarios: Scenario[] = []

export function scenario(name: string, run: Scenario['run'], options: ScenarioOptions = {}) {
  scenarios.push({ name, run, ...options })
}

const TIMEOUT_MS = 10_000

/** A phone with its own storage. A scenario with several people opens one for each of the others. */
export async function openPhone(browser: Browser, address: string, options: PhoneOptions = {}) {
  const context = await openContext(browser, address, options)
  context.setDefaultTimeout(TIMEOUT_MS)
  const page = await context.newPage()
  const errors: Error[] = []
  page.on('pageerror', (error) => errors.push(error))
  const waitUntilIdle = watchTraffic(page)
  const phone: Phone = {
    page,
    waitUntilIdle,
    open: async (url) => {
      await page.goto(url)
      await waitUntilIdle()
    },
    see: (text) => byText(page, text).waitFor(),
    tap: async (text) => {
      await byText(page, text).click()
      await waitUntilIdle()
    },
    type: (placeholder, text) => page.getByPlaceholder(placeholder).filter({ visible: true }).last().fill(text),
    address: () => decodeURIComponent(page.url().slice(address.length)),
  }
  return { phone, errors, close: () => context.close() }
}

/** The app with its platform, on its own port. */
export interface AppServer {
  address: string
  advanceClock: (ms: number) => void
}

/** Runs a scenario on its own phone. Uncaught errors of the page make it fail. */
export async function runScenario(
  browser: Browser,
  { address, advanceClock }: AppServer,
  { run, ...options }: Scenario,
  screenshot: string,
) {
  const { phone, errors, close } = await openPhone(browser, address, options)
  try {
    await run(phone, advanceClock)
    if (errors.length) throw errors[0]
  } catch (error) {
    await phone.page.screenshot({ path: screenshot }).catch(() => {})
    throw error
  } finally {
    await close()
  }
}
