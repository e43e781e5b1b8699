import { expect, test } from 'vitest'
import { nav } from '@/kit/nav'
import { storage } from '@/kit/storage'
import { createPlatform } from '~platform/index'
import { liveRooms } from '~platform/domains/live/records/liveRooms'
import { openPage, type Screen } from '~test/page'

const LIVE = '/pagesA/live/shopwindow'
const OWN = '/pagesA/mine/shopwindow'
const DRAFT = 'liveShowcaseList'

/** Sample goods in the format of the server's lists. */
const goodsFrom = (first: number, count: number, more = {}) =>
  Array.from({ length: count }, (_, at) => ({
    id: first + at,
    prodName: `商品${first + at}号`,
    pic: '',
    price: 20,
    liveRatio: 10,
    shopId: 3,
    shopName: '三号店',
    showcase: false,
    ...more,
  }))
const pageOf = (data: unknown[]) => ({ code: 200, data: { data, total: 99 } })
const bodies = (screen: Screen, address: string) => screen.sent.to(address).map(({ body }) => body)

test('goods for a live stream that is not created yet are kept in a draft, and can be removed from it', async () => {
  const screen = await openPage(`${LIVE}/detail?liveId=undefined`)
  expect(storage.get(DRAFT)).toEqual([])
  await screen.tap('加小黄车', { near: '星野 X20' })
  await screen.tap('加小黄车', { near: '极境 14英寸' })
  expect([screen.toasts()[0], storage.get(DRAFT)]).toEqual([
    '添加成功',
    [
      { businessId: 3, prodId: 1 },
      { businessId: 4, prodId: 2 },
    ],
  ])
  expect(screen.sent.to('/product/showcase/addV0')).toEqual([])

  await screen.tap('小黄车')
  expect(screen.route()).toEqual({ path: `${LIVE}/selection`, query: {} })
  await screen.see('小黄车（2）')
  expect(screen.sent.last('/product/list/1/2')?.body).toEqual({ prodId: '[1,2]', isShowcase: 1 })
  expect(screen.text()).toContain('赚¥359.88')
  await screen.tap('选择', { near: '星野 X20' })
  await screen.tap('移出小黄车')
  await screen.see('小黄车（1）')
  expect(storage.get(DRAFT)).toEqual([{ businessId: 4, prodId: 2 }])
  expect(screen.sent.last('/product/list/1/1')?.body).toEqual({ prodId: '[2]', isShowcase: 1 })
  // The list on the previous page is up to date, too.
  await screen.tap('首页')
  await screen.tap('加小黄车', { near: '星野 X20' })
  expect(storage.get<unknown[]>(DRAFT)).toHaveLength(2)
})

test('a live stream has its own window, shared by its pages', async () => {
  const platform = createPlatform()
  const live = platform.db(liveRooms).find({ userId: 1 })!
  const screen = await openPage(`${LIVE}/commodity/index?ids=5&liveId=${live.id}`, { platform, as: 'seller' })
  await screen.see('加小黄车')
  expect(screen.sent.last('/product/showcase/detail/5')?.body).toEqual({ liveId: String(live.id) })
  await screen.tap('加小黄车')
  await screen.see('已加入小黄车')
  expect(screen.sent.last('/product/showcase/addV0')?.body).toEqual({
    data: [{ businessId: expect.anything(), prodId: 5 }],
    liveId: String(live.id),
  })
  await screen.tap('小黄车')
  expect(screen.route().query).toEqual({ from: 'detail', liveId: String(live.id) })
  await screen.see('小黄车（1）')
  expect(screen.text()).not.toContain('首页')
  await screen.tap('全选')
  await screen.tap('移出小黄车')
  await screen.see('小黄车（0）')
  await screen.back()
  await screen.see('加小黄车')
})

test('the goods of a live stream are loaded only once the user is known', async () => {
  let tellUser = () => {}
  const screen = await openPage(`${LIVE}/selection?liveId=1`, {
    as: 'seller',
    before: ({ hold }) => (tellUser = hold('/user/getInfo')),
  })
  tellUser()
  await screen.settle()
  const filter = { prodName: '', priceSort: '', soldNumSort: '', isShowcase: '1', liveId: '1', userId: 1 }
  expect(bodies(screen, '/product/showcase/mine/1/16')).toEqual([filter])
})

test("a user's own window is filled from two lists with separate filters", async () => {
  const screen = await openPage(`${OWN}/detail`, {
    before: ({ reply }) => reply('/product/list/*/16', pageOf(goodsFrom(1, 16))),
  })
  const recommended = { categoryIndex: 0, isShowcase: '1', ratio: '10', categoryId: '', keywords: '', positiveCount: '' }
  const selectable = { ...recommended, isShowcase: '0', ratio: '' }
  expect(bodies(screen, '/product/list/1/16')).toEqual([recommended, selectable])
  await screen.tap('选品区')
  await screen.type('搜索', '手机')
  await screen.tap('好评多')
  await screen.tap('高佣金')
  expect(screen.sent.last('/product/list/1/16')?.body).toEqual({ ...selectable, keywords: '手机', positiveCount: 'desc', ratio: 'desc' })

  // Keywords that were typed but not submitted don't affect the next page. An empty page does not end the list for good.
  await screen.type('搜索', '电脑')
  screen.reply('/product/list/*/16', pageOf([]))
  await screen.scrollToEnd()
  await screen.scrollToEnd()
  expect(screen.sent.last('/product/list/3/16')?.body).toMatchObject({ keywords: '手机' })
  expect(screen.sent.to('/product/list/4/16')).toEqual([])
})

test('goods added from one list can no longer be added from the other', async () => {
  const screen = await openPage(`${OWN}/detail`)
  const goods = '星野 X20'
  await screen.tap('加入橱窗', { near: goods })
  await screen.tap('选品区')
  const card = screen.queryAll('article').find(({ textContent }) => textContent!.includes(goods))!
  expect(card.textContent).not.toContain('加入橱窗')
})

test('shops are sorted by several criteria, in the sequence in which they were chosen', async () => {
  const screen = await openPage(`${LIVE}/detail?liveId=1`)
  await screen.tap('店铺')
  await screen.tap('高佣金')
  await screen.tap('低价好卖')
  expect(screen.sent.last('/business/list/1/16')?.body).toEqual({ name: '', typeId: '', typeIndex: 0, sort: ['5', '1'] })
  await screen.tap('星野数码旗舰店')
  expect(screen.route()).toEqual({ path: `${LIVE}/commodity/detail`, query: { ids: '3', liveId: '1' } })
})

test('goods for a short video can be chosen from the window, a category or a shop', async () => {
  const screen = await openPage(`${OWN}/detail?from=shortVideo`)
  await screen.tap('推荐商品', { near: '海南贵妃芒果' })
  const entry = storage.get<{ id: number; prodId: number; prodName: string }>('shortVideoProd')!
  expect(entry.prodName).toBe('鲜到家 海南贵妃芒果')
  expect(entry.prodId).not.toBe(entry.id)
  expect(screen.sent.to('/product/showcase/mine/1/16')).toHaveLength(1)

  for (const page of [`${OWN}/productList/index?categoryIndex=0&secondCateIndex=0&categoryId=10100`, `${OWN}/commodity/detail?ids=3`]) {
    nav.push(`${page}&from=shortVideo`)
    await screen.settle()
    await screen.tap('推荐商品', { near: '星野 X20' })
    expect(storage.get('shortVideoProd')).toMatchObject({ id: 1, prodId: 1, prodName: expect.stringContaining('星野 X20') })
    await screen.back()
  }
  expect(screen.sent.to('/product/showcase/addV0')).toEqual([])
  expect(screen.sent.to('/product/showcase/mine/1/16')).toHaveLength(3)
})

test('removes only the selected goods from the window, and the next page skips none', async () => {
  const entries = goodsFrom(101, 60).map(({ shopId, ...goods }) => ({ ...goods, prodId: goods.id - 100, businessId: shopId, earn: 2 }))
  const screen = await openPage(`${OWN}/selection`, {
    before({ reply }) {
      reply('/product/showcase/mine/*', ({ path }) => {
        const [page = 1, size = 50] = path.split('/').slice(-2).map(Number)
        return { code: 200, rows: entries.slice((page - 1) * size, page * size), total: entries.length }
      })
      reply('/product/showcase/del', ({ body }) => {
        const { id } = body as { id: number[] }
        for (const one of id)
          entries.splice(
            entries.findIndex((entry) => entry.id === one),
            1,
          )
        return { code: 200 }
      })
    },
  })
  await screen.see('橱窗（60）')
  await screen.tap('选择', { near: '商品103号' })
  await screen.tap('选择', { near: '商品101号' })
  await screen.see(/已选2\s*\/50/)
  await screen.tap('移出橱窗')
  expect(screen.sent.last('/product/showcase/del')?.body).toEqual({ id: [103, 101] })
  await screen.see('橱窗（58）')
  await screen.scrollToEnd()
  for (const name of ['商品102号', '商品151号', '商品152号', '商品160号']) expect(screen.text()).toContain(name)
})

test('a search in the window finds its goods, and keeps the selection if a removal fails', async () => {
  const screen = await openPage(`${OWN}/selection`)
  await screen.tap('搜索')
  expect(screen.route().query).toEqual({ target: 'shopwindowSelection' })
  await screen.type('搜索', '芒果', { enter: true })
  await screen.see('橱窗（1）')
  expect(screen.sent.last('/product/showcase/mine/1/16')?.body).toEqual({ prodName: '芒果', priceSort: '', soldNumSort: '' })
  await screen.tap('全选')
  screen.fail('/product/showcase/del')
  await screen.tap('移出橱窗')
  await screen.see(/已选1\s*\/1/)
})

test('a category ends with a page of fewer than ten goods, and its tabs load other categories', async () => {
  const screen = await openPage(`${LIVE}/productList/index?categoryIndex=0&secondCateIndex=0&categoryId=10100`, {
    before({ reply }) {
      reply('/product/list/1/16', pageOf(goodsFrom(1, 12)))
      reply('/product/list/2/16', pageOf(goodsFrom(13, 9)))
    },
  })
  await screen.scrollToEnd()
  await screen.scrollToEnd()
  await screen.see('没有更多了')
  expect(screen.sent.to('/product/list/3/16')).toEqual([])
  expect(screen.query('[aria-selected=true]')?.textContent).toBe('手机通讯')

  screen.reply('/product/list/1/16', ({ body }) =>
    pageOf((body as { categoryId: unknown }).categoryId ? goodsFrom(50, 3) : goodsFrom(70, 3)),
  )
  await screen.tap('全部')
  await screen.see('商品70号')
  expect(screen.sent.last('/product/list/1/16')?.body).toEqual({
    keywords: '',
    price: '',
    soldNum: '',
    brandId: '',
    priceRange: ',',
    categoryId: '',
    isShowcase: '1',
  })
})

test.each([`${LIVE}/commodity/index`, `${OWN}/commodity/index`, '/pagesA/live/publish/commodity/index'])(
  '%s tells why goods are not shown',
  async (page) => {
    const screen = await openPage(`${page}?ids=5`, {
      before: ({ reply }) => {
        for (const address of ['/product/showcase/detail/5', '/product/5']) reply(address, { code: 900, msg: '商品正在审核' })
      },
    })
    await screen.see('商品正在审核')
    expect(screen.text()).not.toContain('已下架')
  },
)

test('a shop page sorts its goods, reloads them after a failure, and opens the chat', async () => {
  const screen = await openPage(`${OWN}/commodity/detail?ids=3`)
  await screen.see('近30天推广信息')
  screen.fail('/product/list/1/16')
  await screen.tap('销量')
  screen.reply('/product/list/1/16', pageOf(goodsFrom(1, 3)))
  await screen.tap('加载失败，点击重试')
  await screen.see('商品2号')
  expect(screen.sent.last('/product/list/1/16')?.body).toEqual({ shopId: '3', soldNum: 'desc', recent: '', ratio: '', isShowcase: '1' })
  await screen.tap('联系商家')
  const { path, query } = screen.route()
  expect([path, query.receiver, query.name]).toEqual(['/pagesA/message/chatPage', '3', '星野数码旗舰店'])
})

test('a product page shows promotion figures, and leads back to its shop', async () => {
  const screen = await openPage(`${OWN}/commodity/detail?ids=3`)
  await screen.tap('星野 X20 5G智能手机 轻薄长续航')
  await screen.see('预估每单赚')
  expect(screen.sent.last('/product/showcase/detail/1')?.body).toBeUndefined()
  await screen.tap('近30日')
  expect(bodies(screen, '/product/showcase/promote')).toEqual([
    { time: '7', prodId: 1 },
    { time: '30', prodId: 1 },
  ])
  await screen.tap('保障')
  await screen.see('7天无理由退货')
  await screen.tap('我知道了')
  await screen.tap('进店')
  expect(nav.pages()).toHaveLength(1)
})
