import { expect, test, vi } from 'vitest'
import { globalStore } from '@/core/store'
import { bus } from '@/kit/bus'
import { createPlatform } from '~platform/index'
import { lifeServices } from '~platform/domains/life/records/services'
import { localBaskets } from '~platform/domains/localShops/records'
import { demoUser } from '~platform/domains/people/records'
import { openPage, type Screen } from '~test/page'

const STORE = '/pagesA/lifeServices/store'
const SHOP = 3

/**
 * Opens a shop whose first service has a different price than its SKU. `counts` fills the buyer's basket with its first services.
 */
function openShop(...counts: number[]) {
  const platform = createPlatform()
  const services = platform.db(lifeServices).list({ shopId: SHOP })
  services[0]!.price = 90
  services[0]!.skuList[0]!.price = 100
  counts.forEach((count, index) =>
    platform.db(localBaskets).add({ family: 'life', userId: demoUser.buyer, shopId: SHOP, skuId: services[index]!.skuList[0]!.id, count }),
  )
  return openPage(`${STORE}/index?shopId=${SHOP}`, { platform })
}
const basketOf = ({ platform }: Screen) =>
  platform
    .db(localBaskets)
    .list({ userId: demoUser.buyer, shopId: SHOP })
    .map(({ count }) => count)

test("opens a shared shop without a location; the menu shows the SKU's price, the search the service's own", async () => {
  const screen = await openShop()
  expect(screen.sent.last('/city/business')!.body).toEqual({ id: SHOP })
  await screen.see('￥100')
  await screen.tap('更多')
  await screen.tap('购物车')
  expect(screen.toasts()).toEqual(['当前店铺购物车为空'])
  await screen.back()

  await screen.tap('店内搜索')
  await screen.type('店铺内搜索', screen.platform.db(lifeServices).list({ shopId: SHOP })[0]!.prodName)
  await screen.see('￥90')
  screen.fail('/city/product/list', { once: true })
  await screen.type('店铺内搜索', '冰箱')
  await screen.tap('搜索失败，点击重试')
  await screen.tap('选购')
  const { path, query } = screen.route()
  expect([path, query.shopId]).toEqual(['/pagesA/lifeServices/dish/index', `${SHOP}`])
})

test('counts every quick tap in the basket, closes it when it is empty, and reloads it when the buyer returns', async () => {
  const screen = await openShop(1, 1)
  await screen.tap('购物车，2种')
  const [plus] = screen.queryAll('[aria-label=增加]')
  plus!.click()
  plus!.click()
  await screen.settle()
  expect(basketOf(screen)).toEqual([3, 1])
  await screen.tap('清空')
  expect(basketOf(screen)).toEqual([])
  expect(screen.text()).not.toContain('已选商品')
  expect(screen.query('[aria-label^=购物车]')).toBeNull()

  await screen.tap('店内搜索')
  const { id: skuId } = screen.platform.db(lifeServices).list({ shopId: SHOP })[4]!.skuList[0]!
  screen.platform.db(localBaskets).add({ family: 'life', userId: demoUser.buyer, shopId: SHOP, skuId, count: 2 })
  await screen.back()
  await screen.tap('购物车，1种')
  await screen.tap('去结算')
  expect(screen.route()).toEqual({ path: '/pagesA/lifeServices/car/orderCheck', query: { shopId: `${SHOP}` } })
})

test('marks a shop as followed only after the server has confirmed it', async () => {
  const screen = await openShop()
  screen.reply('/city/business/favorite/add', { code: 900, msg: '关注已达上限' }, { once: true })
  await screen.tap('关注')
  await screen.tap('关注')
  await screen.tap('取消关注')
  expect(screen.toasts()).toEqual(['关注已达上限', '关注成功', '已取消关注'])
})

test("tapping a review's picture closes the preview, tapping its useful mark does not", async () => {
  const screen = await openShop()
  await screen.tap('评价')
  await screen.tap('查看图片')
  await screen.tap(screen.query('[aria-label=图片预览] [aria-pressed]')!)
  await screen.tap(screen.query('[aria-label=图片预览] img')!)
  expect(screen.query('[aria-label=图片预览]')).toBeNull()
})

test('does not keep a remark from the checkout for other orders of the shop', async () => {
  const heard = vi.fn()
  bus.on('carPayNotesChange', heard)
  const screen = await openPage(`${STORE}/payNote?shopId=3&from=lifeServicesCarOrderCheck&notes=${encodeURIComponent('三楼')}`)
  await screen.tap('家有宠物')
  await screen.tap('确定保存')
  bus.off('carPayNotesChange', heard)
  expect(heard).toHaveBeenCalledWith({ shopId: '3', notes: '三楼,家有宠物' })
  expect(globalStore.lifeServices.payNotes).toEqual([])

  const other = await openPage(`${STORE}/payNote?shopId=3`)
  await other.tap('家有宠物')
  await other.tap('确定保存')
  expect(globalStore.lifeServices.payNotes).toEqual([{ shopId: '3', notes: '家有宠物' }])
})

test('asks for missing details of a report one by one, keeps the form after a refusal, and reports once', async () => {
  const screen = await openPage(`${STORE}/report?shopId=3`)
  const report = () => screen.tap('提交举报')
  await report()
  await screen.tap('举报类型')
  await screen.tap('确认')
  await screen.tap('其他原因')
  await screen.tap('确认')
  await screen.type('其他原因', '冒名顶替')
  await screen.tap('确认')
  await report()
  await screen.type('联系电话', '13900001111')
  await report()
  expect(screen.toasts()).toEqual(['请选择举报类型', '请选择举报原因', '请填写其他原因详细内容', '请填写电话号码', '请填写问题描述'])
  await screen.type('问题描述', '来的不是本人')

  // The back key closes the sheet, not the form.
  await screen.tap('举报类型')
  await screen.back()
  screen.reply('/takeout/report/business', { code: 900, msg: '系统繁忙' }, { once: true })
  await report()
  const button = screen.queryAll('footer button').at(-1)!
  button.click()
  button.click()
  await screen.settle()
  const sent = screen.sent.to('/takeout/report/business').map(({ body }) => body)
  expect(sent).toHaveLength(2)
  expect(sent[1]).toEqual({ businessId: '3', reason: '冒名顶替', phone: '13900001111', intro: '来的不是本人', pic: '' })
  expect(screen.route().path).toBe('/pagesA/takeout/report/success')
  expect(screen.text()).toContain(screen.route().query.reportCode)
})
