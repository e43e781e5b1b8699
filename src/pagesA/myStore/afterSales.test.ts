import { expect, test, vi } from 'vitest'
import { nav } from '@/kit/nav'
import { storage } from '@/kit/storage'
import { sendBack } from '~platform/domains/mall/lifecycle/afterSales'
import { orders, type ServeRecord } from '~platform/domains/mall/records/orders'
import { findSku } from '~platform/domains/mall/records/skus'
import { demoUser } from '~platform/domains/people/records'
import { createPlatform, type Platform } from '~platform/index'
import { openPage, type Screen } from '~test/page'

const REVIEW = '/store/order/serveOrder/reviewServeOrder'
const TRACE = '/store/order/logistics/selectLogistics'

/** An after-sales application of the demo buyer for goods of the demo seller. */
function createCase(type: ServeRecord['type']) {
  const platform = createPlatform({ now: Date.now() })
  const ofBuyer = platform.db(orders).list({ kind: 'mall', storeId: 1, userId: demoUser.buyer })
  const order = ofBuyer.find(({ lines: [line] }) => line!.serves[0]?.step === 'applied' && line!.serves[0].type === Math.min(type, 2))!
  const line = order.lines[0]!
  const serve = Object.assign(line.serves[0]!, { type })
  return { platform, found: { order, line, serve }, page: `/pagesA/myStore/orderServiceDetail?id=${line.id}&serveId=${serve.id}` }
}
const seller = (platform: Platform, page: string) => openPage(page, { as: 'seller', platform })
const buyerSees = (platform: Platform, page: string, { order, serve }: ReturnType<typeof createCase>['found'], text: string | RegExp) =>
  openPage(`/pagesA/${page}?id=${order.id}&childId=${serve.id}`, { platform }).then((screen) => screen.see(text))

/** Lets time pass, and has the seller return to the page. */
async function returnLater(screen: Screen, platform: Platform, seconds: number) {
  platform.schedule.advance(seconds * 1000)
  nav.push('/pagesA/mine/customerService')
  await screen.settle()
  await screen.back()
}

test('approves a refund once on a double tap, and the platform pays it', async () => {
  const { platform, found, page } = createCase(1)
  const screen = await seller(platform, page)
  await screen.see(/退款待处理.*申请时间: .*退款金额：.*退款原因.*申请人.*收起/s)
  await screen.tap('收起')
  expect(screen.text()).not.toContain('申请人')
  await screen.tap('同意退款')
  await screen.see('操作不可撤销，是否继续?')
  const button = screen.queryAll('.dialog .confirm')[0]!
  button.click()
  await screen.tap(button)
  expect(screen.sent.to(REVIEW).map(({ body }) => body)).toEqual([{ revieweStatus: 1, id: found.serve.id, rejectReason: '' }])
  await screen.see('退款处理中，等待平台退款')
  expect(screen.queryAll('footer button').map(({ textContent }) => textContent!.trim())).toEqual(['联系买家'])
  await returnLater(screen, platform, 10)
  await screen.tap('查看退款明细')
  await screen.see(/平台退款\s*平台已退款。\s*到账成功/)
  await buyerSees(platform, 'orderRequestRefund/orderRefunApplyDetail', found, '已退款成功')
})

test('keeps the reason for a refusal after the back key and after a failure, and shows it to the buyer', async () => {
  const { platform, found, page } = createCase(2)
  const screen = await seller(platform, page)
  const typed = () => screen.query<HTMLTextAreaElement>('textarea')!.value
  await screen.tap('拒绝退货')
  await screen.type('请输入', '先不填')
  await screen.tap('取消')
  await screen.tap('拒绝退货')
  expect(typed()).toBe('')
  await screen.type('请输入', '已经拆封')
  await screen.back()
  await screen.tap('拒绝退货')
  screen.reply(REVIEW, { code: 900, msg: '请稍后再试' }, { once: true })
  await screen.tap('确定')
  expect([screen.toasts(), typed()]).toEqual([['请稍后再试'], '已经拆封'])
  await screen.tap('确定')
  await screen.see('驳回理由:已经拆封')
  await buyerSees(platform, 'orderService/index', found, '商家拒绝原因:已经拆封')
})

test('the back key does not cancel an approval that is being sent', async () => {
  const { platform, page } = createCase(1)
  const screen = await seller(platform, page)
  await screen.tap('同意退款')
  const arrive = screen.hold(REVIEW)
  await screen.tap('确定')
  await screen.see('加载中...')
  await screen.back()
  await screen.gone('操作不可撤销')
  await arrive()
  await screen.see('退款处理中，等待平台退款')
  expect(screen.text()).not.toContain('加载中...')
})

test('a refund is paid after the seller has confirmed the returned goods', async () => {
  const { platform, found, page } = createCase(2)
  const screen = await seller(platform, page)
  await screen.tap('同意退货')
  await screen.tap('确定')
  await screen.see('已同意退货，等待买家寄回商品')
  sendBack(platform, found, { logisticsNo: 'SF123456', deliveryCode: 'shunfeng' })
  await returnLater(screen, platform, 0)
  await screen.see(/请等待商品寄回.*包裹在路上.*平台介入/s)
  screen.reply('/store/order/serveOrder/confirmServeOrder', { code: 900, msg: '请先验货' }, { once: true })
  await screen.tap('确认收货')
  expect([screen.toasts(), found.serve.step]).toEqual([['请先验货'], 'sentBack'])
  await screen.tap('确认收货')
  await screen.see('您已确认收货，请等待平台退款')
  await returnLater(screen, platform, 10)
  await screen.see('已退款成功')
  await buyerSees(platform, 'orderService/index', found, '已退款成功')
})

test("an exchange ships the requested goods, in the requested number, to the buyer's chosen address", async () => {
  const { platform, found, page } = createCase(3)
  const { order, line, serve } = found
  line.goods.skuNum = 4
  const { storedSku: kept } = findSku(platform, 'mall', Number(line.goods.skuId))!
  const stock = kept.actualStocks
  Object.assign(serve, {
    wantedGoods: { ...line.goods, skuPrice: 12.5, skuName: '墨绿 大号', skuNum: 3 },
    receiver: { ...order.receiver, confirm_person: '小周', address: '新家路8号' },
  })
  const screen = await seller(platform, page)
  await screen.see(/换货待处理.*换货商品.*¥\s*12\s*\.5\s/s)
  await screen.tap('同意换货')
  await screen.tap('确定')
  sendBack(platform, found, { logisticsNo: 'SF123456', deliveryCode: 'shunfeng' })
  screen.reply(TRACE, { code: 200, data: [{ time: '2026-05-01 10:00:00', context: '买家的包裹已到仓库' }] })
  await returnLater(screen, platform, 0)
  await screen.see('买家的包裹已到仓库')
  await screen.tap('确认收货')
  await screen.see(/请重新发货.*小周.*新家路8号/s)
  await screen.tap('填写单号')
  expect(screen.route()).toEqual({
    path: '/pagesA/myStore/sendGoods',
    query: { orderNumber: expect.stringMatching(/^S/), childOrderId: `${serve.id}`, type: 'Service' },
  })
  await screen.see(/墨绿 大号\s*x3/)
  await screen.tap('请选择物流公司')
  await screen.tap('顺丰速运')
  await screen.type('物流单号', 'SF654321')
  screen.fail(TRACE)
  await screen.tap('确认')
  await screen.see(/商品已重新发出.*包裹在路上/s)
  expect(screen.text()).not.toContain('买家的包裹')
  expect(serve.replacement?.logisticsNo).toBe('SF654321')
  await buyerSees(platform, 'orderService/orderExchangeProduct', found, /商家已发货.*换货数量\s*3\s*换货规格\s*墨绿 大号/s)
  // Three came back, and three of the same have left.
  expect(kept.actualStocks).toBe(stock)
})

test('a warehouse calls the buyer, and confirms returned goods', async () => {
  const platform = createPlatform()
  const [line] = platform
    .db(orders)
    .list({ kind: 'warehouse', storeId: 901 })
    .flatMap(({ lines }) => lines)
    .filter(({ serves: [serve] }) => serve?.type === 2 && serve.step === 'applied')
  const [serve] = line!.serves
  const called = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {})
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Android')
  const screen = await seller(platform, `/pagesA/warehouse/afterSales/orderServiceDetail?orderId=${line!.id}&serviceId=${serve!.id}`)
  await screen.see('退货退款待处理')
  await screen.tap('联系买家')
  expect([called.mock.calls.length, storage.get('wareHouseAfterServiceDetail')]).toEqual([1, 1])
  vi.restoreAllMocks()

  await screen.tap('拒绝退货')
  await screen.type('请输入', '不要了')
  await screen.back()
  await screen.tap('拒绝退货')
  expect(screen.query<HTMLTextAreaElement>('textarea')!.value).toBe('')
  await screen.tap('取消')
  await screen.tap('同意退货')
  await screen.tap('确定')
  await screen.see('已同意退货退款，等待买家退回商品')
  await screen.tap('确认收货')
  expect(screen.toasts()).toEqual(['已确认收货'])
  await screen.see('您已确认收货，请等待平台退款')
})

const factsOf = (screen: Screen) =>
  Object.fromEntries(screen.queryAll('dl div').map((row) => [...row.children].map((cell) => cell.textContent)))

test.each([
  ['mall', 'done', '已退款成功'],
  ['mall', 'refused', '退款申请已驳回'],
  ['warehouse', 'done', '已退款成功'],
  ['warehouse', 'refused', '仅退款（货在自提点）申请已驳回'],
] as const)('an after-sales case of the %s that is %s shows the payment and the refund', async (kind, step, title) => {
  const platform = createPlatform({ now: Date.UTC(2026, 4, 1, 4) })
  const storeId = kind === 'mall' ? 1 : 901
  const own = platform.db(orders).list({ kind, storeId, userId: demoUser.buyer })
  const order = own.find(({ lines }) => lines.length === 1 && lines[0]!.status < 4 && !lines[0]!.serves.length)!
  const [line] = order.lines
  Object.assign(line!, { status: 3, total: 5900, discount: 500, goods: { ...line!.goods, skuPrice: '29.50', skuNum: 2 } })
  Object.assign(order, { payWay: 2, freight: kind === 'mall' ? 800 : 0 })
  const price = 5400 + order.freight
  if (step === 'done') Object.assign(line!, { status: 5, refunded: price })
  const id = line!.id * 100
  const said = { reason: '商品质量问题', supplement: '有裂纹', pictures: '', rejectReason: step === 'refused' ? '已经拆封' : '' }
  line!.serves.push({ id, type: 1, step, price, ...said, createdAt: Date.UTC(2026, 3, 30), reviewedAt: Date.UTC(2026, 3, 30, 1) })

  const page = kind === 'mall' ? 'myStore' : 'warehouse/afterSales'
  const screen = await seller(
    platform,
    `/pagesA/${page}/orderServiceDetail?id=${line!.id}&orderId=${line!.id}&serveId=${id}&serviceId=${id}`,
  )
  await screen.see(title)
  const sum = kind === 'mall' ? '62.00' : '54.00'
  expect(screen.text()).toMatch(step === 'done' ? `¥${sum}` : new RegExp(`驳回理由:已经拆封[^]*退款金额：\\s*${sum}`))
  expect(screen.text()).toMatch(/退款原因[^]*商品质量问题[^]*有裂纹/)
  const { 申请时间, 支付时间, ...facts } = factsOf(screen)
  expect([申请时间, 支付时间].every((time) => /^2026-0\d-\d\d \d\d:\d\d:\d\d$/.test(time!))).toBe(true)
  expect(facts).toEqual({
    商品总价: '¥59.00',
    ...(kind === 'mall' && { 运费: '¥8.00' }),
    优惠金额: '-¥5.00',
    实付款: `¥${sum}`,
    申请人: '陈默',
    服务单号: expect.stringMatching(/^S\d+$/),
    支付类型: '支付宝支付',
  })
})

test('goods in after-sales do not keep the others from being shipped, and the buyer can be messaged', async () => {
  const platform = createPlatform()
  const order = platform
    .db(orders)
    .list({ kind: 'mall', storeId: 1, userId: demoUser.buyer })
    .find(({ lines }) => lines.length === 2 && lines.every(({ status, serves }) => status === 1 && !serves.length))!
  const [sent, asked] = order.lines
  const nothing = { reason: '', supplement: '', pictures: '', rejectReason: '', createdAt: 0, reviewedAt: 0 }
  asked!.serves.push({ id: asked!.id * 100, type: 1, step: 'applied', price: 100, ...nothing })
  const screen = await seller(platform, `/pagesA/myStore/orderDetail?orderId=${order.id}`)
  await screen.see(/待发货\s*付款时间:/)
  expect(screen.text()).toContain(order.receiver.confirm_person)
  expect(
    screen.queryAll('.line').map((line) => [...line.querySelectorAll('button')].map(({ textContent }) => textContent!.trim())),
  ).toEqual([['修改地址', '确认发货'], ['售后详情']])
  await screen.tap('一键全发')
  expect(screen.route().query.childOrderId).toBe(`${sent!.id}`)
  await screen.back()
  await screen.tap('售后详情')
  expect(screen.route()).toEqual({
    path: '/pagesA/myStore/orderServiceDetail',
    query: { id: `${asked!.id}`, serveId: `${asked!.id * 100}` },
  })
  await screen.tap('联系买家')
  expect(screen.route()).toMatchObject({
    path: '/pagesA/myStore/chat',
    query: { receiver: `${demoUser.buyer}`, receiverType: '1', name: '陈默' },
  })
  await screen.back()
  await screen.back()
  await screen.tap('联系买家')
  expect(screen.route()).toMatchObject({ path: '/pagesA/myStore/chat', query: { receiver: `${demoUser.buyer}` } })
})
