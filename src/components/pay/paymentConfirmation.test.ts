import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { PayOutcome, PayRequest } from '@/kit/native'
import { takeoutOrders } from '~platform/domains/takeout/records/orders'
import { testCaller } from '~platform/testCaller'
import { openPage, type OpenOptions, type Screen } from '~test/page'

const WAITING = '正在确认支付结果'
const LIST = '/pagesA/orderList/index'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  delete window.orvaneShell
})

interface PayApp {
  /** The app's answer and its delay in milliseconds. Without it, the app never answers. */
  answer?: [PayOutcome, number]
  /** When the payment is reported to the platform, in milliseconds. Without it, never. */
  confirmedAt?: number
  /** When the shell reports a late payment, after it has given up with "unknown". */
  reportedLateAt?: number
}

/** Simulates a pay app that reports to the phone and to the platform at different times. */
function simulatePayApp({ platform }: Screen, { answer, confirmedAt, reportedLateAt }: PayApp) {
  const report = testCaller(platform, '')
  const pay = (request: PayRequest, onLateOutcome?: (answer: PayOutcome) => void) => {
    if (confirmedAt !== undefined) setTimeout(() => void report('POST /pay-apps/paid', request), confirmedAt)
    if (reportedLateAt !== undefined) setTimeout(() => onLateOutcome?.('paid'), reportedLateAt)
    return new Promise<PayOutcome>((resolve) => answer && setTimeout(resolve, answer[1], answer[0]))
  }
  window.orvaneShell = { isInstalled: async () => true, pay }
}

async function payFrom(url: string, app: PayApp, { button = '支付', ...options }: OpenOptions & { button?: string } = {}) {
  const screen = await openPage(url, options)
  simulatePayApp(screen, app)
  await screen.tap(button)
  await screen.tap(screen.query('button.pay')!)
  return screen
}

test.each<[string, (OpenOptions & { button?: string })?]>([
  [LIST],
  ['/pagesA/orderDetail/index?ids=1002'],
  [`${LIST}?kind=warehouse`],
  [`${LIST}?kind=dealer`, { as: 'seller' }],
  [
    '/pagesA/takeout/order/index',
    { button: '立即支付', before: ({ platform }) => void Object.assign(platform.db(takeoutOrders).get(3)!, { pay: 'open', status: 1 }) },
  ],
  ['/pagesA/lifeServices/order/index', { button: '立即支付' }],
])('%s reports success only once the server knows of the payment', async (url, options) => {
  const screen = await payFrom(url, { answer: ['paid', 0], confirmedAt: 4000 }, options)
  await screen.wait(3500)
  expect([screen.text().includes(WAITING), screen.toasts()]).toEqual([true, []])
  await screen.wait(2000)
  expect([screen.text().includes(WAITING), screen.toasts()]).toEqual([false, ['支付成功']])
})

test('asks the user not to pay again if the server does not know of the payment yet', async () => {
  const screen = await payFrom(LIST, { answer: ['paid', 0] })
  await screen.wait(9500)
  expect(screen.text()).toContain(WAITING)
  await screen.wait(2000)
  await screen.see('到账前请勿重复支付')
  expect(screen.toasts()).toEqual([])
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['支付成功'])
})

test('asks the buyer of a home service to book an appointment, even before the server knows of the payment', async () => {
  const screen = await payFrom('/pagesA/lifeServices/order/index', { answer: ['paid', 0] }, { button: '立即支付' })
  await screen.wait(12_000)
  await screen.tap('确定')
  await screen.see('服务前请先预约')
})

test.each(['cancelled', 'failed'] as const)(
  'reports success if a pay app says "%s", but the server knows of the payment',
  async (answer) => {
    const screen = await payFrom(LIST, { answer: [answer, 0], confirmedAt: 1500 })
    await screen.wait(2500)
    expect(screen.toasts()).toEqual(['支付成功'])
  },
)

test('asks the server again before believing "cancelled" if the first request hangs', async () => {
  const screen = await payFrom(LIST, { answer: ['cancelled', 500], confirmedAt: 0 })
  screen.hold('/order/list')
  await screen.wait(6000)
  expect(screen.toasts()).toEqual(['支付成功'])
})

test('tells the user that the payment was cancelled, and lets them pay later', async () => {
  const screen = await payFrom(LIST, { answer: ['cancelled', 0] })
  await screen.wait(5000)
  expect(screen.toasts()).toEqual(['用户取消支付'])
  await screen.tap('支付')
  expect(screen.query('button.pay')).not.toBeNull()
})

/** Switches between the page (visible) and another app (hidden). */
function setVisibility(state: DocumentVisibilityState) {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(state)
  document.dispatchEvent(new Event('visibilitychange'))
}

test.each([
  ['has paid', 8000, [], ['支付成功']],
  ['has not paid', undefined, ['如果已经付款，请勿重复支付'], []],
  ['pays later', 22_000, ['如果已经付款，请勿重复支付'], ['支付成功']],
])('does not block a user who leaves the pay app with the system keys and %s', async (_, confirmedAt, texts, toasts) => {
  const screen = await payFrom(LIST, { confirmedAt })
  setVisibility('hidden')
  await screen.wait(5000)
  setVisibility('visible')
  await screen.wait(2500)
  expect(screen.text()).not.toContain(WAITING)
  await screen.wait(13_000)
  for (const text of texts) {
    expect(screen.text()).toContain(text)
    await screen.tap('确定')
    await screen.wait(4000)
  }
  expect([screen.toasts(), screen.query('button.pay')]).toEqual([toasts, null])
})

test.each([
  ['before', 20_000],
  ['after', 40_000],
])('reports a late payment that is made %s the user has answered the warning', async (_, paidAt) => {
  const screen = await payFrom('/pagesA/orderDetail/index?ids=1002', { answer: ['paid', paidAt], confirmedAt: paidAt + 5000 })
  setVisibility('hidden')
  setVisibility('visible')
  await screen.wait(22_000)
  await screen.tap('确定')
  await screen.wait(paidAt)
  expect([screen.toasts(), /^待发货/.test(screen.text().trim())]).toEqual([['支付成功'], true])
})

test.each([0, 5000])('warns the user if the shell gives up after %i ms, and still reports a late payment', async (ms) => {
  const screen = await payFrom(LIST, { answer: ['unknown', ms], confirmedAt: 30_000, reportedLateAt: 30_000 })
  setVisibility('hidden')
  setVisibility('visible')
  await screen.wait(16_000)
  expect(screen.text()).toContain('如果已经付款，请勿重复支付')
  await screen.tap('确定')
  await screen.wait(20_000)
  expect(screen.toasts()).toEqual(['支付成功'])
})

test('reports success only once if the pay app answers after the server', async () => {
  const screen = await payFrom(LIST, { answer: ['paid', 40_000], confirmedAt: 8000 })
  setVisibility('hidden')
  setVisibility('visible')
  await screen.wait(50_000)
  expect(screen.toasts()).toEqual(['支付成功'])
})

test('a short look at the page does not end the payment in the pay app', async () => {
  const screen = await payFrom(LIST, { answer: ['paid', 30_000], confirmedAt: 29_000 })
  for (const state of ['hidden', 'visible', 'hidden'] as const) {
    setVisibility(state)
    await screen.wait(1000)
  }
  await screen.wait(25_000)
  expect([screen.text().includes(WAITING), screen.toasts()]).toEqual([false, []])
  await screen.wait(3000)
  expect(screen.toasts()).toEqual(['支付成功'])
})

test.each([
  ['reports success if the latest orders do not include the paid one', [{ id: 1 }], ['支付成功']],
  ['reports no success until the orders of all shops are paid', [{ payStatus: 2 }, { payStatus: 1 }], []],
])('%s', async (_, rows, toasts) => {
  const screen = await payFrom('/pagesA/orderDetail/index?ids=1002', { answer: ['paid', 1000] })
  const { orderNumber } = screen.sent.last('/order/pay')!.body
  screen.reply('/order/list', {
    code: 200,
    rows: rows.map((row, at) => ('payStatus' in row ? { ...row, orderNumber: `${orderNumber}0${at + 1}` } : row)),
  })
  await screen.wait(3000)
  expect(screen.toasts()).toEqual(toasts)
})

test('finds the payment although the first requests fail or hang', async () => {
  const screen = await openPage(LIST)
  simulatePayApp(screen, { answer: ['paid', 0], confirmedAt: 500 })
  await screen.tap('支付')
  screen.fail('/order/list', { once: true })
  screen.hold('/order/list')
  await screen.tap(screen.query('button.pay')!)
  await screen.wait(6000)
  expect(screen.toasts()).toEqual(['支付成功'])
})

test.each([
  ['/pagesA/expenditure/recharge', '恭喜您充值成功'],
  ['/pagesA/expenditure/rechargeLiveGift', '充值成功'],
])('%s reports success only once the balance has risen', async (url, text) => {
  const screen = await openPage(url)
  simulatePayApp(screen, { answer: ['paid', 0], confirmedAt: 4000 })
  await screen.tap('¥50')
  await screen.tap('充值', { near: '充值说明' })
  await screen.tap(screen.query('button.pay')!)
  const showsSuccess = () => [screen.text(), ...screen.toasts()].some((shown) => shown.includes(text))
  await screen.wait(3500)
  expect(showsSuccess()).toBe(false)
  await screen.wait(2000)
  expect(showsSuccess()).toBe(true)
})
