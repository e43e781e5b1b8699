/**
 * Other servers are less tidy than the local platform: they send null for missing values, and numbers as strings. Each page has
 * to show the same with such replies. `ORVANE_AREAS=takeout,house` only opens the pages of these areas.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { routePaths } from '@/app/routes'
import { createPlatform } from '~platform/index'
import type { Account } from './accounts'
import { openPage } from './page'
import { demoNow, recordPages } from './routes/recordPages'

type Change = (key: string, value: unknown) => unknown

const isEmpty = (value: unknown) => value === '' || (Array.isArray(value) && !value.length)
const isNo = (key: string, value: unknown) => /^(is|has)[A-Z]/.test(key) && (value === false || Number(value) === 0)
/** Writes the platform's values differently: null for empty ones, and strings for numbers. */
const rewriteValue: Change = (key, value) => {
  if (key && (isEmpty(value) || isNo(key, value))) return null
  return typeof value === 'number' && !/^(code|data)$/.test(key) ? String(value) : value
}

/** Keeps little more of each record than its id, kind and state. */
const keptFields = /(id|code|status|type|token|data|rows|total)$|^is[A-Z]/i
const strip: Change = (key, value) => (typeof value === 'object' || !key || /^\d+$/.test(key) || keptFields.test(key) ? value : null)

/** Random codes, and the figures of a live room, which change all the time. */
const changingText = /\d{12}|观看$|本场点赞$/

const areas = process.env.ORVANE_AREAS?.split(',')
const withRecords = (['buyer', 'seller'] as const).flatMap((as) => recordPages[as].map((address): [string, Account] => [address, as]))
const others = routePaths.filter((path) => !withRecords.some(([address]) => address.startsWith(`${path}?`)))
const pages = [...withRecords, ...others.map((path): [string, Account] => [path, 'seller'])]
const wanted = pages.filter(([address]) => !areas || areas.some((area) => `/${address}`.includes(`/${area}/`)))

const openWith = (change: Change | undefined, url: string, as?: Account) =>
  openPage(url, {
    as,
    platform: createPlatform({ now: demoNow }),
    before: ({ reply }) =>
      reply('/*', async (_, ask) => {
        const answer = await ask()
        const isJson = answer.headers.get('content-type')?.includes('json')
        return change && isJson ? JSON.parse(await answer.text(), change) : answer
      }),
  })

/**
 * Errors that the app has caught and logged. A mock of `console.warn` would keep every page that has logged something in memory.
 */
let thrown: string[] = []
console.warn = (...logged) => void thrown.push(...logged.filter((reason) => reason instanceof TypeError).map(String))

/** The lines on the page, and the errors it has logged. */
async function read(address: string, as: Account, change?: Change) {
  thrown = []
  const screen = await openWith(change, `/${address}`, as)
  const toasts = screen.toasts()
  return [...screen.text().split('\n'), ...thrown].filter((line) => !changingText.test(line) && !toasts.includes(line))
}

beforeEach(() => void vi.useFakeTimers({ now: demoNow, toFake: ['Date'], shouldAdvanceTime: true }))

test.each(wanted)('%s copes with untidy replies, for the %s', async (address, as) => {
  const usual = await read(address, as)
  const reworded = await read(address, as, rewriteValue)
  expect
    .soft(
      usual.filter((line) => !reworded.includes(line)),
      'missing lines',
    )
    .toEqual([])
  const bare = await read(address, as, strip)
  expect
    .soft(
      bare.filter((line) => !usual.includes(line) && /null|undefined|NaN|TypeError/.test(line)),
      'lines with invalid values',
    )
    .toEqual([])
})

test.each(['/pages/shoppingCart/index', '/pagesA/takeout/store/index?shopId=2'])(
  'a count that arrives as a string still increases by one: %s',
  async (url) => {
    const counts: unknown[] = []
    for (const change of [undefined, rewriteValue]) {
      const screen = await openWith(change, url)
      await screen.tap('增加')
      await screen.tap('增加')
      counts.push(screen.sent.findLast(({ body }) => body?.basketCount)?.body.basketCount)
    }
    expect(counts[0]).toBeGreaterThan(1)
    expect(counts[1]).toBe(counts[0])
  },
)

test.each<[as: Account, page: string, field: string, taps?: string[]]>([
  ['buyer', '/pages/commodity/index?ids=5', 'actualStocks', ['选择', '列表']],
  ['buyer', '/pages/shoppingCart/index', 'basketCount'],
  ['buyer', '/pages/shop/product?shopId=1', 'fans'],
  ['buyer', '/pagesA/warehouse/classify?shopId=901', 'totalStocks'],
  ['seller', '/pagesA/lifeServicesSeller/sale', 'waitIncome'],
  ['seller', '/pagesA/usedCar/store/releaseCarStatus?prodId=37', 'status'],
])('for the %s, a missing value counts as zero: %s, %s', async (as, url, field, taps = []) => {
  const shown: string[][] = []
  for (const none of [0, null]) {
    const screen = await openWith((key, value) => (key === field ? none : value), url, as)
    for (const tap of taps) await screen.tap(tap)
    const buttons = screen.queryAll('button:not(:disabled, [aria-disabled=true])').map(({ textContent }) => textContent!)
    shown.push([screen.text(), ...buttons])
  }
  expect(shown[1]).toEqual(shown[0])
})
