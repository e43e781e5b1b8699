import { expect, test } from 'vitest'
import { openPage } from '~test/page'

const MINE = '/pagesA/lifeServices/mine'

test('updates the number of followed shops when the user returns', async () => {
  const screen = await openPage(`${MINE}/index`)
  await screen.see('3个收藏')
  await screen.tap('我的收藏')
  await screen.tap(screen.query('[aria-label=更多]')!)
  await screen.tap('取消收藏')
  await screen.back()
  await screen.see('2个收藏')
})

test('opens the review form of a pending review, and ignores a late reply for the other tab', async () => {
  const screen = await openPage(`${MINE}/evaluate/index`)
  await screen.tap('去评价')
  expect(screen.route()).toEqual({ path: '/pagesA/lifeServices/order/evaluate', query: { orderId: expect.any(String) } })
  await screen.see('提交')
  await screen.back()

  await screen.tap('已评价')
  const row = { orderId: 1, prodName: '迟到的服务', prodPic: '', serviceType: '3' }
  const arrive = screen.hold('/city/product/comm/user/notComm/*', { code: 200, rows: [row], total: 1 })
  await screen.tap('待评价')
  await screen.tap('已评价')
  await arrive()
  expect(screen.text()).not.toContain('迟到的服务')
  await screen.see('商家回复')
})

test('follows and opens the shop of a visited service', async () => {
  const visit = {
    logId: 1,
    id: 30,
    shopId: 4,
    shopName: '匠心电器维修',
    prodName: '空调清洗',
    price: 99,
    serviceType: '2',
    timeString: '今天',
    favor: false,
    monthSalesCount: 8,
  }
  const screen = await openPage(`${MINE}/view/index`, { before: ({ reply }) => reply('/city/prod/log/list', { code: 200, data: [visit] }) })
  await screen.tap('商品')
  await screen.tap('更多')
  await screen.tap('收藏店铺')
  expect(screen.sent.last('/city/business/favorite/add')!.body).toEqual({ businessId: 4 })
  await screen.back()
  await screen.tap('空调清洗')
  expect(screen.route()).toEqual({ path: '/pagesA/lifeServices/store/index', query: { shopId: '4' } })
})
