import { expect, test, vi } from 'vitest'
import type { ServeOrder } from '@/api/afterSales'
import { nav } from '@/kit/nav'
import { openPage, type OpenOptions } from '~test/page'

const goods = { prodId: 1, prodName: '衬衫', skuId: 11, skuName: '蓝色 大', skuPrice: 12.5, skuPic: '', skuNum: 2 }
const address = {
  deliveryPerson: '林夏',
  deliveryPhone: '13800000001',
  provinceName: '浙江省',
  cityName: '杭州市',
  areaName: '西湖区',
  address: '文三路478号',
}
const trace = (ischeck: 0 | 1 | '1', ...events: string[]) => ({ ischeck, data: events.map((context) => ({ context, time: '' })) })
const facts: ServeOrder = {
  id: 9, orderId: 71, serveNumber: 'SH123', orderNumber: 'QM456', serveType: 2, serveStatus: 2, price: 25, applyReason: '尺码不符',
  goodsInfo: JSON.stringify(goods), shippingInfo: JSON.stringify(address), createTime: '2026-12-20 09:00:00', revieweTime: '2026-12-21 10:00:00',
  storeId: 3, storeName: '衣铺', storePic: '/铺.png',
} // prettier-ignore

const pages = {
  return: '/pagesA/orderService/index?id=7&childId=9',
  exchange: '/pagesA/orderService/orderExchangeProduct?id=7&childId=9',
  refund: '/pagesA/orderRequestRefund/orderRefunApplyDetail?id=7&childId=9',
  warehouse: '/pagesA/orderService/warehouseIndex?id=7&childId=9',
  warehouseRefund: '/pagesA/orderRequestRefund/wareHouseRefunApplyDetail?id=7&childId=9',
  agentReturn: '/pagesA/agent/orderReturnDetail?id=7&childId=9',
  agentExchange: '/pagesA/agent/orderExchangeDetail?id=7&childId=9',
  agentRefund: '/pagesA/agent/orderRefunApplyDetail?id=7&childId=9',
}
type Kind = keyof typeof pages

async function openCase(kind: Kind, record: Partial<ServeOrder>, before?: OpenOptions['before'], orderId = '7') {
  let stored = { ...facts, ...record }
  const screen = await openPage(pages[kind].replace('id=7', `id=${orderId}`), {
    before(network) {
      network.reply('*/serveOrder/info/9', () => ({ code: 200, data: stored }))
      network.reply('/order/getOrder/by/*', { code: 200, data: { id: 7, actualPay: 30 } })
      network.reply('/product/list/1/10', { code: 200, data: { data: [{ id: 5, prodName: '推荐的茶', price: 8, pic: '' }], total: 1 } })
      network.reply('/order/Serve/kuaidi', { code: 200, data: { body: JSON.stringify(trace('1', '已由本人签收')) } })
      before?.(network)
    },
  })
  return {
    ...screen,
    change: (changes: Partial<ServeOrder>) => (stored = { ...stored, ...changes }),
    /** The current step, the headings, and the buttons at the bottom. */
    outline: () =>
      [['[aria-current=step]'], ['main h2'], ['footer button']]
        .map(([selector]) =>
          screen
            .queryAll(selector!)
            .map(({ textContent }) => textContent!.trim())
            .join('/'),
        )
        .join(' | '),
  }
}

const guarded = '服务保障/退货信息'
test.each<[Kind, Partial<ServeOrder>, string]>([
  ['return', { serveStatus: 1, returnsAndRefundsSchedule: 1 }, `商家处理 | 等待商家处理/${guarded} | 取消退货`],
  ['return', { returnsAndRefundsSchedule: '2' }, '寄回商品 | 请寄回商品/寄件单号/退货信息 | 取消退货'],
  ['return', { returnsAndRefundsSchedule: 3 }, '寄回商品 | 请等待商家退款/退货信息 | '],
  ['return', { returnsAndRefundsSchedule: 3, logisticsInfo: JSON.stringify(trace(0)) }, '寄回商品 | 请等待商家退款/包裹已寄出/退货信息 | '],
  ['return', { returnsAndRefundsSchedule: 4 }, '商家退款 | 请等待商家退款/退货信息 | '],
  ['return', { returnsAndRefundsSchedule: 5, serveStatus: 3 }, '退款完成 | 已退款成功/退货信息 | '],
  ['return', { returnsAndRefundsSchedule: 6, serveStatus: 4 }, `商家处理 | 商家拒绝了退货申请/${guarded} | 取消退货`],
  ['return', { returnsAndRefundsSchedule: 7, serveStatus: 5 }, ` | 退货申请已关闭/${guarded} | `],
  ['return', { returnsAndRefundsSchedule: 20 }, '商家退款 | 退货信息 | '],
  ['return', { returnsAndRefundsSchedule: 21 }, '退款完成 | 退货信息 | '],
  ['return', { returnsAndRefundsSchedule: 8 }, ' | 退货信息 | '],
  ['exchange', { serveStatus: 1, exchangeSchedule: 1 }, '商家处理 | 等待商家处理/服务保障/换货信息 | 取消换货'],
  ['exchange', { exchangeSchedule: 2 }, '寄回商品 | 请寄回商品/寄件单号/换货信息 | 取消换货'],
  [
    'exchange',
    { exchangeSchedule: 4, logisticsInfo: JSON.stringify(trace('1', '已签收')) },
    '寄回商品 | 请等待商家发货/商品已签收/换货信息 | ',
  ],
  ['exchange', { exchangeSchedule: 8 }, '商家发货 | 商家已发货/换货信息 | 查看物流/确认收货'],
  [
    'exchange',
    { exchangeSchedule: 5, serveStatus: 3, exchangeLogisticsNo: 'S1', exchangeDeliveryCode: 'sf' },
    '换货完成 | 换货完成/商品已签收/换货信息 | ',
  ],
  ['exchange', { exchangeSchedule: 6, serveStatus: 4 }, '商家处理 | 商家拒绝了换货申请/服务保障/换货信息 | 取消换货'],
  ['exchange', { exchangeSchedule: 7, serveStatus: 5 }, ' | 换货申请已关闭/服务保障/换货信息 | '],
  ['refund', { serveStatus: 1 }, ' | 等待商家处理/服务保障/退款信息 | 取消退款'],
  ['refund', { serveStatus: 2 }, ' | 等待退款/服务保障/退款信息 | '],
  ['refund', { serveStatus: 3 }, ' | 已退款成功/服务保障/退款信息 | '],
  ['refund', { serveStatus: '4' }, ' | 商家拒绝了退款申请/服务保障/退款信息 | '],
  ['refund', { serveStatus: 5 }, ' | 退款申请已关闭/服务保障/退款信息 | '],
  ['warehouse', { serveStatus: 1, returnsAndRefundsSchedule: 1 }, `商家处理 | 等待商家处理/${guarded} | 取消退款`],
  ['warehouse', { returnsAndRefundsSchedule: 2 }, '寄回商品 | 请寄回商品/退货信息 | 取消退款'],
  ['warehouse', { returnsAndRefundsSchedule: 20 }, '商家退款 | 等待商家退款/退货信息 | '],
  ['warehouse', { returnsAndRefundsSchedule: 6, serveStatus: 4 }, `商家处理 | 商家拒绝了退款申请/${guarded} | 取消退款`],
  ['warehouseRefund', { serveStatus: 1 }, ' | 等待商家处理/服务保障/退款信息 | 取消退款'],
  ['warehouseRefund', { serveStatus: 2, onlyReturnSchedule: 20 }, ' | 等待商家处理/服务保障/退款信息 | '],
  ['warehouseRefund', { serveStatus: 2, returnsAndRefundsSchedule: '2' }, ' | 商家已同意退货/服务保障/退款信息 | '],
  ['warehouseRefund', { serveStatus: 5 }, ' | 退款申请已关闭/服务保障/退款信息 | '],
  ['agentReturn', { returnsAndRefundsSchedule: 2 }, '寄回商品 | 请寄回商品/寄件单号/退货信息 | 取消退货'],
  ['agentReturn', { returnsAndRefundsSchedule: 20 }, ' | 退货信息 | '],
  ['agentExchange', { exchangeSchedule: 8 }, '商家发货 | 商家已发货/换货信息 | 查看物流/确认收货'],
  ['agentRefund', { serveStatus: 2 }, ' | 等待商家处理/服务保障/退款信息 | '],
])('shows the stage of an after-sales case (%s) with %o', async (kind, record, outline) => {
  const screen = await openCase(kind, record)
  expect(screen.outline()).toBe(outline)
  expect(screen.text()).toContain('推荐的茶')
})

test.each<[Kind, string[]]>([
  ['return', ['退款', '退货', '换货']],
  ['exchange', ['退款', '换货', '换货']],
])('a pending %s shows what was applied for', async (kind, names) => {
  for (const [at, name] of names.entries()) {
    const screen = await openCase(kind, {
      serveType: (at + 1) as 1 | 2 | 3,
      serveStatus: 1,
      returnsAndRefundsSchedule: 1,
      exchangeSchedule: 1,
    })
    expect(screen.text()).toContain(`您已提交${name}申请`)
  }
})

test('goods to send back: shows the address, opens the waybill, and shows the next stage on return', async () => {
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  const screen = await openCase('return', { returnsAndRefundsSchedule: 2 })
  expect(screen.text()).toContain('商家地址：林夏 13800000001浙江省杭州市西湖区\n文三路478号')
  expect(screen.text()).toMatch(/￥12.5\n[^]*SH123/)
  await screen.tap('复制', { near: '文三路478号' })
  await screen.tap('复制', { near: 'SH123' })
  expect(writeText.mock.calls).toEqual([['文三路478号'], ['QM456']])

  await screen.tap('填写单号')
  expect(screen.route()).toEqual({ path: '/pagesA/orderService/fillInLogistics', query: { childId: '9' } })
  screen.change({ returnsAndRefundsSchedule: 3, logisticsInfo: JSON.stringify(trace(0, '已到达杭州')) })
  await screen.back()
  await screen.see('运输中已到达杭州')
  expect(screen.queryAll('.card')).toHaveLength(1)
})

test('a refused withdrawal keeps the question open, and a double tap sends one request', async () => {
  const screen = await openCase('return', { serveStatus: 1, returnsAndRefundsSchedule: 1 })
  screen.reply('/order/serveOrder/delete', { code: 900, msg: '商家正在处理' }, { once: true })
  await screen.tap('取消退货')
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['商家正在处理'])
  expect(screen.text()).toContain('你确定要取消本次退货吗?')

  const arrive = screen.hold('/order/serveOrder/delete', { code: 200 })
  screen.change({ serveStatus: 5, returnsAndRefundsSchedule: 7 })
  await Promise.all([screen.tap('确定'), screen.tap('确定')])
  await arrive()
  await screen.see('退货申请已关闭')
  await screen.gone('你确定')
  expect(screen.sent.to('/order/serveOrder/delete').map(({ body }) => body)).toEqual([{ id: 9 }, { id: 9 }])
})

test.each<[Kind, string]>([
  ['refund', 'POST /order/serveOrder/delete'],
  ['warehouse', 'DELETE /warehouse/order/serveOrder/9'],
])('withdrawing a case closes its page: %s', async (kind, address) => {
  const back = vi.spyOn(nav, 'back').mockImplementation(() => {})
  const screen = await openCase(kind, { serveStatus: 1, returnsAndRefundsSchedule: 1 })
  screen.reply(address, { code: 200 })
  await screen.tap('取消退款')
  await screen.tap('确定')
  expect([screen.sent.to(address).length, back.mock.calls.length]).toEqual([1, 1])
  back.mockRestore()
})

test('withdrawing a refund of warehouse goods opens the orders', async () => {
  const screen = await openCase('warehouseRefund', { serveStatus: 1 })
  expect(screen.text()).not.toContain('联系商家')
  screen.reply('DELETE /warehouse/order/serveOrder/9', { code: 200 })
  await screen.tap('取消退款')
  await screen.tap('确定')
  expect(screen.route()).toEqual({ path: '/pagesA/orderList/index', query: { kind: 'warehouse' } })
})

test('tracks the exchanged goods, and confirms their receipt', async () => {
  const screen = await openCase('exchange', { exchangeSchedule: 8, exchangeLogisticsNo: 'S1', exchangeDeliveryCode: 'sf' })
  await screen.see('已签收已由本人签收')
  expect(screen.sent.last('/order/Serve/kuaidi')?.body).toEqual({ com: 'sf', num: 'S1' })
  await screen.tap('查看物流')
  expect(screen.route()).toEqual({ path: '/pagesA/orderLogistics/index', query: { id: '7', childId: '71' } })
  await screen.back()

  screen.reply('/order/serveOrder/confirm/9', { code: 200 })
  screen.change({ exchangeSchedule: 5, serveStatus: 3 })
  await screen.tap('确认收货')
  await screen.tap(screen.query('footer .primary')!)
  expect(screen.toasts()).toEqual(['确认收货成功'])
  await screen.see('您已主动确认收到换货商品，换货完成')
  expect(screen.sent.to('/order/serveOrder/confirm/9')).toHaveLength(1)
})

test.each([
  ['25.5', '¥25.5'],
  ['0.00', '¥0.00'],
  [0, '¥30'],
  [undefined, '¥30'],
])('a refund of %o shows %s', async (price, shown) => {
  const screen = await openCase('refund', { serveStatus: 3, price })
  await screen.tap('查看退款明细')
  expect(screen.text().split(shown)).toHaveLength(4)
  expect(screen.text()).toContain(`￥${shown.slice(1)}`)
  expect(screen.text()).toContain('￥12.50')
})

test.each<[Kind, string]>([
  ['return', '7'],
  ['exchange', ''],
  ['refund', '7'],
])('contacts the shop with a card of the case: %s', async (kind, line) => {
  // Notices don't include the order, but the case knows its goods line.
  const screen = await openCase(
    kind,
    { serveStatus: 1 },
    ({ reply }) => reply(`/order/getOrder/by/${line || 71}`, { code: 200, data: { id: '8' } }),
    line,
  )
  await screen.tap('联系商家')
  const { path, query } = screen.route()
  expect([path, query.receiver, query.name, decodeURIComponent(atob(query.avatar!))]).toEqual([
    '/pagesA/message/chatPage',
    '3',
    '衣铺',
    '/铺.png',
  ])
  expect(JSON.parse(query.orderList!)).toEqual([
    {
      skuName: '[售后订单]蓝色 大',
      skuPrice: 12.5,
      skuPic: '',
      skuNum: 2,
      createTime: '2026-12-20 09:00:00',
      orderNumber: 'SH123',
      orderId: '8',
    },
  ])
})

test.each([
  ['agentRefund', '/pagesA/agent/orderRefunApplyDetail'],
  ['agentReturn', '/pagesA/agent/orderReturnDetail'],
  ['agentExchange', '/pagesA/agent/orderExchangeDetail'],
] as const)('contacts the shop with a card that leads back to the case: %s', async (kind, page) => {
  const screen = await openCase(kind, { storeName: '' }, ({ reply }) =>
    reply('/business/info', { code: 200, data: { businessName: '衣铺 & 茶' } }),
  )
  await screen.tap('联系商家')
  const { query } = screen.route()
  expect(query).toMatchObject({ receiver: '3', name: '衣铺 & 茶', isNormalOrder: 'false', isAgentOrder: 'true' })
  expect(JSON.parse(query.orderList!)).toEqual([
    {
      skuName: '[代理售后订单]衬衫蓝色 大',
      skuPrice: 12.5,
      skuPic: '',
      skuNum: 2,
      createTime: '2026-12-20 09:00:00',
      orderNumber: 'SH123',
    },
  ])
  expect(decodeURIComponent(atob(query.afterSalePageUrl!))).toBe(`${page}?childId=9&id=7`)
})

test.each([
  ['7', '7'],
  // Lists pass the id of the goods line.
  ['71', 'QM456'],
])('for an agency order opened with the id %s, tracks the parcel by %s', async (orderId, id) => {
  const screen = await openCase('agentReturn', { serveStatus: 3, returnsAndRefundsSchedule: 5 }, undefined, orderId)
  await screen.tap('寄件详情')
  expect(screen.route()).toEqual({ path: '/pagesA/orderLogistics/index', query: { id, childId: '71', isAgent: 'true' } })
})

test('calls a warehouse about a return, because it reads no chats', async () => {
  const screen = await openCase('warehouse', { returnsAndRefundsSchedule: 2, storePhone: '057188880000' })
  await screen.tap('联系商家')
  await screen.see(/拨打电话\s*057188880000/)
})

test.each<[string, string, OpenOptions['before']]>([
  ['a lost connection', '加载失败，点击重试', ({ fail }) => fail('/order/serveOrder/info/9', { once: true })],
  [
    'an empty reply',
    '没有找到这条售后记录',
    ({ reply }) => reply('/order/serveOrder/info/9', { code: 200, msg: '操作成功', data: null }, { once: true }),
  ],
])('a case can be loaded again after %s', async (_, words, before) => {
  const screen = await openCase('exchange', { exchangeSchedule: 1 }, before)
  expect(screen.text()).not.toContain('推荐的茶')
  expect(screen.toasts()).not.toContain('操作成功')
  await screen.tap(words)
  await screen.see('等待商家处理')
})

test.each(['orderService/fillInLogistics', 'agent/serviceFillInLogistics'])(
  'an exchange of some of the goods only asks to send back as many: %s',
  async (page) => {
    const replaceGoodsInfo = JSON.stringify({ ...goods, skuName: '白色 小', skuNum: 1 })
    const screen = await openPage(`/pagesA/${page}?childId=9`, {
      before: ({ reply }) => reply('*/serveOrder/info/9', { code: 200, data: { ...facts, serveType: 3, replaceGoodsInfo } }),
    })
    expect(screen.text()).toMatch(/蓝色 大\s*x1\s/)
  },
)

test('a waybill needs a courier and a number, and is sent once', async () => {
  vi.useFakeTimers()
  const screen = await openPage('/pagesA/orderService/fillInLogistics?childId=9', {
    before({ reply }) {
      reply('/order/serveOrder/info/9', { code: 200, data: facts })
      reply('/store/store/delivery/list', { code: 200, rows: [{ deliveryCode: 'yuantong', deliveryName: '圆通速递' }] })
      reply('/order/serveOrder/addTransNo', { code: 900, msg: '单号有误' }, { once: true })
    },
  })
  await screen.tap('提交')
  await screen.tap('请选择退货物流公司')
  await screen.tap('圆通速递')
  await screen.tap('提交')
  await screen.type('请输入退货快递单号', 'YT1')
  await screen.tap('提交')
  expect(screen.toasts()).toEqual(['物流公司不能为空', '物流单号不能为空', '单号有误'])

  screen.reply('/order/serveOrder/addTransNo', { code: 200 })
  const back = vi.spyOn(nav, 'back').mockImplementation(() => {})
  await screen.tap('提交')
  await screen.tap(screen.query('footer button')!)
  expect(screen.sent.to('/order/serveOrder/addTransNo').map(({ body }) => body)).toEqual(
    [1, 2].map(() => ({ id: 9, logisticsNo: 'YT1', deliveryCode: 'yuantong' })),
  )
  await screen.wait(2000)
  expect(back).toHaveBeenCalledOnce()
  back.mockRestore()
})

test('offers a retry if the couriers fail to load, instead of showing an empty list', async () => {
  const screen = await openPage('/pagesA/orderService/fillInLogistics?childId=10080000', {
    before: ({ fail }) => fail('/store/store/delivery/list'),
  })
  await screen.tap('请选择退货物流公司')
  expect(screen.text()).not.toContain('暂无物流公司')
  screen.reply('/store/store/delivery/list', { code: 200, rows: [{ deliveryCode: 'yuantong', deliveryName: '圆通速递' }] })
  await screen.tap('加载失败，点击重试')
  await screen.tap('圆通速递')
  await screen.gone('选择退货物流')
})
