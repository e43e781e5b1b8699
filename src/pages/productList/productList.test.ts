import { expect, test, vi } from 'vitest'
import { setSearchQuery } from '@/core/searchQuery'
import { nav } from '@/kit/nav'
import { storage } from '@/kit/storage'
import { openPage, type Screen } from '~test/page'
import { filterFromQuery, toProductFilter } from '@/components/goods/search/goodsFilter'

const lists = (screen: Screen) => screen.sent.to('/product/list/*')
const latest = (screen: Screen) => lists(screen).at(-1)!.body
const goodsOf = (count: number, name = '商品') => ({
  code: 200,
  data: {
    data: Array.from({ length: count }, (_, id) => ({ id: `${name}${id}`, prodName: `${name}${id}`, pic: '', price: 5 })),
    total: count,
  },
})

test.each([
  [{ categoryId: 'undefined' }, {}, { categoryId: '', priceRange: '0,' }],
  [{ categoryId: '7' }, { highest: '50', tag: 'new' }, { categoryId: '7', tag: 'new', priceRange: '0,50' }],
  [{}, { lowest: '10', brandId: 3 }, { brandId: 3, priceRange: '10,' }],
  [{}, { lowest: '1000', highest: '99.5' }, { priceRange: '99.5,1000' }],
])('builds the request from the query %j and the filter %j', (query, filter, sent) => {
  expect(toProductFilter({ ...filterFromQuery(query), ...filter })).toMatchObject(sent)
})

test('a guest lists, sorts and opens goods', async () => {
  const screen = await openPage('/pages/productList/index?swiperKeyword=手机', { as: null })
  expect(lists(screen)).toHaveLength(1)
  expect(lists(screen)[0]!.headers.authorization).toBeUndefined()
  expect(latest(screen)).toEqual({ keywords: '手机', price: '', soldNum: '', priceRange: '0,', brandId: '', categoryId: '', tag: '' })

  const orders = []
  for (const tap of ['销量', '销量', '价格', '综合', '价格', '价格']) {
    await screen.tap(tap)
    orders.push(`${tap} ${latest(screen).soldNum}/${latest(screen).price}`)
  }
  expect(orders).toEqual(['销量 asc/', '销量 desc/', '价格 /asc', '综合 /', '价格 /asc', '价格 /desc'])

  const count = lists(screen).length
  await screen.tap('大图显示')
  await screen.tap('列表显示')
  expect(lists(screen)).toHaveLength(count)
  await screen.tap(screen.query('.row')!)
  expect(screen.route().path).toBe('/pages/commodity/index')
})

test('applies the filter only when it is confirmed', async () => {
  const screen = await openPage('/pages/productList/index?categoryId=10100&tag=new')
  const before = lists(screen).length
  await screen.tap('筛选')
  await screen.type('最低价', '1a0.5.5')
  await screen.type('最高价', '900')
  await screen.tap('鹿鸣')
  await screen.tap('电脑办公')
  await screen.back()
  await screen.gone('价格区间')
  await screen.tap('筛选')
  expect(screen.query<HTMLInputElement>('[placeholder=最低价]')!.value).toBe('')

  await screen.type('最低价', '1a0.5.5')
  await screen.tap('鹿鸣')
  await screen.tap('展开', { near: '品类' })
  await screen.tap('汽车用品')
  expect(lists(screen)).toHaveLength(before)
  await screen.tap('确定')
  const { data } = (await (await fetch('/api/product/cache')).json()) as { data: { brands: { id: number; brandName: string }[] } }
  const brandId = data.brands.find(({ brandName }) => brandName === '鹿鸣')!.id
  expect(latest(screen)).toMatchObject({ priceRange: '10.55,', brandId, categoryId: 200000, tag: 'new' })

  await screen.tap('筛选')
  await screen.tap('重置')
  expect(lists(screen)).toHaveLength(before + 1)
  await screen.tap('确定')
  expect(latest(screen)).toEqual({ keywords: '', price: '', soldNum: '', priceRange: '0,', brandId: '', categoryId: '' })
})

test('loads pages up to the end, and drops the reply to an earlier sort order', async () => {
  const screen = await openPage('/pages/productList/index', { before: ({ reply }) => reply('/product/list/1/10', goodsOf(10)) })
  screen.reply('/product/list/2/10', goodsOf(0))
  await screen.scrollToEnd()
  await screen.see('没有更多了')
  expect(lists(screen).map(({ path }) => path)).toEqual(['/product/list/1/10', '/product/list/2/10'])

  const arrive = screen.hold('/product/list/1/10', goodsOf(1, '旧的'))
  const scroller = screen.query('.page-scroller')!
  scroller.scrollTop = 500
  await screen.tap('销量')
  expect(scroller.scrollTop).toBe(0)
  screen.reply('/product/list/1/10', goodsOf(1, '新的'))
  await screen.tap('价格')
  await screen.see('新的0')
  await arrive()
  expect(screen.text()).not.toContain('旧的')
})

test('loads a failed page again on tap', async () => {
  const screen = await openPage('/pages/productList/index', { before: ({ fail }) => fail('/product/list/1/10', { once: true }) })
  await screen.tap('加载失败，点击重试')
  await screen.see('人已买')
})

test('takes the keywords from the search page, and replaces the list when there are new ones', async () => {
  vi.useFakeTimers()
  setSearchQuery('orderList', '茶')
  setSearchQuery('product', '手机')
  const screen = await openPage('/pages/productList/index')
  expect(lists(screen).map(({ body }) => body.keywords)).toEqual(['手机'])
  await screen.tap('手机', { near: '综合' })
  expect(screen.route().path).toBe('/pages/productList/index') // This was the second half of a double tap.

  await screen.wait(500)
  await screen.tap('清空')
  await screen.tap('关键字搜索')
  expect(screen.route()).toEqual({ path: '/pages/searchPage/sonIndex', query: { target: 'product', searchValue: '' } })
  await screen.back()
  expect(lists(screen)).toHaveLength(1)

  setSearchQuery('product', '耳机')
  nav.push('/pagesA/mine/receivAddress')
  await screen.settle()
  await screen.back()
  expect(lists(screen).map(({ body }) => body.keywords)).toEqual(['手机', '耳机'])

  // These keywords do not filter a category that is opened from here.
  nav.push('/pages/productList/index', { categoryId: 20000 })
  await screen.settle()
  expect(latest(screen)).toMatchObject({ keywords: '', categoryId: '20000' })
  await screen.back()
  expect(storage.get('searchQuery')).toBeUndefined()
})
