import { afterEach, expect, test } from 'vitest'
import { appSettings } from '@/core/settings'
import { openPage } from '~test/page'

const { dataset } = document.documentElement
const { baseUrl } = appSettings
const unmark = () => void delete dataset.platform
afterEach(() => {
  dataset.platform = 'local'
  appSettings.baseUrl = baseUrl
})

test.each([
  ['a page from a real server', unmark, false],
  ['a local page that uses a real server', () => void (appSettings.baseUrl = 'https://api.example.com/api'), false],
  ['a page from the local platform', () => {}, true],
])('%s: offers the simulated WeChat login only with the local platform', async (_, prepare, isOffered) => {
  prepare()
  const screen = await openPage('/pages/login/index', { as: null })
  expect(!!screen.query('[aria-label=微信登录]')).toBe(isOffered)
})

test('says that paying and sharing need the app in a plain browser, and sends no payment', async () => {
  unmark()
  const screen = await openPage('/pagesA/expenditure/index')
  await screen.tap('充值', { near: '可用余额' })
  await screen.tap('¥50')
  await screen.tap('充值', { near: '输入金额' })
  await screen.tap('支付', { near: '￥' })
  await screen.see('请在手机App中支付')
  expect(screen.sent.to('/user/recharge')).toEqual([])

  const goods = await openPage('/pages/commodity/index?ids=1')
  await goods.tap('分享')
  await goods.tap('微信好友')
  await goods.see('请在手机App中分享到微信')
})
