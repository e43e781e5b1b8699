import { expect, test } from 'vitest'
import { nav } from '@/kit/nav'
import { orders } from '~platform/domains/mall/records/orders'
import { openPage, type Screen } from '~test/page'

const PAGE = '/pagesA/orderComment/index'
const LIST = '/pagesA/orderComment/listReviews'

/** Gives the item at this index five stars for each of the aspects. */
async function rate(screen: Screen, place: number, ...aspects: string[]) {
  for (const aspect of aspects) {
    const row = [...screen.queryAll('main > section')[place]!.querySelectorAll('.score')].find((one) => one.textContent!.includes(aspect))!
    await screen.tap([...row.querySelectorAll('[role=radio]')].at(-1)!)
  }
}
const aspects = ['描述相符', '物流服务', '商家服务']

test('an order can be reviewed once all goods are rated, and the goods page shows the review', async () => {
  const screen = await openPage(`${PAGE}?id=1009`)
  await rate(screen, 0, ...aspects)
  await screen.see('非常好')
  await rate(screen, 1, '描述相符')
  await screen.tap('提交')
  expect(screen.toasts()).toEqual(['当前存在商品未评分'])
  await rate(screen, 1, '物流服务', '商家服务')

  const first = screen.queryAll('main > section')[0]!
  await screen.tap('发货速度')
  expect(screen.query<HTMLTextAreaElement>('textarea')!.placeholder).toBe('说说发货速度怎么样吧')
  await screen.type('说说发货速度怎么样吧', '梳子很顺手')
  await screen.tap(first.querySelector('[aria-label=添加文件]')!)
  await screen.pick(new File(['x'], 'a.png', { type: 'image/png' }), new File(['y'], 'b.png', { type: 'image/png' }))
  await screen.see('可再加4张')
  expect(screen.sent.last('/file/upload')?.headers.authorization).toBeUndefined()
  await screen.tap('匿名评价')
  await screen.tap('匿名评价')

  await screen.tap('提交')
  const scores = { describeScore: 5, logisticsScore: 5, businessScore: 5 }
  expect(screen.sent.last('/product/comm/add')!.body).toEqual({
    isAnonymous: 0,
    list: [
      { orderItemId: 100900, content: '梳子很顺手', pics: expect.stringMatching(/^[^,]+,[^,]+$/), ...scores },
      { orderItemId: 100901, pics: '', ...scores },
    ],
  })
  const { path, query } = screen.route()
  expect([path, Object.keys(query)]).toEqual(['/pagesA/orderCommentSuccess/index', ['prodId']])

  await screen.tap('查看评价')
  expect(screen.route()).toEqual({ path: LIST, query: { type: '', prodId: query.prodId } })
  await screen.see('梳子很顺手')
  nav.push('/pages/commodity/index', { ids: query.prodId })
  await screen.see('梳子很顺手')
})

test('goods whose review has arrived leave the form, and what was written for the others stays', async () => {
  const screen = await openPage(`${PAGE}?id=1009`)
  for (const place of [0, 1]) await rate(screen, place, ...aspects)
  const [first, second] = screen.platform.db(orders).need(1009, '').lines
  first!.isReviewed = true
  await screen.tap('提交')
  expect(screen.toasts()).toEqual(['商品已评价'])
  await screen.gone(first!.goods.prodName)
  screen.loseReply('/product/comm/add')
  await screen.tap('提交')
  expect(second!.isReviewed).toBe(true)
  await screen.tap('提交')
  await screen.see('没有待评价的商品')
})

const line = (id: number, more: object = {}) => ({
  id,
  orderStatus: '3',
  isComment: 0,
  goodsInfo: JSON.stringify({ prodId: id * 10, prodName: `商品${id}` }),
  ...more,
})

test.each([
  [`${PAGE}?type=agent&id=7`, 'GET /dealer/order/listV2', '/dealer/product/comm/add', 'agent'],
  ['/pagesA/orderComment/warehouseOrderComment?id=7', 'POST /warehouse/order/list', '/warehouse/product/comm/add', 'wareHouse'],
])('%s loads and reviews orders of its own kind', async (page, orders, comments, type) => {
  const rows = [{ id: 7, prodId: 710, orderChildList: [line(71, { isComment: 1 }), line(72), line(73, { orderStatus: '5' })] }]
  const screen = await openPage(page, {
    before: ({ reply }) => {
      reply(orders, { code: 200, rows })
      reply(comments, { code: 900, msg: '请稍后再试' }, { once: true })
    },
  })
  // Goods that were already reviewed or returned are left out.
  expect(screen.queryAll('main > section')).toHaveLength(1)
  await rate(screen, 0, ...aspects)
  await screen.tap('提交')
  expect(screen.toasts()).toEqual(['请稍后再试'])
  await screen.see('非常好')

  screen.reply(comments, { code: 200 })
  await screen.tap('提交')
  expect(screen.sent.last(comments)!.body.list).toHaveLength(1)
  // The first item of the order was reviewed earlier, so the new review is about another one.
  const query = { type, prodId: '720' }
  expect(screen.route()).toEqual({ path: '/pagesA/orderCommentSuccess/index', query })
  await screen.tap('查看评价')
  expect(screen.route()).toEqual({ path: LIST, query })
})

test('combines the filter and the sorting of reviews', async () => {
  const screen = await openPage(`${LIST}?prodId=3`)
  const asked = () => screen.sent.last('/product/comm/1/12')!.body
  const none = { prodId: '3', isPic: '', follow: '', evaluate: '' }
  expect(asked()).toEqual({ ...none, orderBy: 2 })
  await screen.tap(/好评\(\d\)/.exec(screen.text())![0])
  await screen.tap('综合')
  expect(asked()).toEqual({ ...none, evaluate: '0', orderBy: 1 })
  await screen.tap('全部')
  expect(asked()).toEqual({ ...none, orderBy: 1 })
  await screen.tap('差评(0)')
  await screen.see('暂无评价')
  expect(screen.text()).not.toContain('综合')
})

test('shows a like once the server has accepted it, and can withdraw it', async () => {
  const review = { prodCommId: 5, username: '陈', content: '好用', createTime: '', isLike: '0', likeNum: 4 }
  const screen = await openPage(`${LIST}?type=wareHouse&prodId=3`, {
    before: ({ reply }) => reply('/warehouse/product/comm/1/12', { code: 200, rows: [review], total: 1 }),
  })
  const tapLike = async (reply: object, address: string) => {
    screen.reply(`/warehouse/product/comm/${address}`, reply)
    await screen.tap(screen.query('article footer button')!)
    return [screen.query('article footer')!.textContent, screen.toasts().at(-1)]
  }
  expect(await tapLike({ code: 900, msg: '太快了' }, 'like')).toEqual(['4', '太快了'])
  expect(await tapLike({ code: 200 }, 'like')).toEqual(['5', '点赞成功'])
  expect(await tapLike({ code: 200 }, 'isLike')).toEqual(['4', '取消点赞成功'])
  expect(screen.sent.last('/warehouse/product/comm/isLike')!.body).toEqual({ commId: 5 })
})

test.each([
  ['type=warehouse&id=7', '/pagesA/orderComment/warehouseOrderComment', { id: '7' }],
  ['type=dealer&id=7', PAGE, { type: 'agent', id: '7' }],
  ['id=7', PAGE, { id: '7' }],
  ['', '/pagesA/orderList/index', { curOrderStatus: '8', orderStatusIndex: '5' }],
])('after confirming receipt with "%s", the review opens on %s', async (given, path, query) => {
  const screen = await openPage(`/pagesA/productReceiptSuccess/index?${given}`)
  await screen.tap('立即评价')
  expect(screen.route()).toEqual({ path, query })
})
