import { expect, test, vi } from 'vitest'
import { createCart } from '~test/cart'
import { readOrderDraft } from '@/core/orderDraft'
import { setSearchQuery } from '@/core/searchQuery'
import { openPage, type Screen } from '~test/page'
import { userAddresses } from '~platform/domains/places/addressBook'
import { products } from '~platform/domains/mall/records/goods'
import { basketRows } from '~platform/domains/mall/records/orders'

const bag = { prodId: 7, price: 0.1, count: 3 }
const bed = { prodId: 14, price: 0.2 }
const ball = { prodId: 16, price: 19.9 }
const names = { bag: '远途 通勤托特手提包', bed: '栖木 北欧实木双人床', ball: '野径 7号室内外篮球' }

const cart = '/pages/shoppingCart/index'
const pushedCart = '/pages/shoppingCart/unTarbarIndex'
const openCart = (lines: Parameters<typeof createCart>[0], url = cart) => openPage(url, { platform: createCart(lines) })

const isOn = (screen: Screen, name: string) => screen.query(`[aria-label="${name}"]`)?.getAttribute('aria-checked') === 'true'
const total = (screen: Screen) => screen.text().match(/合计：(￥[\d.]+)/)?.[1]
const bodies = (screen: Screen, action: string) => screen.sent.to(`/product/basket/${action}`).map(({ body }) => body)

test('selects a line, a shop or everything, with totals exact to the cent', async () => {
  const screen = await openCart([{ ...bag, isSelected: true }, bed, ball])
  await screen.see('购物车（3）')
  expect(total(screen)).toBe('￥0.30')

  await screen.tap(`选择${names.bed}`)
  expect([total(screen), isOn(screen, '全选Orvane自营旗舰店'), isOn(screen, '全选林夏的生活馆')]).toEqual(['￥0.50', true, false])
  await screen.tap('全选')
  await screen.see('已选3件，合计：￥20.40')
  await screen.tap('全选Orvane自营旗舰店')
  await screen.see('已选1件，合计：￥19.90')

  // The server has saved the same selection.
  await screen.tap('全选')
  const again = await openPage(cart, { platform: screen.platform })
  await again.see('已选3件，合计：￥20.40')
})

test('shows a selection before the server replies, and undoes it if the server refuses', async () => {
  const screen = await openCart([bag, ball])
  const arrive = screen.hold('/product/basket/check', { code: 500, msg: '系统繁忙' })
  await screen.tap(`选择${names.ball}`)
  expect(total(screen)).toBe('￥19.90')
  await arrive()
  expect(total(screen)).toBe('￥0.00')
  expect(screen.toasts()).toContain('系统繁忙')
})

test('sends changes in the order of the taps, and ignores a late reply with an older cart', async () => {
  const screen = await openCart([{ ...bag, isSelected: true }])
  const update = screen.hold('/product/basket/update', { code: 200 })
  const list = screen.hold('/product/basket/list', { code: 200, data: [] })
  await screen.tap('增加')
  await screen.tap('增加')
  expect(total(screen)).toBe('￥0.50')
  await update()
  await list()
  expect(bodies(screen, 'update').map(({ basketCount }) => basketCount)).toEqual([4, 5])
  expect(total(screen)).toBe('￥0.50')
  expect(screen.toasts()).toEqual([])
})

test('selects a line whose quantity changes, and restores the server’s quantity after a refusal', async () => {
  const screen = await openCart([{ ...bag, stock: 4 }])
  await screen.tap('增加')
  await screen.see('已选1件，合计：￥0.40')
  await screen.tap('增加')
  expect(screen.toasts()).toEqual(['已到达库存上限~'])

  const arrive = screen.hold('/product/basket/update', { code: 900, msg: '商品限购4件' })
  await screen.tap('减少')
  await screen.see('价格计算中...')
  await arrive()
  await screen.gone('价格计算中...')
  await screen.see('合计：￥0.40')
  expect(screen.toasts()).toContain('商品限购4件')

  const crowded = await openCart([{ ...bag, count: 8, stock: 3 }])
  await crowded.tap('减少')
  await crowded.see('合计：￥0.30')
})

test('the minus at a quantity of 1 opens the quantity popup, or asks whether to remove the line', async () => {
  const tab = await openCart([ball])
  await tab.tap('减少')
  await tab.see('修改购买数量')
  await tab.back()
  expect(tab.route().path).toBe(cart)

  const pushed = await openCart([ball, bed], pushedCart)
  await pushed.tap('减少', { near: names.ball })
  await pushed.see('确定删除该商品吗？')
  await pushed.tap('取消')
  await pushed.see(names.ball)
  await pushed.tap('减少', { near: names.ball })
  await pushed.tap('确定')
  await pushed.gone(names.ball)
  expect(pushed.toasts()).toEqual(['删除成功'])
})

test('reports goods as removed or added to the favourites only after code 200', async () => {
  const screen = await openCart([ball])
  screen.reply('/product/basket/del', { code: 900 }, { once: true })
  await screen.tap('删除')
  await screen.see(names.ball)
  screen.reply('/product/favourite', { code: 900, msg: '收藏夹已满' }, { once: true })
  await screen.tap('移入收藏夹')
  await screen.tap('移入收藏夹')
  await screen.tap('删除')
  await screen.see('购物车空空如也~')
  expect(screen.toasts()).toEqual(['删除失败', '收藏夹已满', '收藏成功', '删除成功'])
  await screen.see('为你推荐')
})

test('adds the selected lines to the favourites together, and removes them together', async () => {
  const screen = await openCart([bag, bed, ball])
  await screen.tap('管理')
  for (const button of ['移入收藏夹', '删除'])
    await screen.tap(screen.queryAll('.footer button').find(({ textContent }) => textContent === button)!)
  expect(screen.toasts()).toEqual(['您还没有选择商品哦', '您还没有选择商品哦'])

  await screen.tap('全选Orvane自营旗舰店')
  await screen.tap('移入收藏夹')
  expect(screen.sent.last('/product/favourite')?.body).toEqual({ prodId: '7,14', ignore: 1 })
  await screen.tap(screen.queryAll('.footer button').at(-1)!)
  await screen.see('购物车（1）')
  expect(bodies(screen, 'del')).toHaveLength(1)
  await screen.tap('退出管理')
  await screen.see('结算')
})

test('goes to the checkout with the selected lines and the address', async () => {
  const screen = await openCart([bag, ball])
  await screen.tap('结算')
  await screen.tap('全选林夏的生活馆')
  await screen.tap('结算')
  expect(screen.toasts()).toEqual(['您还没有选择商品哦'])
  expect(screen.route()).toEqual({ path: '/pagesA/orderCheck/index', query: { addressId: '4' } })
  expect(readOrderDraft()).toMatchObject([{ prodId: 16, basketCount: 1, shopName: '林夏的生活馆', sku: { price: 19.9 } }])

  // A different address stays selected on the way to the checkout and back.
  await screen.back()
  await screen.tap('枫林花园')
  await screen.tap('星河科技园')
  await screen.tap('确定')
  for (let time = 0; time < 2; time += 1) {
    await screen.tap('结算')
    expect(screen.route().query).toEqual({ addressId: '5' })
    await screen.back()
  }

  const platform = createCart([{ ...ball, isSelected: true }])
  platform.db(userAddresses).removeAll(() => true)
  const withoutAddress = await openPage(cart, { platform })
  await withoutAddress.see('填写收货地址')
  await withoutAddress.tap('结算')
  expect([withoutAddress.toasts(), withoutAddress.route().path]).toEqual([['请填写收货地址'], cart])
})

test('reloads the cart when the user returns to the app', async () => {
  const screen = await openCart([{ ...bag, isSelected: true }, ball])
  screen.platform.db(basketRows).removeAll(({ prodId }) => prodId === bag.prodId)
  const isHidden = vi.spyOn(document, 'hidden', 'get')
  for (const now of [true, false]) {
    isHidden.mockReturnValue(now)
    document.dispatchEvent(new Event('visibilitychange'))
    await screen.settle()
  }
  expect(screen.text()).toContain('购物车（1）')
})

test('does not ask for a new address if the existing one failed to load', async () => {
  const platform = createCart([{ ...ball, isSelected: true }])
  const screen = await openPage(cart, { platform, before: ({ fail }) => fail('/user/getAddress') })
  expect(screen.text()).not.toContain('填写收货地址')
  await screen.tap('结算')
  expect(screen.route()).toEqual({ path: '/pagesA/orderCheck/index', query: { addressId: '' } })
})

test('opens the SKU popup with the values of its cart line', async () => {
  const screen = await openCart([
    { ...bag, isSelected: true },
    { ...ball, count: 2 },
  ])
  await screen.tap('焦糖棕')
  await screen.see('已选：焦糖棕')
  await screen.tap('关闭')
  await screen.tap('经典款')
  await screen.see('已选：经典款')
  await screen.tap('限定款')
  await screen.tap('确定')
  await screen.gone('已选：')
  expect(screen.sent.last('/product/basket/update')?.body).toMatchObject({ basketCount: 2, skuId: 16001 })
  await screen.see('已选2件')
})

test('lists unavailable goods separately, and leaves them out of all counts', async () => {
  const platform = createCart([
    { ...bag, isSelected: true },
    { ...ball, isSelected: true },
  ])
  platform.db(products).need(16, '').skuList = []
  const screen = await openPage(cart, { platform })
  await screen.see('购物车（1）')
  await screen.see('已选1件，合计：￥0.30')
  expect(screen.text()).not.toContain('林夏的生活馆')
  await screen.tap('清空')
  await screen.gone('失效商品')
  await screen.see('购物车（1）')
})

test('lists the goods of a closed shop separately', async () => {
  const screen = await openPage(cart, {
    platform: createCart([bag, ball]),
    before: ({ reply }) =>
      reply('/product/basket/list', async (_, ask) => {
        const { data, ...rest } = await (await ask()).json()
        return { ...rest, data: [{ ...data[0], shop: null }, ...data.slice(1)] }
      }),
  })
  await screen.see('失效商品1件')
  await screen.see(names.ball)
  await screen.tap('清空')
  expect(screen.sent.last('/product/basket/del')).toBeTruthy()
})

test('can load the cart again after a failure, and keeps it when a later load fails', async () => {
  const screen = await openPage(cart, { platform: createCart([bag]), before: ({ fail }) => fail('/product/basket/list', { once: true }) })
  await screen.tap('加载失败，点击重试')
  await screen.see(names.bag)
  screen.reply('/product/basket/list', { code: 500, msg: '系统繁忙' })
  await screen.tap(`选择${names.bag}`)
  await screen.see('已选1件，合计：￥0.30')
})

test('shows three tiles and an expand button if there are more than four lines', async () => {
  const goods = [bag, bed, ball, { prodId: 2, price: 1 }, { prodId: 18, price: 1 }].map((line) => ({ ...line, isSelected: true }))
  const screen = await openCart(goods)
  const tiles = () => screen.queryAll('.tiles [role=checkbox]').length
  await screen.tap('查看明细')
  expect(tiles()).toBe(3)
  await screen.tap('已选5件')
  expect(tiles()).toBe(5)
  await screen.tap(screen.queryAll('.tiles [role=checkbox]')[0]!)
  await screen.see('已选4件')
  expect(tiles()).toBe(5)
  await screen.back()
  await screen.gone('金额明细')
  await screen.tap('查看明细')
  expect(tiles()).toBe(4)
})

test('keeps the keywords of a search through every change, and takes new ones', async () => {
  const platform = createCart([bag, bed, ball])
  const screen = await openPage(cart, { platform })
  setSearchQuery('shoppingCart', '篮球')
  await screen.tap('搜索')
  await screen.type('输入关键字', '篮球', { enter: true })
  await screen.see(names.ball)
  expect(screen.text()).not.toContain(names.bag)
  await screen.tap('全选')
  await screen.see('已选1件，合计：￥19.90')
  expect(bodies(screen, 'list').slice(-2)).toEqual([{ keywords: '篮球' }, { keywords: '篮球' }])

  setSearchQuery('shoppingCart', '没有的东西')
  await screen.tap(names.ball)
  await screen.back()
  await screen.see('购物车空空如也~')
})

test('goods that were paid for leave the search results, where they could be ordered again', async () => {
  const screen = await openCart([{ ...ball, isSelected: true }], '/pages/shoppingCart/shoppingCartSearchPage')
  await screen.tap('结算')
  await screen.see('应付')
  await screen.settle()
  await screen.tap('提交订单')
  await screen.tap('余额')
  await screen.tap('支付')
  await screen.see('支付成功')
  await screen.back()
  await screen.see('购物车空空如也~')
})
