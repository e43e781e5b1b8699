import { expect, test } from 'vitest'
import { native, settleStandInPayments } from '@/kit/native'
import { createPlatform } from '~platform/index'
import { signIn, testCaller } from '~platform/testCaller'
import { openPage } from '~test/page'
import { appSettings } from '@/core/settings'
import { reportStandInPayments } from './standInPayments'

/** Pays an open order of the demo buyer in the stand-in's Alipay. True when the local platform then knows it. */
async function payInBrowser(baseUrl = appSettings.baseUrl) {
  const platform = createPlatform()
  const call = testCaller(platform)
  const token = await signIn(platform)
  const unpaid = async () => (await call('POST /order/list', { orderStatus: 6 }, token)).rows
  const [{ id: orderId }] = await unpaid()
  const { data: order } = await call('POST /order/pay/ali', { orderId, useBalance: '0' }, token)
  const screen = await openPage('/pages/index/index', { platform })
  settleStandInPayments(async () => {})
  const { baseUrl: ownUrl } = appSettings
  appSettings.baseUrl = baseUrl
  reportStandInPayments()
  appSettings.baseUrl = ownUrl
  const payment = native.pay({ way: 'alipay', order })
  await screen.tap('支付成功')
  await payment
  return (await unpaid()).every(({ id }: { id: number }) => id !== orderId)
}

test('the local platform hears of a payment that the browser plays', async () => {
  expect(await payInBrowser()).toBe(true)
})

test('a platform at an address of its own does not', async () => {
  expect(await payInBrowser('https://api.example.com')).toBe(false)
})
