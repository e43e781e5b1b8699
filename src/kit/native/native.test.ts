import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clearFeedback, closeTopOverlay } from '../feedback'
import { native, simulatePhoneApps, type PayRequest } from './index'

const order: PayRequest = { way: 'alipay', order: 'signed order', amount: 20 }

async function tap(text: string) {
  const find = () => [...document.querySelectorAll('button')].find((button) => button.textContent?.trim() === text)
  await vi.waitUntil(find)
  find()!.click()
}

const reportPayment = vi.fn()
beforeEach(() => simulatePhoneApps({ reportPayment: reportPayment.mockResolvedValue(undefined), submitCode: async () => {} }))
afterEach(() => {
  clearFeedback()
  delete window.orvaneShell
})

test.each([
  ['支付成功', 'paid'],
  ['取消', 'cancelled'],
  ['支付失败', 'failed'],
  ['未安装', 'notInstalled'],
])('the simulated pay app returns the outcome chosen with %s', async (text, outcome) => {
  const payment = native.pay(order)
  await vi.waitUntil(() => document.body.textContent?.includes('支付宝 · ￥20.00'))
  await tap(text)
  expect(await payment).toBe(outcome)
})

test('a payment that the server did not accept is not reported as paid', async () => {
  reportPayment.mockRejectedValue(new Error('refused'))
  const payment = native.pay(order)
  await tap('支付成功')
  expect(await payment).toBe('failed')
})

test('the share sheet shows what is shared, and going back cancels it', async () => {
  const share = native.shareToWechat({ to: 'chat', title: '红富士苹果', link: 'https://example.com/?a' })
  await vi.waitUntil(() => document.body.textContent?.includes('红富士苹果'))
  closeTopOverlay()
  expect(await share).toBe(false)
})

test('a cancelled WeChat sign-in rejects with a message', async () => {
  const signIn = native.signInWithWechat()
  void tap('取消')
  await expect(signIn).rejects.toThrow('用户取消')
})

test('uses the shell instead of the simulated apps, even when it answers false', async () => {
  window.orvaneShell = { pay: async () => 'failed', isInstalled: async () => false, launchArguments: () => '?from-shell' }
  expect(await native.pay(order)).toBe('failed')
  expect(await native.isInstalled('alipay')).toBe(false)
  expect(native.launchArguments()).toBe('?from-shell')
})

test.each([
  [false, '请先安装微信!'],
  [true, ''],
])('explains an unsuccessful share only when WeChat is missing: installed %s', async (isInstalled, text) => {
  window.orvaneShell = { isInstalled: async () => isInstalled, shareToWechat: async () => false }
  expect(await native.shareToWechat({ to: 'chat', link: 'https://example.com/?a' })).toBe(false)
  expect(document.querySelector('.kit-toast')?.textContent ?? '').toBe(text)
})

test('takes launch arguments from the first address once, and removes them from it', async () => {
  const given = '?{"shareType":1,"shareData":"a&b=1"}'
  history.replaceState({ kept: true }, '', `/pages/index/index?name=a%20b&launch=${encodeURIComponent(given)}`)
  vi.resetModules()
  const fresh = (await import('./index')).native
  expect(fresh.launchArguments()).toBe(given)
  expect(location.search).toBe('?name=a%20b')
  expect(history.state).toEqual({ kept: true })
  fresh.clearLaunchArguments()
  expect(fresh.launchArguments()).toBe('')
})
