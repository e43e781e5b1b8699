import { expect, test, vi } from 'vitest'
import { readOrderDraft } from '@/core/orderDraft'
import { appSettings } from '@/core/settings'
import { globalStore } from '@/core/store'
import { nav } from '@/kit/nav'
import { createPlatform } from '~platform/index'
import { products } from '~platform/domains/mall/records/goods'
import { orders } from '~platform/domains/mall/records/orders'
import { openPage } from '~test/page'

const PAGE = '/pages/commodity/index'

test('shows the goods, and takes the chosen specification to the checkout', async () => {
  const screen = await openPage(`${PAGE}?ids=1&liveId=9`)
  for (const text of [
    '星野 X20 5G智能手机',
    '￥2999.00',
    '12款',
    '已选：曜石黑 标准版 官方标配',
    '评价(7)',
    '星野数码旗舰店',
    '热销榜单推荐',
    '枫林花园6幢',
  ])
    await screen.see(text)
  await screen.tap('购买')
  await screen.tap('高配版')
  await screen.see('￥3299.00')
  await screen.tap('增加')
  await screen.see('￥6598.00')
  await screen.tap('确定')
  expect(screen.route().path).toBe('/pagesA/orderCheck/index')
  expect(readOrderDraft()).toMatchObject([
    { prodId: 1, basketCount: 2, liveId: '9', shopName: '星野数码旗舰店', sku: { skuName: '曜石黑 高配版 官方标配' } },
  ])
})

test.each([
  ['showcaseId=7', { showcaseId: '7' }],
  ['shortVideoUserId=7', { showcaseId: '7' }],
  ['liveId=9', { liveId: '9' }],
])('goods from the cart are still credited to whoever recommended them: %s', async (query, origin) => {
  const screen = await openPage(`${PAGE}?ids=1&${query}`)
  await screen.tap('加入购物车')
  await screen.tap(screen.queryAll('button').findLast(({ textContent }) => textContent!.trim() === '加入购物车')!)
  nav.push('/pages/shoppingCart/unTarbarIndex')
  await screen.see('购物车（')
  await screen.tap('选择星野 X20 5G智能手机 轻薄长续航')
  await screen.tap('结算')
  await screen.tap('提交订单')
  await screen.see('支付宝')
  // A change of the checkout replaces the order, whose goods have left the cart.
  await screen.tap('关闭')
  await screen.tap('增加')
  await screen.see('6151.00')
  await screen.tap('提交订单')
  await screen.see('支付宝')
  const bought = screen.platform
    .db(orders)
    .list()
    .flatMap(({ lines }) => lines)
    .filter(({ goods }) => goods.prodId === 1)
  expect(bought.slice(-2)).toMatchObject([
    { status: 4, ...origin },
    { status: 6, ...origin },
  ])
})

test('tapping a specification’s picture enlarges it and selects it in the popup', async () => {
  vi.useFakeTimers()
  const screen = await openPage(`${PAGE}?ids=1`)
  await screen.tap('云雾白 标准版 含两年延保')
  await screen.see('已选：云雾白 标准版 含两年延保')
  expect(screen.query('[data-section=commodity]')?.textContent).toContain('￥3198.00')
  // The carousel's autoplay would take longer to get there.
  await screen.wait(100)
  expect(screen.text()).toContain('4/5')
  await screen.tap('购买')
  await screen.see('￥3198.00')
})

test('shows a sold-out specification, but opens the popup with one that is in stock', async () => {
  const platform = createPlatform()
  const { skuList } = platform.db(products).get(1)!
  const soldOut = skuList[5]!
  soldOut.actualStocks = 0
  const screen = await openPage(`${PAGE}?ids=1`, { platform })
  await screen.tap(skuList[2]!.skuName)
  await screen.tap('购买')
  await screen.tap('关闭')
  await screen.tap(soldOut.skuName)
  await screen.see(`已选：${soldOut.skuName}`)
  await screen.tap('购买')
  const first = skuList.find(({ actualStocks }) => actualStocks > 0)!
  await screen.see(new RegExp(`合计：\\s*￥${first.price}`))
  expect(screen.toasts()).toEqual(['该规格已售罄，请重新选择'])
  expect(screen.text().split(`已选：${first.skuName}`)).toHaveLength(3)
  await screen.tap('确定')
  expect(readOrderDraft()).toMatchObject([{ skuId: first.id, basketCount: 1 }])
})

test.each([
  ['', '/product/1', '/product/comm/1/10', ['物流', '购买', '热销榜单推荐'], []],
  ['&type=agent&isAgent=true', '/dealer/region/product/1', '/dealer/product/comm/1/10', ['￥2549.15'], ['物流', '购买\n', '热销榜单推荐']],
  ['&type=agent', '/product/1', '/dealer/product/comm/1/10', ['物流'], []],
  ['&isAgent=true', '/dealer/region/product/1', '/product/comm/1/10', [], ['物流']],
])('"type" picks the reviews, "isAgent" the goods record: %s', async (query, record, reviews, shown, hidden) => {
  const screen = await openPage(`${PAGE}?ids=1${query}`)
  await screen.see('评价(')
  expect([record, reviews].map((address) => screen.sent.to(address).length)).toEqual([1, 1])
  for (const text of shown) expect(screen.text()).toContain(text)
  for (const text of hidden) expect(screen.text()).not.toContain(text)
})

test('opens and closes the guarantee details', async () => {
  const screen = await openPage(`${PAGE}?ids=5`)
  await screen.tap('保障')
  await screen.see('保障说明')
  await screen.tap('我知道了')
  await screen.gone('保障说明')
})

test('adds and removes a favourite', async () => {
  const screen = await openPage(`${PAGE}?ids=1`)
  await screen.tap('收藏')
  await screen.tap('收藏')
  expect(screen.toasts()).toEqual(['收藏成功', '收藏取消'])
  expect(screen.sent.last('/product/favourite')?.body).toEqual({ prodId: '1', shopId: '3' })
  screen.fail('/product/favourite')
  await screen.tap('收藏')
  expect(screen.query('[aria-label=收藏]')!.getAttribute('aria-pressed')).toBe('false')
})

test('opens a chat with the seller about these goods', async () => {
  const screen = await openPage(`${PAGE}?ids=1`)
  await screen.tap('客服')
  const { path, query } = screen.route()
  expect(path).toBe('/pagesA/message/chatPage')
  expect(query).toMatchObject({
    msgType: '1',
    senderType: '1',
    receiver: '3',
    receiverType: '2',
    name: '星野数码旗舰店',
    id: '1',
    isStore: 'true',
    isAgent: 'false',
  })
  expect(decodeURIComponent(atob(query.avatar!))).toBe('/static/demo/shops/shop-3.png')
})

test('shares the goods as a link, a share code and a QR code', async () => {
  const links: string[] = []
  window.orvaneShell = { shareToWechat: async ({ link }) => links.push(link) > 0 }
  const screen = await openPage(`${PAGE}?ids=1`)
  await screen.tap('分享')
  await screen.tap('微信好友')
  delete window.orvaneShell
  expect(links).toEqual([
    `${appSettings.shareUrl}?%7B%22shareDataUrl%22:%22/pages/commodity/index%22,%22shareData%22:1,%22shareType%22:1%7D`,
  ])
  await screen.tap('复制链接')
  expect(screen.sent.last('/user/clipboard/encrpt')?.body).toMatchObject({ appName: 'orvanetess', sort: 'product', id: 1 })
  await screen.tap('分享二维码')
  await screen.see('保存二维码')
  // The back key closes an open sheet before it leaves the page.
  await screen.back()
  await screen.gone('保存二维码')
  expect(screen.route().path).toBe(PAGE)
})

test('says why goods cannot be bought', async () => {
  const missing = await openPage(`${PAGE}?ids=99999`)
  await missing.see('商品不存在或已下架')

  const soldOut = await openPage(`${PAGE}?ids=37`)
  await soldOut.see('已售罄')
  expect(soldOut.text()).not.toContain('加入购物车')

  const empty = await openPage(`${PAGE}?ids=100001&type=wareHouse&totalStocks=0`)
  expect(empty.toasts()).toEqual(['该商品库存为0'])
  expect(empty.sent.to('/warehouse/product/*')).toEqual([])
})

test.each([
  [
    'a lost connection',
    '加载失败',
    () => {
      throw new TypeError('Failed to fetch')
    },
  ],
  ['a server error', '系统繁忙', { code: 500, msg: '系统繁忙' }],
  ['an empty reply', '商品不存在或已下架', { code: 200, msg: '操作成功', data: null }],
])('offers to load the goods again after %s', async (_, words, answer) => {
  const screen = await openPage(`${PAGE}?ids=1`, { before: ({ reply }) => reply('/product/1', answer, { once: true }) })
  expect(screen.query('main')?.textContent ?? screen.text()).toContain(words)
  await screen.tap('重试')
  await screen.see('星野 X20 5G智能手机')
  await screen.see(/物流\s*浙江省/)
})

test('shows the tapped card at once, and opens the popup before the record has loaded', async () => {
  const screen = await openPage(`${PAGE}?ids=1`)
  const record = { ...screen.platform.db(products).get(2)!, shopName: '', shopLogo: '' }
  const arrive = screen.hold('/product/2', { code: 200, data: record })
  nav.push(PAGE, { ids: 2 }, { payload: { id: 2, prodName: '一台笔记本', pic: '/laptop.png', price: 4599 } })
  await screen.settle()
  expect(screen.text()).toMatch(/￥4599.00[^]*一台笔记本/)
  await screen.tap('购买')
  await screen.see('请选择规格')
  await arrive()
  await screen.see(`已选：${record.skuList.find(({ actualStocks }) => actualStocks)!.skuName}`)
})

test('shows only the media of the description, in their order', async () => {
  const platform = createPlatform()
  const content =
    '<ul><li type="images"><img src="/a.png?x=1&amp;y=2"></li><li type="video"><video src="/b.mp4" poster="/b.png"></video></li></ul>'
  Object.assign(platform.db(products).get(1)!, { content, imgs: '/a.png,,/b.mp4,' })
  const screen = await openPage(`${PAGE}?ids=1`, { platform })
  const media = [...screen.query('[data-section=commodityDetail]')!.querySelectorAll('img')].map((picture) => picture.getAttribute('src'))
  expect(media.slice(0, 2)).toEqual(['/a.png?x=1&y=2', '/b.png'])
  expect(screen.queryAll('.van-swipe-item')).toHaveLength(2)
  await screen.tap(screen.query('[data-section=commodityDetail] .video')!)
  expect(screen.route()).toEqual({ path: '/pagesA/message/chatPageVideo', query: { video: '/b.mp4' } })
  // Browsers fire `timeupdate` once more after the player has been removed.
  const player = screen.query('main > video')!
  await screen.back()
  player.dispatchEvent(new Event('timeupdate'))
})

test('shows where warehouse goods are picked up', async () => {
  const address = '{"city_name":"杭州市","area_name":"西湖区","street_name":"文苑路66号"}'
  const screen = await openPage('/pages/login/index')
  globalStore.warehouseStoreInfomation = { address, dis: '1.2km', latitude: '30.2', longitude: '120.1', businessName: '西湖自云仓' }
  nav.push(PAGE, { ids: 100001, type: 'wareHouse', totalStocks: 9 })
  await screen.see('杭州市西湖区文苑路66号 | 距您1.2km')
  await screen.tap('自提地址')
  await screen.see('高德地图')
})
