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
  /** After so many milliseconds; without it the app never answers. */
  answer?: [PayOutcome, number]
  /** When the pay company tells the platform, which some payments never see. */
  heardAt?: number
  /** When the shell tells of a payment that it has called unknown. */
  toldLateAt?: number
}

/** A pay app that answers the phone and the platform at different times. */
function playPayApp({ platform }: Screen, { answer, heardAt, toldLateAt }: PayApp) {
  const report = testCaller(platform, '')
  const pay = (request: PayRequest, hearLate?: (answer: PayOutcome) => void) => {
    if (heardAt !== undefined) setTimeout(() => void report('POST /pay-apps/paid', request), heardAt)
    if (toldLateAt !== undefined) setTimeout(() => hearLate?.('paid'), toldLateAt)
    return new Promise<PayOutcome>((resolve) => answer && setTimeout(resolve, answer[1], answer[0]))
  }
  window.orvaneShell = { isInstalled: async () => true, pay }
}

async function payFrom(url: string, app: PayApp, { button = '支付', ...options }: OpenOptions & { button?: string } = {}) {
  const screen = await openPage(url, options)
  playPayApp(screen, app)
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
])('%s goes on once the server has heard of the payment, too', async (url, options) => {
  const screen = await payFrom(url, { answer: ['paid', 0], heardAt: 4000 }, options)
  await screen.wait(3500)
  expect([screen.text().includes(WAITING), screen.toasts()]).toEqual([true, []])
  await screen.wait(2000)
  expect([screen.text().includes(WAITING), screen.toasts()]).toEqual([false, ['支付成功']])
})

test('who has paid without the server knowing is asked not to pay again', async () => {
  const screen = await payFrom(LIST, { answer: ['paid', 0] })
  await screen.wait(9500)
  expect(screen.text()).toContain(WAITING)
  await screen.wait(2000)
  await screen.see('到账前请勿重复支付')
  expect(screen.toasts()).toEqual([])
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['支付成功'])
})

test('who has paid for a service at home is told to book it, even before the server knows', async () => {
  const screen = await payFrom('/pagesA/lifeServices/order/index', { answer: ['paid', 0] }, { button: '立即支付' })
  await screen.wait(12_000)
  await screen.tap('确定')
  await screen.see('服务前请先预约')
})

test.each(['cancelled', 'failed'] as const)('some pay apps call a payment %s that has been made', async (answer) => {
  const screen = await payFrom(LIST, { answer: [answer, 0], heardAt: 1500 })
  await screen.wait(2500)
  expect(screen.toasts()).toEqual(['支付成功'])
})

test('a denial is not believed while nobody has asked the server in earnest', async () => {
  const screen = await payFrom(LIST, { answer: ['cancelled', 500], heardAt: 0 })
  screen.hold('/order/list')
  await screen.wait(6000)
  expect(screen.toasts()).toEqual(['支付成功'])
})

test('who has cancelled is told so, and can pay later', async () => {
  const screen = await payFrom(LIST, { answer: ['cancelled', 0] })
  await screen.wait(5000)
  expect(screen.toasts()).toEqual(['用户取消支付'])
  await screen.tap('支付')
  expect(screen.query('button.pay')).not.toBeNull()
})

/** The person looks at the page, or at another app. */
function see(state: DocumentVisibilityState) {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(state)
  document.dispatchEvent(new Event('visibilitychange'))
}

test.each([
  ['has paid', 8000, [], ['支付成功']],
  ['may have paid', undefined, ['如果已经付款，请勿重复支付'], []],
  ['then pays after all', 22_000, ['如果已经付款，请勿重复支付'], ['支付成功']],
])('who leaves the pay app by the keys of the phone and %s is not stuck', async (_, heardAt, texts, toasts) => {
  const screen = await payFrom(LIST, { heardAt })
  see('hidden')
  await screen.wait(5000)
  see('visible')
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
])('who looks in for long, then goes back and pays, hears of it: %s the question is answered', async (_, paidAt) => {
  const screen = await payFrom('/pagesA/orderDetail/index?ids=1002', { answer: ['paid', paidAt], heardAt: paidAt + 5000 })
  see('hidden')
  see('visible')
  await screen.wait(22_000)
  await screen.tap('确定')
  await screen.wait(paidAt)
  expect([screen.toasts(), /^待发货/.test(screen.text().trim())]).toEqual([['支付成功'], true])
})

test.each([0, 5000])('where the shell itself gives up after %i ms, the person is warned, and hears of a late payment', async (ms) => {
  const screen = await payFrom(LIST, { answer: ['unknown', ms], heardAt: 30_000, toldLateAt: 30_000 })
  see('hidden')
  see('visible')
  await screen.wait(16_000)
  expect(screen.text()).toContain('如果已经付款，请勿重复支付')
  await screen.tap('确定')
  await screen.wait(20_000)
  expect(screen.toasts()).toEqual(['支付成功'])
})

test('what the server has told is not told again by a pay app that answers late', async () => {
  const screen = await payFrom(LIST, { answer: ['paid', 40_000], heardAt: 8000 })
  see('hidden')
  see('visible')
  await screen.wait(50_000)
  expect(screen.toasts()).toEqual(['支付成功'])
})

test('who only looks in while the pay app is open goes on to pay', async () => {
  const screen = await payFrom(LIST, { answer: ['paid', 30_000], heardAt: 29_000 })
  for (const state of ['hidden', 'visible', 'hidden'] as const) {
    see(state)
    await screen.wait(1000)
  }
  await screen.wait(25_000)
  expect([screen.text().includes(WAITING), screen.toasts()]).toEqual([false, []])
  await screen.wait(3000)
  expect(screen.toasts()).toEqual(['支付成功'])
})

test.each([
  ['an order that is not among the latest holds nobody up', [{ id: 1 }], ['支付成功']],
  ['of the orders of several shops each has to be paid', [{ payStatus: 2 }, { payStatus: 1 }], []],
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

test('a line that is lost for a while does not lose the payment', async () => {
  const screen = await openPage(LIST)
  playPayApp(screen, { answer: ['paid', 0], heardAt: 500 })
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
])('%s has worked once the balance has risen', async (url, text) => {
  const screen = await openPage(url)
  playPayApp(screen, { answer: ['paid', 0], heardAt: 4000 })
  await screen.tap('¥50')
  await screen.tap('充值', { near: '充值说明' })
  await screen.tap(screen.query('button.pay')!)
  const hasWorked = () => [screen.text(), ...screen.toasts()].some((shown) => shown.includes(text))
  await screen.wait(3500)
  expect(hasWorked()).toBe(false)
  await screen.wait(2000)
  expect(hasWorked()).toBe(true)
})
