import { expect, test, vi } from 'vitest'
import { nav } from '@/kit/nav'
import { takeoutReviews } from '~platform/domains/takeout/records/reviews'
import { makePicture } from '~test/device'
import { openPage } from '~test/page'

const PRODUCTS = '/takeout/product/list'
const makeMenu = (...names: string[]) => ({
  code: 200,
  data: [
    { id: 1, name: '面', data: names.map((prodName, id) => ({ id, prodName, price: 9, skuList: [], skuTree: [] })) },
    { id: 2, name: '汤', data: [] },
  ],
})

test('searches a shop after typing pauses, ignores blanks, and drops late replies', async () => {
  vi.useFakeTimers()
  const screen = await openPage('/pagesA/takeout/store/storeSearchPage?shopId=2')
  await screen.tap('红烧牛肉面')
  await screen.wait(500)
  await screen.see('月售')
  expect(screen.query<HTMLInputElement>('input')!.value).toBe('红烧牛肉面')

  await screen.type('关键字搜索', '   ')
  await screen.wait(500)
  expect(screen.text()).toContain('月售')
  const arrive = screen.hold(PRODUCTS, makeMenu('迟到的面'))
  await screen.type('关键字搜索', '迟')
  await screen.wait(500)
  screen.reply(PRODUCTS, makeMenu('葱油拌面'))
  await screen.type('关键字搜索', '葱')
  await screen.type('关键字搜索', '葱油')
  await screen.wait(500)
  await screen.see('葱油拌面')
  await arrive()
  expect(screen.text()).not.toContain('迟到的面')
  expect(screen.sent.to(PRODUCTS).map(({ body }) => body.keywords)).toEqual(['红烧牛肉面', '迟', '葱油'])

  screen.reply(PRODUCTS, { code: 500, msg: '系统繁忙' }, { once: true })
  await screen.type('关键字搜索', '馄饨')
  await screen.wait(500)
  await screen.tap('搜索失败，点击重试')
  expect(screen.text()).not.toContain('搜索失败')
  await screen.type('关键字搜索', '')
  expect(screen.text()).toContain('热门搜索')
})

test('reports a shop only with all required details', async () => {
  const screen = await openPage('/pagesA/takeout/store/report?shopId=2')
  const submit = () => screen.tap('提交举报')
  await submit()
  await screen.tap('虚假宣传')
  await submit()
  await screen.tap('未下单')
  await submit()
  await screen.type('请在此处输入手机号', '13800000002')
  await submit()
  await screen.type('请详细描述举报内容，平台将为您的信息保密', '图片与实物不符')
  for (const name of ['1', '2']) {
    screen.reply('/file/upload', { code: 200, data: { url: `/${name}.png` } }, { once: true })
    await screen.tap('添加文件')
    await screen.pick(makePicture(name))
  }
  expect(screen.toasts()).toEqual(['请选择举报类型', '请选择下单状态', '请填写电话号码', '请填写问题描述'])

  screen.reply('/takeout/report/business', { code: 900, msg: '请勿重复举报' }, { once: true })
  await submit()
  expect(screen.route().path).toBe('/pagesA/takeout/store/report')
  await submit()
  expect(screen.sent.last('/takeout/report/business')!.body).toEqual({
    businessId: '2',
    reason: '虚假宣传',
    orderStatus: 0,
    phone: '13800000002',
    intro: '图片与实物不符',
    pic: '/1.png,/2.png',
  })
  expect(screen.route()).toMatchObject({ path: '/pagesA/takeout/report/success', query: { reportCode: expect.stringMatching(/^JB\d+/) } })
  expect(screen.text()).toContain(screen.route().query.reportCode)
})

test('reports a review of a dish by its id, and does not reload the basket on the way back', async () => {
  const screen = await openPage('/pagesA/takeout/dish/index?shopId=1&prodId=1000')
  const review = screen.platform
    .db(takeoutReviews)
    .list({ shopId: 1 })
    .findLast(({ goods }) => goods.some(({ goodsId }) => goodsId === 1000))!
  const baskets = screen.sent.to('/takeout/basket/list').length
  await screen.tap('举报该评价')
  await screen.tap('举报该评价')
  await screen.tap('垃圾广告')
  expect(screen.sent.last('/takeout/report/comm')!.body).toEqual({ reason: '垃圾广告', commId: review.id, intro: '' })
  expect(screen.route().path).toBe('/pagesA/takeout/report/success')
  await screen.back()
  expect(screen.sent.to('/takeout/basket/list')).toHaveLength(baskets)
})

test('shows which parts of a dish page failed to load, and reloads all of them with one tap', async () => {
  const failingUrls = ['/takeout/business', '/takeout/product/comm/num/prod/sku']
  const screen = await openPage('/pagesA/takeout/dish/index?shopId=2&prodId=2000', {
    before: ({ fail }) => failingUrls.forEach((address) => fail(address, { once: true })),
  })
  expect(screen.text()).toMatch(/评价数量加载失败，点击重试/)
  expect(screen.text()).not.toMatch(/(全部|视频|评价) \d|￥\d+起送|配送费/)
  await screen.tap('起送价加载失败，点击重试')
  for (const text of ['￥15起送', '预计另需配送费3', '评价 8', '全部 8', '有图/视频 5']) await screen.see(text)
  expect(failingUrls.map((address) => screen.sent.to(address).length)).toEqual([2, 2])
})

test.each([
  [9004, /处方药须凭处方在药师指导下购买和使用/],
  [9000, /非处方药 \| 感冒 \| 头痛/],
])('medicine %i shows whether it needs a prescription, and its package leaflet', async (prodId, mark) => {
  const screen = await openPage(`/pagesA/takeout/medicine/index?shopId=9&prodId=${prodId}`)
  expect(screen.text()).toMatch(mark)
  await screen.tap('查看详情')
  expect(screen.text()).toContain('批准文号')
  await screen.tap('关闭')
  await screen.tap('咨询药品')
  expect(nav.current()!.query).toMatchObject({ receiverType: '5', receiver: '9', id: String(prodId), isTakeoutStore: 'true' })
})
