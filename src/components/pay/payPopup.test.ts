import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { listPayWays, payByAlipay, payByBalance, payByWechat } from '@/api/pay'
import { getUserBalance } from '@/api/user'
import { clearFeedback } from '@/kit/feedback'
import { mount } from '../../../test/mountComponent'
import PayPopup from './PayPopup.vue'

vi.mock('@/api/pay')
vi.mock('@/api/user')
vi.mock('./paymentConfirmation', () => ({ createPaymentPoll: () => async () => undefined }))

const ways = [
  { id: 3, name: '余额' },
  { id: 2, name: '支付宝' },
  { id: 1, name: '微信支付' },
]
const nativePay = vi.fn()
const toastText = () => document.querySelector('.kit-toast')?.textContent
const nextTask = () => new Promise((resolve) => setTimeout(resolve))

beforeEach(() => {
  vi.resetAllMocks()
  vi.mocked(listPayWays).mockResolvedValue({ data: ways })
  vi.mocked(getUserBalance).mockResolvedValue({ data: { number: 12.5 } })
  vi.mocked(payByAlipay).mockResolvedValue({ data: 'signed order' })
  window.orvaneShell = { isInstalled: async () => true, pay: nativePay.mockResolvedValue('paid') }
})
afterEach(() => {
  clearFeedback()
  delete window.orvaneShell
})

async function openSheet(props = {}) {
  const events: string[] = []
  const listeners = Object.fromEntries(
    ['closePayPage', 'successPay', 'failPay'].map((name) => [`on${name[0]!.toUpperCase()}${name.slice(1)}`, () => events.push(name)]),
  )
  const sheet = mount(PayPopup, { payPrice: 10, payData: { orderNumber: 'M1' }, ...listeners, ...props })
  await nextTask()
  const rows = () => [...sheet.element.querySelectorAll<HTMLElement>('[role=radio]')]
  const pay = async (way?: string) => {
    rows()
      .find((row) => row.textContent!.includes(way ?? ''))!
      .click()
    await sheet.tap('支付')
    await nextTask()
  }
  return { ...sheet, events, rows, pay }
}

test('lists the pay apps in the sequence of the server, and the balance last', async () => {
  const { rows } = await openSheet()
  expect(rows().map((row) => [row.textContent, row.ariaChecked ?? row.getAttribute('aria-checked')])).toEqual([
    ['支付宝', 'true'],
    ['微信支付', 'false'],
    ['余额 可用余额(12.5元)', 'false'],
  ])
})

test('payment methods that failed to load can be reloaded, and nothing can be paid until then', async () => {
  vi.mocked(listPayWays).mockRejectedValueOnce(new Error('Network Error'))
  const sheet = await openSheet()
  await sheet.tap('支付')
  expect(payByWechat).not.toHaveBeenCalled()
  await sheet.tap('加载失败，点击重试')
  await nextTask()
  expect(sheet.rows()).toHaveLength(3)
})

test.each([
  ['a warning', { code: 900, msg: '活动太火爆了' }, '活动太火爆了'],
  ['a successful reply without payment data', { code: 200, msg: '操作成功' }, '支付遇到错误，请稍候重试'],
])('%s starts no payment and leaves the sheet open', async (_, reply, text) => {
  vi.mocked(payByAlipay).mockResolvedValueOnce(reply as never)
  const sheet = await openSheet()
  await sheet.pay('支付宝')
  expect([toastText(), nativePay.mock.calls, sheet.events]).toEqual([text, [], []])
  await sheet.pay('支付宝')
  expect(sheet.events).toEqual(['closePayPage', 'successPay'])
})

test('closes the sheet after a balance payment without a reply, so that nobody pays twice', async () => {
  vi.mocked(payByBalance).mockRejectedValueOnce(new Error('Network Error'))
  const sheet = await openSheet()
  await sheet.pay('余额')
  await sheet.pay('支付宝')
  await vi.waitFor(() => expect(sheet.events).toEqual(['closePayPage', 'failPay']), 20_000)
  expect(payByAlipay).not.toHaveBeenCalled()
})

test("the sheet can't be closed during a payment", async () => {
  let answer = (_: { data: unknown }) => {}
  vi.mocked(payByBalance).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const sheet = await openSheet()
  await sheet.pay('余额')
  await sheet.tap('关闭')
  expect([sheet.pressBack(), sheet.events]).toEqual([true, []])
  answer({ data: null })
  await nextTask()
  expect(sheet.events).toEqual(['closePayPage', 'successPay'])
})

test('a reused sheet shows the current balance', async () => {
  const sheet = await openSheet()
  await sheet.set({ showPayPage: false })
  vi.mocked(getUserBalance).mockResolvedValue({ data: { number: 2.5 } })
  await sheet.set({ showPayPage: true })
  await nextTask()
  expect(sheet.rows()[2]!.textContent).toContain('(2.5元)')
})

test('offers to pay the rest with an app if the balance was spent on another device', async () => {
  const sheet = await openSheet()
  vi.mocked(getUserBalance).mockResolvedValue({ data: { number: 2.5 } })
  vi.mocked(payByBalance).mockRejectedValueOnce(500)
  await sheet.pay('余额')
  expect(sheet.rows()[2]!.textContent).toContain('(2.5元)')
  await sheet.pay('余额')
  expect(document.body.textContent).toContain('请补充支付7.5元')
})
