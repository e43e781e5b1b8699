import { afterEach, expect, test, vi } from 'vitest'
import { saveOrderDraft } from '@/core/orderDraft'
import { statusOf } from '~platform/domains/mall/lifecycle/orderLife'
import { products } from '~platform/domains/mall/records/goods'
import { orders, type Order } from '~platform/domains/mall/records/orders'
import { moments } from '~platform/domains/people/moments/records'
import { demoUser } from '~platform/domains/people/records'
import { takeoutOrders } from '~platform/domains/takeout/records/orders'
import { formatTime, readTime } from '~platform/times'
import { openPage, type OpenOptions } from './page'

/** How many hours the servers are ahead. Tests run at ten in the morning (`daytime.ts`), so it is past midnight there. */
const HOURS_AHEAD = 14
const [CANCELLED, UNPAID] = [4, 6]

/** Moves all times in the replies ahead, because the local platform uses the phone's clock. */
const shiftServerTimes: OpenOptions['before'] = ({ reply }) => {
  vi.stubEnv('VITE_HOURS_AHEAD', String(HOURS_AHEAD - new Date().getTimezoneOffset() / 60))
  reply('*', async (_, askPlatform) => {
    const text = await (await askPlatform()).text()
    return new Response(text.replace(/\d{4}-\d\d-\d\d \d\d:\d\d:\d\d/g, (time) => formatTime(readTime(time)! + HOURS_AHEAD * 3600_000)))
  })
}
afterEach(() => void vi.unstubAllEnvs())

test('an unpaid order shows the correct time left to pay', async () => {
  const screen = await openPage('/pagesA/takeout/order/detailWaitPay/index?orderId=3', {
    before(network) {
      shiftServerTimes(network)
      Object.assign(network.platform.db(takeoutOrders).need(3, ''), { userId: demoUser.buyer, pay: 'open', createdAt: Date.now() })
    },
  })
  await screen.see(/支付剩余1[45]:\d\d/)
})

test('a lost reply leaves only one order to pay', async () => {
  const screen = await openPage('/pagesA/orderCheck/index?addressId=', {
    before(network) {
      shiftServerTimes(network)
      const { shopId, skuList } = network.platform.db(products).need(1, '')
      const sku = Object.assign(skuList[0]!, { actualStocks: 5 })
      saveOrderDraft([{ basketCount: 1, shopId, shopName: '', prodId: 1, skuId: sku.id, sku: { ...sku, prodName: '' } }])
    },
  })
  await screen.see('应付')
  await screen.settle()
  screen.loseReply('POST /order/buy')
  await screen.tap('提交订单')
  await screen.see('后端接口连接异常')
  await screen.tap('提交订单')
  await screen.see('支付宝')
  const isNew = (order: Order) => Date.now() - order.createdAt < 60_000
  expect(screen.platform.db(orders).list(isNew).map(statusOf).sort()).toEqual([CANCELLED, UNPAID])
})

test('publishes a moment once after a lost reply', async () => {
  const screen = await openPage('/pagesA/mine/releaseStatus', { before: shiftServerTimes })
  await screen.type('添加正文', '在国外')
  screen.loseReply('/user/moment/addMoments')
  await screen.tap('发布动态')
  await screen.tap('发布动态')
  expect(screen.platform.db(moments).list(({ text }) => text === '在国外')).toHaveLength(1)
})

test('schedules a moment for the chosen time', async () => {
  vi.useFakeTimers({ now: new Date().setSeconds(0) })
  const screen = await openPage('/pagesA/mine/releaseStatus', { before: shiftServerTimes })
  await screen.type('添加正文', '一小时后')
  await screen.tap(screen.query('[role=switch]')!)
  await screen.see('选择时间（北京时间）')
  await screen.tap('确定')
  const time = formatTime(Date.now() + (HOURS_AHEAD + 1) * 3600_000).slice(0, 16)
  await screen.see(`${time}（北京时间）`)
  await screen.tap('发布动态')
  expect(screen.sent.last('/user/moment/addMoments')!.body.timing).toBe(`${time}:00`)
})

test("today is the servers' date", async () => {
  const screen = await openPage('/pagesA/mine/shopwindow/windowRevenue', { as: 'seller', before: shiftServerTimes })
  await screen.tap('自定义时间')
  await screen.tap('确认选择')
  const today = formatTime(Date.now() + HOURS_AHEAD * 3600_000).slice(0, 10)
  const { startTime, endTime } = screen.sent.last('/order/showcase/balance/list/*')!.body
  expect([startTime, endTime].map((day) => day.replace(/\b\d\b/g, '0$&'))).toEqual([today, today])
})
