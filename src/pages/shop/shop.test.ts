import { expect, test, vi } from 'vitest'
import { setSearchQuery } from '@/core/searchQuery'
import { bus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { openPage, type Screen } from '~test/page'
import { nextSorting, unsorted, type SortOption } from './parts/goodsSorting'
import { readShopPictures } from './parts/shopPictures'

test('follows and unfollows a shop, and shows the same on all its pages', async () => {
  const screen = await openPage('/pages/shop/index?shopId=2')
  await screen.see('自营店')
  const fans = () => Number(screen.text().match(/(\d+)个粉丝/)![1])
  const before = fans()
  await screen.tap('+关注')
  expect([screen.text().includes('已关注'), fans()]).toEqual([true, before + 1])
  await screen.tap('Orvane自营旗舰店')
  expect(screen.route()).toEqual({ path: '/pages/shop/shopDetail', query: { shopId: '2' } })
  expect(fans()).toBe(before + 1)
  await screen.tap('已关注')
  expect(fans()).toBe(before)
  await screen.back()
  expect([screen.text().includes('+关注'), fans()]).toEqual([true, before])

  screen.fail('/business/favorite/add')
  await screen.tap('+关注')
  expect([screen.text().includes('+关注'), fans()]).toEqual([true, before])
})

test.each([
  ['3', '旗舰店', '1'],
  [4, '', 0],
])('shows the right badge for a shop of type %s', async (storeType, badge, isFavorite) => {
  const data = { id: 7, businessName: '小店', storeType, isFavorite, fans: 5 }
  const screen = await openPage('/pages/shop/index?shopId=7', { before: ({ reply }) => reply('/business/7', { code: 200, data }) })
  expect(screen.text()).toContain(`小店${badge}5个粉丝`)
  expect(screen.text()).toContain(isFavorite ? '已关注' : '+关注')
})

test.each([
  ['index', 4, '极境电脑专营店'],
  ['shopDetail', 5, '暖屋家电旗舰店'],
])('loads a shop again after a failure: %s', async (page, shopId, name) => {
  const screen = await openPage(`/pages/shop/${page}?shopId=${shopId}`, {
    before: ({ fail }) => fail(`/business/${shopId}`, { once: true }),
  })
  await screen.tap('加载失败，点击重试')
  await screen.see(name)
})

test('opens goods from the pictures that link to some', async () => {
  const picture = (prodId: string) => JSON.stringify({ url: '/static/logo.png', prodId })
  expect(readShopPictures(`${picture('')}^^^{damaged^^^${picture('9')}`)).toMatchObject([{ prodId: '' }, { prodId: '9' }])

  const data = { id: 7, hotPic: [picture(''), picture('9')].join('^^^') }
  const screen = await openPage('/pages/shop/index?shopId=7', { before: ({ reply }) => reply('/business/7', { code: 200, data }) })
  const [plain, linked] = screen.queryAll('.hot')
  await screen.tap(plain!)
  expect(screen.route().path).toBe('/pages/shop/index')
  await screen.tap(linked!)
  expect(screen.route()).toEqual({ path: '/pages/commodity/index', query: { ids: '9' } })
})

test('the bottom bar replaces the page and opens the chat, and the shared link leads to the goods', async () => {
  const screen = await openPage('/pages/mine/index')
  nav.push('/pages/shop/index', { shopId: 3 })
  await screen.see('星野数码旗舰店')
  await screen.tap('店铺介绍')
  await screen.tap('分类')
  expect(screen.route()).toEqual({ path: '/pages/shop/shopMenu', query: { shopId: '3' } })

  await screen.tap('客服')
  const { path, query } = screen.route()
  expect(path).toBe('/pagesA/message/chatPage')
  expect(query).toMatchObject({ msgType: '1', senderType: '1', receiver: '3', receiverType: '2', name: '星野数码旗舰店' })
  expect(decodeURIComponent(atob(query.avatar!))).toBe('/static/demo/shops/shop-3.png')
  await screen.back()

  await screen.tap('分享')
  await screen.tap('微信好友')
  await screen.see('?%7B%22shareDataUrl%22:%22/pages/shop/product%22,%22shareData%22:3,%22shareType%22:4%7D')
  await screen.back()
  await screen.back()
  await screen.back()
  expect(screen.route().path).toBe('/pages/mine/index')
})

test('opens the licence from the shop’s details', async () => {
  const screen = await openPage('/pages/shop/shopDetail?shopId=3')
  await screen.tap('商家资质')
  expect(screen.route()).toEqual({ path: '/pages/shop/shopQualifications', query: { shopId: '3' } })
  expect(screen.query<HTMLImageElement>('.licence img')?.src).toContain('/licence-1.png')
})

test('loads the licence again after a failure, and shows the logo only for a shop without one', async () => {
  const screen = await openPage('/pages/shop/shopQualifications?shopId=7', { before: ({ fail }) => fail('/business/7', { once: true }) })
  expect(screen.query('.licence')).toBeNull()
  screen.reply('/business/7', { code: 200, data: { id: 7, licenseImageId: '' } })
  await screen.tap('加载失败，点击重试')
  expect(screen.query<HTMLImageElement>('.licence img')?.src).toContain('/static/logo.png')
})

test.each<[string, (screen: Screen) => unknown]>([
  ['a tap', (screen) => screen.tap('加载失败，点击重试')],
  ['the network comes back', () => bus.emit('netWorkStatusChange', true)],
])('reports a licence picture that fails to load, and loads it again after %s', async (_, again) => {
  const screen = await openPage('/pages/shop/shopQualifications?shopId=3')
  const picture = () => screen.query<HTMLImageElement>('.licence img')
  picture()!.dispatchEvent(new Event('error'))
  await screen.see('加载失败')
  await again(screen)
  await screen.gone('加载失败')
  expect(picture()?.src).toContain('/licence-1.png')
})

test.each<[SortOption[], 'asc' | 'desc', string[]]>([
  [['销量', '销量', '销量'], 'desc', ['/desc', '/asc', '/desc']],
  [['销量', '销量', '综合'], 'asc', ['/asc', '/desc', '/']],
  [['价格', '价格', '价格', '销量', '价格'], 'asc', ['desc/', 'asc/', 'desc/', '/asc', 'desc/']],
  [['价格', '新品', '价格'], 'desc', ['desc/', '/', 'desc/']],
])('sorts correctly after taps on %j, with sales starting at %s', (taps, firstSold, expected) => {
  let sorting = unsorted
  const sent = taps.map((entry) => {
    sorting = nextSorting(sorting, entry, firstSold)
    return `${sorting.price}/${sorting.soldNum}`
  })
  expect(sent).toEqual(expected)
})

const goodsOf = (name: string) => ({ code: 200, data: [{ id: name, prodName: name, price: 5, pic: '' }] })
const categories = {
  code: 200,
  data: [
    {
      shopCategoryId: 1,
      shopCategoryName: '茶',
      children: [
        { shopCategoryId: 11, shopCategoryName: '绿茶' },
        { shopCategoryId: 12, shopCategoryName: '红茶' },
      ],
    },
    { shopCategoryId: 2, shopCategoryName: '杯', children: null },
  ],
}

test('shows the categories of a shop and their goods', async () => {
  const screen = await openPage('/pages/shop/shopMenu?shopId=7', {
    before({ reply }) {
      reply('/product/categoryByShop/7', categories)
      reply('/product/getProd/shopCateId', ({ body }) => goodsOf(`商品${body.cateId}`))
    },
  })
  const sent = () => screen.sent.last('/product/getProd/shopCateId')?.body
  expect(sent()).toEqual({ cateId: 11, shopId: '7', price: null, soldNum: null })
  await screen.tap('红茶')
  await screen.see('商品12')
  await screen.tap('价格')
  expect(sent()).toEqual({ cateId: 12, shopId: '7', price: 'desc', soldNum: '' })

  await screen.tap('杯')
  await screen.see('商品2')
  expect(sent()).toEqual({ cateId: 2, shopId: '7', price: '', soldNum: '' })
  expect(screen.text()).not.toContain('绿茶')
  await screen.tap('商品2')
  expect(screen.route()).toEqual({ path: '/pages/commodity/index', query: { ids: '商品2' } })
})

test('drops a late reply for an earlier category', async () => {
  let arrive = () => {}
  const screen = await openPage('/pages/shop/shopMenu?shopId=7', {
    before({ reply, hold }) {
      reply('/product/categoryByShop/7', categories)
      arrive = hold('/product/getProd/shopCateId', goodsOf('绿茶一号'))
    },
  })
  screen.reply('/product/getProd/shopCateId', goodsOf('杯子一号'))
  await screen.tap('杯')
  await screen.see('杯子一号')
  arrive()
  await screen.settle()
  expect(screen.text()).not.toContain('绿茶一号')
})

test('loads the categories again after a failure, and says if a shop has none', async () => {
  const screen = await openPage('/pages/shop/shopMenu?shopId=7', {
    before: ({ fail }) => fail('/product/categoryByShop/7', { once: true }),
  })
  screen.reply('/product/categoryByShop/7', { code: 200, data: [] })
  await screen.tap('加载失败，点击重试')
  await screen.see('暂无商品')
  expect(screen.sent.to('/product/getProd/shopCateId')).toEqual([])
})

const searches = (screen: Screen) =>
  screen.sent.to('/product/list/*').map(({ path, body }) => [path.split('/')[3], body.keywords, body.price, body.soldNum])

test('sorts the search results of a shop, and searches again for new keywords', async () => {
  vi.useFakeTimers()
  const screen = await openPage('/pages/searchPage/index?target=shopProduct&shopId=2')
  await screen.type('输入关键字', '手', { enter: true })
  expect(screen.route().path).toBe('/pages/shop/searchResult')
  expect(screen.sent.last('/product/list/*')?.body).toEqual({ shopId: '2', keywords: '手', price: null, soldNum: null })
  await screen.tap('综合')
  await screen.tap('销量')
  await screen.tap('销量')
  expect(searches(screen)).toEqual([
    ['1', '手', null, null],
    ['1', '手', '', 'asc'],
    ['1', '手', '', 'desc'],
  ])

  await screen.wait(500)
  await screen.tap('手')
  expect(screen.route()).toEqual({ path: '/pages/searchPage/sonIndex', query: { target: 'shopProduct', searchValue: '手' } })
  await screen.wait(500)
  await screen.type('输入关键字', '没有这样的', { enter: true })
  expect(screen.route().path).toBe('/pages/shop/searchResult')
  expect(searches(screen).slice(3)).toEqual([['1', '没有这样的', '', 'desc']])
  await screen.see('没有相关商品')

  nav.push('/pages/commodity/index', { ids: 1 })
  await screen.back()
  const count = searches(screen).length
  await screen.settle()
  expect(searches(screen)).toHaveLength(count)
})

test('opens the results without a search page before them', async () => {
  setSearchQuery('orderList', '茶')
  const screen = await openPage('/pages/shop/searchResult?shopId=2')
  expect(searches(screen)).toEqual([['1', '', null, null]])
})
