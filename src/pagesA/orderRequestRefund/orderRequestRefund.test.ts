import { expect, test } from 'vitest'
import type { ProductDetail } from '@/api/goods'
import { openPage, type OpenOptions } from '~test/page'

const shirt = { prodId: 1, prodName: '衬衫', skuId: 11, skuName: '蓝色 大', skuPrice: 12.5, skuPic: '/蓝.png', skuNum: 2, storeId: 3 }
const tea = { ...shirt, prodId: 2, prodName: '茶', skuId: 21, skuName: '一斤', skuNum: 1 }
const shipping = {
  deliveryPerson: '林夏',
  deliveryPhone: '138',
  provinceName: '浙江省',
  cityName: '杭州市',
  areaName: '西湖区',
  address: '文三路478号',
}
const receiver = { confirm_id: 4, confirm_person: '陈默', address: '文一西路969号' }
const toChild = (goods: object, index: number) => ({
  id: 71 + index,
  goodsInfo: JSON.stringify(goods),
  shippingInfo: JSON.stringify(shipping),
  receiverInfo: JSON.stringify(receiver),
})
const order = { id: 7, actualPay: 37.5, orderChildList: [shirt, tea].map(toChild) }

/** The SKUs list colour and size in any order. */
const size = {
  id: 3,
  name: '尺码',
  children: [
    { id: 40, name: '大' },
    { id: 41, name: '小' },
  ],
}
const colour = {
  id: 12,
  name: '颜色',
  children: [
    { id: 31, name: '红色' },
    { id: 32, name: '蓝色' },
  ],
}
const shirts = {
  id: 1, prodName: '衬衫', pic: '', skuTree: [size, colour],
  skuList: [
    { id: 11, properties: '3:40;12:32;', skuName: '蓝色 大', price: 12.5, pic: '/蓝.png', actualStocks: 9 },
    { id: 12, properties: '12:31;3:41;', skuName: '红色 小', price: 12, pic: '/红.png', actualStocks: 2 },
    { id: 13, properties: '12:31;3:40;', skuName: '红色 大', price: 12, pic: '/红大.png', actualStocks: 1 },
  ],
} as Partial<ProductDetail> // prettier-ignore

const openForm = (type: 1 | 2 | 3, childIds = '71,72', before?: OpenOptions['before']) =>
  openPage(`/pagesA/orderRequestRefund/index?refundStatus=${type}&childsId=${childIds}&id=7`, {
    before(network) {
      network.reply('/order/list', { code: 200, rows: [order], total: 1 })
      network.reply('/product/1', { code: 200, data: shirts })
      network.reply('/order/serveOrder', { code: 200 })
      before?.(network)
    },
  })
type Screen = Awaited<ReturnType<typeof openForm>>

async function addVoucher(screen: Screen) {
  await screen.type('补充描述', '外壳裂了')
  await screen.tap('上传凭证')
  await screen.pick(new File(['x'], '1.png', { type: 'image/png' }))
}

test('applies for a refund, and sends the whole amount with each goods line', async () => {
  const screen = await openForm(1)
  await screen.tap('未收到货')
  await screen.tap('确定')
  await screen.tap('提交')
  await screen.tap('退款原因')
  await screen.tap('不喜欢/不想要了')
  await screen.tap('确定')
  await screen.tap('提交')
  expect(screen.toasts()).toEqual(['请选择退款原因', '请输入有效的金额'])
  await screen.type('请输入退款金额', '10')
  await addVoucher(screen)
  expect(screen.sent.last('/file/upload')).toMatchObject({
    body: { user: 'test' },
    headers: expect.not.objectContaining({ authorization: expect.anything() }),
  })

  screen.reply('/order/serveOrder', { code: 900, msg: '订单正在处理' }, { once: true })
  await screen.tap('提交')
  expect(screen.toasts().at(-1)).toBe('订单正在处理')
  await screen.tap('提交')
  await screen.tap(screen.query('footer button')!)
  expect(screen.toasts().at(-1)).toBe('退款申请提交成功')
  const [, taken, ...more] = screen.sent.to('/order/serveOrder')
  expect(more).toEqual([])
  const common = { serveType: '1', applyReason: '不喜欢/不想要了', applyReasonId: 1, price: '10', goodStatus: 0, supplement: '外壳裂了' }
  const supplementPic = expect.stringMatching(/^\/uploads\/[^,]+$/)
  expect(taken!.body).toEqual({
    list: [
      { ...common, supplementPic, orderId: 71, goodsInfoDto: shirt },
      { ...common, supplementPic, orderId: 72, goodsInfoDto: tea },
    ],
  })
  await screen.see('搜索订单')
  expect(screen.route()).toEqual({ path: '/pagesA/orderList/index', query: { curOrderStatus: '5' } })
})

test('an exchange asks for another SKU of the same goods, in whatever order its properties are listed', async () => {
  const screen = await openForm(3, '71')
  await screen.tap('换新商品')
  await screen.see('库存数量9件')
  await screen.tap('红色')
  await screen.see('库存不足')
  expect(screen.text()).toContain('库存数量1件')
  await screen.tap('小')
  await screen.see('库存数量2件')
  await screen.tap('小')
  // An incomplete choice selects no SKU.
  await screen.see('请选择规格')
  expect(screen.query<HTMLButtonElement>('footer button:disabled')).not.toBeNull()
  await screen.tap('小')
  for (const button of ['增加', '减少', '减少']) await screen.tap(button)
  await screen.tap('确定')
  await screen.see('换为：红色 小 x1')

  await screen.tap('换货原因')
  await screen.tap('不喜欢/不想要了')
  await screen.tap('确定')
  await screen.tap('退货方式')
  await screen.tap('自行寄回')
  await screen.tap('自行寄回')
  await screen.tap('确定')
  await screen.tap('提交')
  expect(screen.toasts()).toEqual(['请选择退货方式'])
  await screen.tap('退货方式')
  await screen.tap('自行寄回')
  await screen.tap('确定')
  await addVoucher(screen)
  await screen.tap('提交')
  expect(screen.sent.last('/order/serveOrder')!.body.list).toEqual([
    {
      orderId: 71, serveType: '3', applyReason: '不喜欢/不想要了', applyReasonId: 1, supplement: '外壳裂了', supplementPic: expect.any(String),
      goodsInfoDto: shirt, shippingInfoDto: shipping, receiverInfoDto: receiver,
      replaceGoods: { prodId: 1, prodName: '衬衫', skuId: 12, skuName: '红色 小', skuNum: 1, skuPic: '/红.png', skuPrice: 12, storeId: 3 },
    },
  ]) // prettier-ignore
})

test('only offers agents the reasons for the chosen type', async () => {
  const screen = await openPage('/pagesA/agent/agentAfter?id=7&childId=72,71', {
    before({ reply }) {
      reply('GET /dealer/order/listV2', { code: 200, rows: [order], total: 1 })
      reply('POST /dealer/order/serveOrder', { code: 200 })
    },
  })
  await screen.tap('退货退款')
  expect(screen.route()).toEqual({ path: '/pagesA/agent/orderRequestRefund', query: { refundStatus: '2', childsId: '72,71', id: '7' } })
  await screen.tap('退款原因')
  expect(screen.text()).not.toContain('不喜欢/不想要了')
  await screen.tap('少件/漏发')
  await screen.tap('确定')
  await screen.type('请输入退款金额', '37.5')
  await screen.tap('退货方式')
  await screen.tap('自行寄回')
  await screen.tap('确定')
  await addVoucher(screen)
  await screen.tap('提交')
  const { list } = screen.sent.last('/dealer/order/serveOrder')!.body
  expect(list).toMatchObject([
    { orderId: 71, price: '37.5', shippingInfoDto: shipping },
    { orderId: 72, price: '37.5', applyReason: '少件/漏发' },
  ])
})

const warehouseOrder = {
  id: 7,
  actualPay: 37.5,
  orderChildList: [shirt, tea].map((goods, at) => ({ ...toChild(goods, at), totalPrice: at ? '12.50' : '25' })),
}

test.each([
  // Requests the amount that the page shows.
  ['退货退款（已提货）', '¥12.50', undefined, { serveType: '2', goodStatus: 1, price: 12.5 }],
  ['仅退款（缺货/货未送达）', '最多可输入金额 ¥12.50', '8.2', { serveType: '3', goodStatus: 2, price: 8.2 }],
])('applies for after-sales of warehouse goods: %s', async (type, shown, amount, sent) => {
  const screen = await openPage('/pagesA/orderAfterSales/wareHouseAfter?id=7&childId=72', {
    before({ reply }) {
      reply('/warehouse/order/list', { code: 200, rows: [warehouseOrder], total: 1 })
      reply('/warehouse/order/serveOrder', { code: 200 })
    },
  })
  await screen.tap(type)
  await screen.see(shown)
  if (amount) await screen.type('请输入退款金额', amount)
  await screen.tap('退款原因')
  await screen.tap('少件/漏发')
  await screen.tap('确定')
  await addVoucher(screen)
  expect(screen.sent.last('/file/upload')!.headers.authorization).toMatch(/^Bearer ./)
  await screen.tap('提交')
  await screen.tap(screen.query('footer button')!)
  const common = { supplementPic: expect.any(String), goodsInfoDto: tea, applyReason: '少件/漏发', supplement: '外壳裂了', orderId: 72 }
  expect(screen.sent.to('/warehouse/order/serveOrder').map(({ body }) => body)).toEqual([{ list: [{ ...common, ...sent }] }])
  expect(screen.toasts()).toEqual(['提交成功'])
  await screen.see('搜索订单')
})

test('choosing a type passes on the goods', async () => {
  const screen = await openPage('/pagesA/orderAfterSales/index?id=7&childIds=72,71', {
    before: ({ reply }) => reply('/order/list', { code: 200, rows: [order], total: 1 }),
  })
  await screen.see('￥12.50')
  await screen.tap('换货')
  expect(screen.route()).toEqual({ path: '/pagesA/orderRequestRefund/index', query: { refundStatus: '3', childsId: '72,71', id: '7' } })
})

test('the form for warehouse goods finds them again after a reload', async () => {
  const screen = await openPage('/pagesA/orderRequestRefund/wareHouseIndex?refundStatus=1&skuNum=2&id=7&skuPrice=12.5&childId=71', {
    before: ({ reply }) => reply('/warehouse/order/list', { code: 200, rows: [warehouseOrder], total: 1 }),
  })
  expect(screen.text()).toMatch(/仅退款（货在自提点）[^]*申请数量\s*2[^]*¥25.00/)
})

test.each(['/pagesA/orderAfterSales/index?id=7&childIds=9', '/pagesA/orderRequestRefund/index?id=7&refundStatus=1'])(
  'shows that there is nothing to apply for without goods: %s',
  async (url) => {
    const screen = await openPage(url, { before: ({ reply }) => reply('/order/list', { code: 200, rows: [order], total: 1 }) })
    await screen.see('没有可以申请售后的商品')
  },
)

test('a refund shown from its order lists the requested goods, in the requested order', async () => {
  const lines = [5, 6, 7].map((id) => ({ id, totalPrice: 10.1, goodsInfo: JSON.stringify({ ...shirt, prodName: `衬衫${id}` }) }))
  const data = { id: 7, orderNumber: 'QM456', createTime: '2026-12-20 09:00:00', storeId: 3, storeName: '衣铺', orderChildList: lines }
  const screen = await openPage('/pagesA/orderRequestRefund/orderRefunApplyDetailFake?id=7&childsId=7,5', {
    before: ({ reply }) => reply('/order/list', { code: 200, rows: [data], total: 1 }),
  })
  expect(screen.text()).toMatch(/等待商家处理[^]*衬衫7[^]*衬衫5[^]*￥20.2[^]*QM456/)
  expect(screen.text()).not.toContain('衬衫6')
  await screen.tap('联系商家')
  expect(screen.route()).toMatchObject({ path: '/pagesA/message/chatPage', query: { receiver: '3', name: '衣铺' } })
})
