/*
 * Checks what pages show when a request fails, is refused, finds nothing or loses its reply. The
 * tests open a page on a simulated platform, and most use the before hook to change a reply before
 * the page first asks for it. They then look at the text and the buttons: a page must offer a
 * retry, must not present missing data as a fact, and must recover when the request succeeds. The
 * number of requests sent is compared as well, so that a recovery does not ask twice.
 */
import { expect, test, vi } from 'vitest'
import { globalStore } from '@/core/store'
import { bus } from '@/kit/bus'
import { createPlatform } from '~platform/index'
import type { Account } from './accounts'
import { openPage } from './page'
import { demoNow } from './routes/recordPages'

/**
 * One row of the main test: a page, and one request of it that is made to fail while the others
 * are answered.
 */
interface Part {
  url: string
  as?: Account
  /** The request that fails. */
  request: string
  /** A text that depends on the request. */
  shown: string
  /** What the page must not show without it. */
  untrue?: string
}
/**
 * A page appears once for each request that matters to it. The goods page, for example, must not
 * claim "还没有评价" when only its reviews could not be loaded, and the basket must not show a total of
 * "￥0.00".
 */
const parts: Part[] = [
  { url: '/pages/index/index', request: '/product/cache', shown: '手机数码' },
  { url: '/pages/commodity/index?ids=5', request: '/product/5', shown: '评价(8)' },
  { url: '/pages/commodity/index?ids=5', request: '/product/comm/1/10', shown: '评价(8)', untrue: '还没有评价' },
  { url: '/pages/commodity/index?ids=5', request: '/user/getAddress', shown: '枫林花园', untrue: '请选择收货地址' },
  { url: '/pages/shoppingCart/index', request: '/product/basket/list', shown: '购物车（', untrue: '￥0.00' },
  { url: '/pages/shoppingCart/index', request: '/user/getAddress', shown: '枫林花园', untrue: '请选择收货地址' },
  { url: '/pages/mine/index', request: '/city-store/cityEmployee/inviteList', shown: '员工接单' },
  { url: '/pagesA/warehouse/classify?shopId=901', request: '/warehouse/basket/list', shown: '合计：', untrue: '请选购' },
  { url: '/pagesA/agent/index', request: '/dealer/getDealer', shown: '￥0.00' },
  { url: '/pagesA/agent/basket', request: '/dealer/basket/list', shown: '商品总价' },
  { url: '/pagesA/orderComment/listReviews?prodId=5', request: '/product/comm/num/5', shown: '好评(6)', untrue: '(0)' },
  { url: '/pagesA/orderService/orderExchangeProduct?id=1012&childId=10120000', request: '/order/Serve/kuaidi', shown: '包裹已寄出' },
  { url: '/pagesA/mine/daliyAttendance', request: '/activity/register/registerReward/*', shown: '满30可用' },
  { url: '/pagesA/mine/accountSet', request: '/user/getInfo', shown: '用户名：chenmo' },
  { url: '/pagesA/mine/shopwindow/selection', as: 'seller', request: '/product/showcase/mine/*', shown: '橱窗（', untrue: '0/0' },
  { url: '/pagesA/myStore/index', as: 'seller', request: '/business/type/get', shown: '专营店' },
  { url: '/pagesA/myStore/prodCategory', as: 'seller', request: '/store/store/storeCategory/list', shown: '运动户外>球类运动' },
  {
    url: '/pagesA/myStore/editProd?prodId=16',
    as: 'seller',
    request: '/store/store/transport/list',
    shown: '小件快递',
    untrue: '请选择运费模板',
  },
  {
    url: '/pagesA/myStore/editProd?prodId=16',
    as: 'seller',
    request: '/store/store/merchantServices/list',
    shown: '七天无理由退货',
    untrue: '商家承诺服务请选择',
  },
  {
    url: '/pagesA/myStore/orderServiceDetail?id=100500&serveId=10050000',
    as: 'seller',
    request: '/store/order/serveOrder/getServeOrderInfo',
    shown: '支付时间',
    untrue: '¥0.00',
  },
]

// Runs each row twice from a fresh start, once with a tap on the retry button and once with the
// event of a restored connection.
test.each(parts)('$url shows that $request has failed, and loads it after a tap or a reconnection', async (part) => {
  const { url, as, request, shown, untrue } = part
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // Only Date is replaced, and it moves on with real time. Timers stay real, so the waiting in
  // pages and tests still works.
  vi.useFakeTimers({ now: demoNow, toFake: ['Date'], shouldAdvanceTime: true })
  for (const isTapped of [true, false]) {
    // The store outlives the opened page, so the user of an earlier pass is removed first.
    globalStore.user.setUserInfo('')
    // A platform of its own for each pass, so that nothing from the first one carries over.
    const platform = createPlatform({ now: demoNow })
    let isLost = true
    // Fails as fetch does without a connection. The flag is read at each call, so the same reply
    // passes on to the platform once isLost is false.
    const answer = (_: unknown, ask: () => unknown) => {
      if (isLost) throw new TypeError('Failed to fetch')
      return ask()
    }
    const screen = await openPage(url, { as, platform, before: ({ reply }) => reply(request, answer as () => unknown) })
    // Proves that the text really depends on this request. Otherwise finding it later would mean
    // nothing.
    expect(screen.text()).not.toContain(shown)
    if (untrue) expect(screen.text()).not.toContain(untrue)
    isLost = false
    // Counted after the failure and before the retry. If the page has asked once by now, the total
    // must be 2 at the end.
    const asked = screen.sent.to(request).length
    // The button may carry more text than "重试", so a part of it is enough.
    if (isTapped) await screen.tap(screen.queryAll('button').find(({ textContent }) => textContent!.includes('重试'))!)
    else bus.emit('netWorkStatusChange', true)
    await screen.see(shown)
    // Lets late requests arrive before they are counted, or a second one could go unnoticed.
    await screen.settle()
    expect(screen.sent.to(request)).toHaveLength(asked + 1)
  }
})

// Here the server does answer, but with the code 900 instead of data. The third column is what the
// page would wrongly say if it took this for an empty result, and the optional fourth is a tab to
// open first.
test.each([
  ['/pages/agreement/index?title=隐私政策&url=privacy', '/article/protocol/protocolArticle/privacy', '暂无内容'],
  ['/pagesA/message/index', '/message/list/1/10', '暂无', '物流'],
  ['/pagesA/mine/bankCardManage', '/user/bank/list', '暂无'],
  ['/pagesA/mine/minorMode/closeMinorModeStep1', '/live/teen', '未开启'],
  ['/pagesA/mine/minorMode/index', '/user/getInfo', '未开启'],
  ['/pagesA/mine/receivAddress', '/user/getAddress', '暂无'],
  ['/pagesA/mine/shopwindow/commodity/index?ids=5', '/product/showcase/promote', '销量0'],
  ['/pagesA/mine/shopwindow/windowRevenue', '/order/showcase/balance', '0总收益'],
])('%s offers a retry when the server is too busy for %s', async (url, request, untrue, tab?: string) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  globalStore.user.setUserInfo('')
  const screen = await openPage(url, { before: ({ reply }) => reply(request, { code: 900, msg: '系统繁忙' }) })
  if (tab) await screen.tap(tab)
  expect(screen.queryAll('button').map(({ textContent }) => textContent)).toContainEqual(expect.stringContaining('重试'))
  expect(screen.text()).not.toContain(untrue)
})

test('the goods editor requests everything only once after a lost connection', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  let reconnect = () => {}
  // cut() interrupts the connection and returns the function that restores it, which is kept for
  // later.
  const screen = await openPage('/pagesA/myStore/editProd?prodId=16', { as: 'seller', before: ({ cut }) => (reconnect = cut()) })
  const parts = ['/store/goods/prod/16', '/store/store/transport/list', '/store/store/merchantServices/list']
  const count = () => parts.map((part) => screen.sent.to(part).length)
  // The failed attempts count too, so the comparison below is relative: [1, 1, 1] must become [2,
  // 2, 2].
  const asked = count()
  // The connection has to work before the event is sent, because the event makes the page ask
  // again.
  reconnect()
  bus.emit('netWorkStatusChange', true)
  await screen.see('小件快递')
  await screen.settle()
  expect(count()).toEqual(asked.map((times) => times + 1))
})

test.each([
  ['/pagesA/dynamics/detail?ids=9999', '该动态已删除'],
  ['/pagesA/dynamics/informationDetail?id=9999', '文章不存在'],
  ['/pages/shop/index?shopId=9999', '店铺不存在'],
  ['/pagesA/otherMainPage/index?userId=9999', '用户不存在'],
  ['/pagesA/orderService/index?id=999900&childId=99990000', '售后记录不存在'],
])('%s keeps showing why there is nothing to see', async (page, reason) => {
  const screen = await openPage(page)
  // Compares whole button texts, so the reason and the invitation to retry must be in the same
  // button.
  expect(screen.queryAll('button').map(({ textContent }) => textContent)).toContain(`${reason}点击重试`)
})

// The reply is a success whose data is null, which has to read as a missing record and not as
// "加载失败".
test.each([
  ['/pages/commodity/index?ids=5', '/product/5', '商品不存在或已下架'],
  ['/pagesA/takeout/dish/index?shopId=2&prodId=2000', '/takeout/product/2000', '商品不存在或已下架'],
  ['/pagesA/takeout/order/detail?orderId=1', '/takeout/order/get/1', '没有找到这个订单'],
  ['/pagesA/usedCar/carDetail?carId=5', '/car/5', '车辆不存在'],
])('%s shows a record that does not exist as missing, not as a failure', async (page, request, reason) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.useFakeTimers({ now: demoNow, toFake: ['Date'], shouldAdvanceTime: true })
  const platform = createPlatform({ now: demoNow })
  // With once, only the first request gets the empty reply. The retry reaches the platform, which
  // has the record, so the reason must disappear.
  const screen = await openPage(page, { platform, before: ({ reply }) => reply(request, { code: 200, data: null }, { once: true }) })
  await screen.see(reason)
  expect(screen.text()).not.toContain('加载失败')
  // There is nothing to share without a record.
  expect(screen.query('[aria-label=分享]')).toBeNull()
  await screen.tap(screen.queryAll('button').find(({ textContent }) => textContent!.includes('重试'))!)
  await screen.gone(reason)
})

test('tapping goods that no longer exist says so', async () => {
  const screen = await openPage('/pagesA/warehouse/classify?shopId=901')
  // Set after the page has loaded, so the list still shows the goods and the tap is what meets the
  // empty reply.
  screen.reply('/warehouse/product/*', { code: 200, data: null })
  await screen.tap('选规格')
  expect(screen.toasts()).toContain('商品不存在或已下架')
})

// The platform has carried out the deletion, but the page does not learn of it. The record
// therefore stays visible after the first attempt, and the second must remove it although there is
// nothing left to delete.
test.each([
  ['/pagesA/mine/receivAddress', '/user/deletedAddress/*', '林阿姨'],
  ['/pagesA/warehouse/addressList', '/warehouse/pickup/*', '林阿姨'],
  ['/pagesA/mine/myInformation?showParams=1', '/user/moment/delMoments/*', '周五体检'],
  ['/pagesA/mine/commentDetail?ids=3', '/user/delEvaluate/*', '谢谢喜欢'],
])('%s: if the reply to a deletion was lost, trying again shows that the record is gone', async (page, request, text) => {
  const screen = await openPage(page)
  /** Some pages ask first, and some keep the question open after a failure. */
  async function remove() {
    // If the question is still open from the last attempt, "删除" is not tapped again. The text
    // picks the right record among several.
    if (!screen.button('确定')) await screen.tap('删除', { near: text })
    if (screen.button('确定')) await screen.tap('确定')
  }
  screen.loseReply(request)
  await remove()
  expect(screen.text()).toContain(text)
  await remove()
  expect(screen.text()).not.toContain(text)
})
