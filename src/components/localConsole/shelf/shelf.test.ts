import { expect, test, vi } from 'vitest'
import { globalStore } from '@/core/store'
import { nav } from '@/kit/nav'
import { lifeCategories, lifeServices } from '~platform/domains/life/records/services'
import { deliveryTemplates } from '~platform/domains/takeout/records/deliveries'
import { shopCategories, takeoutGoods } from '~platform/domains/takeout/records/goods'
import { takeoutShops } from '~platform/domains/takeout/records/shops'
import { createPlatform } from '~platform/index'
import { openPage, type Screen } from '~test/page'

const TAKEOUT = '/pagesA/takeoutSeller/shopManageList'
const LIFE = '/pagesA/lifeServicesSeller/shopManageList'
const PRODS = '/wmstore/takeout/prod/list'

const cards = (screen: Screen) => screen.queryAll('article b').map(({ textContent }) => textContent)
const buttons = (screen: Screen, name: string) =>
  [
    ...screen
      .queryAll('article')
      .find(({ textContent }) => textContent!.includes(name))!
      .querySelectorAll('footer button'),
  ].map(({ textContent }) => textContent!.trim())

/** The search page ignores input for the first moment. */
async function searchAgain(screen: Screen, words: string) {
  nav.push('/pages/searchPage/sonIndex', { target: 'takeoutSellerProd' })
  await screen.wait(500)
  await screen.type('搜索', words, { enter: true })
}

/** Replaces the shop's dishes with `count` dishes in its first category, all in the warehouse. */
function replaceDishes(count: number) {
  const platform = createPlatform()
  const goods = platform.db(takeoutGoods)
  const { id: _, ...model } = goods.get(1000)!
  for (const { id } of goods.list({ shopId: 1 })) goods.remove(id)
  for (let at = 1; at <= count; at++) goods.add({ ...model, prodName: `盖饭${at}号`, status: 0, createdAt: -at })
  return platform
}

test('a dish disappears when it turns out to be deleted already', async () => {
  const screen = await openPage(TAKEOUT, { as: 'seller', platform: replaceDishes(2) })
  await screen.tap('仓库')
  screen.loseReply('PUT /wmstore/takeout/prod')
  for (let attempt = 0; attempt < 2; attempt++) {
    await screen.tap('删除', { near: '盖饭1号' })
    await screen.tap('确定')
  }
  expect(cards(screen)).toEqual(['盖饭2号'])
})

test('takes a dish off sale and submits it for review once the server agrees', async () => {
  const platform = createPlatform()
  const dish = platform.db(takeoutGoods).get(1000)!
  const screen = await openPage(TAKEOUT, { as: 'seller', platform })
  expect(screen.sent.last(PRODS)!.query).toEqual({ pageSize: '16', pageNum: '1', status: '1', shopCategoryIds: '100' })
  expect(buttons(screen, '黑椒牛柳饭')).toEqual(['下架', '查看'])
  const [first, second] = screen.platform.db(shopCategories).list({ shopId: 1, status: 4 })
  await screen.tap(second!.name)
  expect(screen.sent.last(PRODS)!.query.shopCategoryIds).toBe(`${second!.id}`)
  await screen.tap(first!.name)

  screen.reply('PUT /wmstore/takeout/prod', { code: 500, msg: '系统繁忙' }, { once: true })
  await screen.tap('下架', { near: '黑椒牛柳饭' })
  await screen.see('是否确认下架此商品')
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['系统繁忙'])
  expect(buttons(screen, '黑椒牛柳饭')).toEqual(['下架', '查看'])

  await screen.tap('下架', { near: '黑椒牛柳饭' })
  await screen.tap('确定')
  expect(screen.toasts().at(-1)).toBe('商品下架成功')
  expect(cards(screen)).not.toContain('黑椒牛柳饭')
  await screen.tap('仓库')
  expect(buttons(screen, '黑椒牛柳饭')).toEqual(['编辑', '上架', '删除', '查看'])

  // The next change must not carry out the deletion that was refused.
  screen.reply('PUT /wmstore/takeout/prod', { code: 900, msg: '暂时不能删除' }, { once: true })
  await screen.tap('删除', { near: '黑椒牛柳饭' })
  await screen.tap('确定')
  await screen.tap('上架', { near: '黑椒牛柳饭' })
  await screen.tap('确定')
  expect(screen.toasts().slice(-2)).toEqual(['暂时不能删除', '商品上架成功'])
  expect(dish.status).toBe(3)
  expect(buttons(screen, '黑椒牛柳饭')).toEqual(['编辑', '撤回', '删除', '查看'])

  await screen.tap('编辑', { near: '黑椒牛柳饭' })
  expect(screen.route()).toEqual({ path: '/pagesA/takeoutSeller/editProd', query: { prodId: '1000' } })
})

test.each([
  [TAKEOUT, takeoutGoods, shopCategories, '确定'],
  [LIFE, lifeServices, lifeCategories, '保存'],
])('shows goods that have just been saved, even behind many new categories: %s', async (page, table, categories, save) => {
  const platform = createPlatform()
  const goods = platform.db<{ id: number; prodName: string; shopCategoryIds: number }>(table).get(1000)!
  const before = goods.shopCategoryIds
  Object.assign(goods, { status: 2, reason: '图片不清晰' })
  const screen = await openPage(page, { as: 'seller', platform })
  await screen.tap('审核失败')
  await screen.tap('编辑', { near: goods.prodName })
  for (let sort = -25; sort < 0; sort++) platform.db(categories).add({ shopId: 1, name: `分类${sort}`, sort, status: 4 })
  await screen.tap(save)
  await screen.see('审核中')
  expect([screen.route().path, goods.shopCategoryIds]).toEqual([page, before])
  expect(screen.query('[role=tab][aria-selected=true]')!.textContent).toBe('仓库')
  expect(cards(screen)).toEqual([goods.prodName])
})

test('keeps the position in a long list after goods are saved', async () => {
  const screen = await openPage(TAKEOUT, { as: 'seller', platform: replaceDishes(35) })
  await screen.tap('仓库')
  await screen.scrollToEnd()
  await screen.scrollToEnd()
  await screen.tap('编辑', { near: '盖饭30号' })
  await screen.type('商品名称', '牛腩饭')
  await screen.tap('确定')
  await screen.see('审核中')
  expect(cards(screen)).toEqual(Array.from({ length: 35 }, (_, at) => (at === 29 ? '牛腩饭' : `盖饭${at + 1}号`)))
})

test('putting a dish on sale right after editing it does not undo the edit', async () => {
  const platform = createPlatform()
  const dish = platform.db(takeoutGoods).get(1000)!
  dish.status = 0
  const screen = await openPage(TAKEOUT, { as: 'seller', platform })
  await screen.tap('仓库')
  await screen.tap('编辑', { near: '黑椒牛柳饭' })
  await screen.type('商品名称', '牛腩饭')
  const arrive = screen.hold(PRODS)
  await screen.tap('确定')
  await screen.tap('上架', { near: '黑椒牛柳饭' })
  await screen.tap('确定')
  await arrive()
  await screen.see('审核中')
  expect([dish.prodName, screen.sent.to('PUT /wmstore/takeout/prod').length]).toEqual(['牛腩饭', 1])
})

test('shows an edited dish as it is now, even if another page of the list never arrives', async () => {
  const screen = await openPage(TAKEOUT, { as: 'seller', platform: replaceDishes(20) })
  await screen.tap('仓库')
  screen.hold(PRODS)
  await screen.scrollToEnd()
  await screen.tap('编辑', { near: '盖饭3号' })
  await screen.type('商品名称', '牛腩饭')
  await screen.tap('确定')
  await screen.see('商品管理')
  expect(buttons(screen, '牛腩饭')).toEqual(['编辑', '撤回', '删除', '查看'])
})

test.each([
  [1, '已上架'],
  [3, '仓库'],
])('shows a medicine that was saved with status %i under "%s"', async (status, tab) => {
  const platform = createPlatform()
  platform.db(takeoutShops).get(1)!.businessType = '2'
  const template = platform.db(deliveryTemplates).find({ shopId: 1 })!
  const medicine = platform.db(takeoutGoods).get(1001)!
  Object.assign(medicine, { prodName: '维生素C片', medicineType: '2', content: '[]', storeDeliveryId: template.id, status: 0 })
  const screen = await openPage(TAKEOUT, { as: 'seller', platform })
  await screen.tap('仓库')
  await screen.tap('编辑', { near: '维生素C片' })
  screen.reply(`PUT ${PRODS.replace('/list', '')}`, () => {
    medicine.status = status
    return { code: 200 }
  })
  await screen.tap('确定')
  await screen.see('商品管理')
  expect(screen.query('[role=tab][aria-selected=true]')!.textContent).toBe(tab)
  expect(cards(screen)).toContain('维生素C片')
})

test('loads a failed page again, and ends the list at a short page', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const screen = await openPage(TAKEOUT, { as: 'seller', platform: replaceDishes(35) })
  await screen.tap('仓库')
  screen.fail(PRODS, { once: true })
  await screen.scrollToEnd()
  await screen.tap('加载失败，点击重试')
  await screen.scrollToEnd()
  await screen.scrollToEnd()
  expect(cards(screen)).toEqual(Array.from({ length: 35 }, (_, at) => `盖饭${at + 1}号`))
  expect(
    screen.sent
      .to(PRODS)
      .slice(1)
      .map(({ query }) => query.pageNum),
  ).toEqual(['1', '2', '2', '3'])
})

test('retries categories that failed to load, and requests goods without a category only after a tap on a tab', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const screen = await openPage(TAKEOUT, {
    as: 'seller',
    before({ reply, fail }) {
      reply('/wmstore/takeout/shopProdCategory/list', { code: 200, rows: [], total: 0 })
      fail('/wmstore/takeout/shopProdCategory/list', { once: true })
    },
  })
  await screen.tap('加载失败，点击重试')
  await screen.see('暂无商品')
  expect(screen.sent.to(PRODS)).toHaveLength(0)
  await screen.tap('已上架')
  expect(screen.sent.last(PRODS)!.query.shopCategoryIds).toBe('0')
})

test('a takeout search changes dishes without a confirmation, and searches again after an empty result', async () => {
  vi.useFakeTimers()
  const platform = createPlatform()
  const screen = await openPage(TAKEOUT, { as: 'seller', platform })
  await screen.tap('搜索商品')
  await screen.type('搜索', '没有的菜', { enter: true })
  await screen.see('这里没有找到')
  expect(screen.route().path).toBe(`${TAKEOUT}Search`)
  const before = screen.sent.to(PRODS).length
  await searchAgain(screen, '鸡腿&饭')
  expect(
    screen.sent
      .to(PRODS)
      .slice(before)
      .map(({ query }) => query.prodName),
  ).toEqual(['鸡腿&饭'])
  await searchAgain(screen, '鸡腿')
  expect(cards(screen)).toEqual(['照烧鸡腿饭'])

  await screen.tap('下架', { near: '照烧鸡腿饭' })
  expect(platform.db(takeoutGoods).get(1001)!.status).toBe(0)
  await screen.see('这里没有找到')
})

test('editing goods in a search leaves the list below it as it was', async () => {
  const platform = replaceDishes(20)
  const [first, last] = [
    platform.db(takeoutGoods).find({ prodName: '盖饭1号' })!,
    platform.db(takeoutGoods).find({ prodName: '盖饭20号' })!,
  ]
  first.shopCategoryIds = 101
  const screen = await openPage(TAKEOUT, { as: 'seller', platform })
  await screen.tap('仓库')
  await screen.scrollToEnd()
  const before = cards(screen)
  expect(before).toContain(last.prodName)
  await screen.tap('搜索商品')
  await screen.type('搜索', '盖饭', { enter: true })
  await screen.tap('仓库')
  await screen.tap('炒饭')
  await screen.tap('编辑', { near: '盖饭1号' })
  await screen.type('商品名称', '盖饭大份')
  await screen.tap('确定')
  await screen.see('审核中')
  expect(cards(screen)).toEqual(['盖饭大份'])
  await screen.back()
  await screen.back()
  expect([screen.route().path, cards(screen)]).toEqual([TAKEOUT, before])
})

test('a pharmacy adds medicines, also after a reload', async () => {
  const platform = createPlatform()
  platform.db(takeoutShops).get(1)!.businessType = '2'
  globalStore.takeoutSeller.setShop(null)
  const screen = await openPage(TAKEOUT, { as: 'seller', platform })
  await screen.tap('添加商品')
  expect(screen.route()).toEqual({ path: '/pagesA/takeoutSeller/medicineEditProd', query: {} })
})

test('submits services for review, and requests more at the end of the list', async () => {
  const platform = createPlatform()
  Object.assign(platform.db(lifeServices).get(1000)!, { status: 2, reason: '图片不清晰' })
  platform.db(lifeServices).get(1011)!.shopCategoryIds = 100
  const screen = await openPage(LIFE, { as: 'seller', platform })
  const countRequests = () => screen.sent.to('/city-store/prod/list').length
  const before = countRequests()
  await screen.scrollToEnd()
  expect(countRequests()).toBeGreaterThan(before)

  await screen.tap('审核失败')
  await screen.see('审核失败原因：图片不清晰')
  await screen.tap('上架', { near: '日常保洁2小时' })
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['商品提交审核成功,请等待后台审核'])
  await screen.tap('仓库')
  expect(buttons(screen, '日常保洁2小时')).toEqual(['编辑', '撤回', '删除', '查看'])
  await screen.tap('删除', { near: '球鞋精洗' })
  await screen.tap('确定')
  expect(screen.toasts().at(-1)).toBe('商品删除成功')
  expect(cards(screen)).toEqual(['日常保洁2小时'])
})

test('shows the details of goods, with text in place of codes', async () => {
  const platform = createPlatform()
  Object.assign(platform.db(lifeServices).get(1001)!, {
    prodGuarantee: '3,,5,',
    notes: [
      { title: 'A', description: 'a' },
      { title: 'B', description: 'b' },
    ],
  })
  const service = await openPage('/pagesA/lifeServicesSeller/applicationDetail?prodId=1001', { as: 'seller', platform })
  for (const text of ['店内分类居家保洁', '服务类型上门', '商品保障实名认证;意外保障;', '购买须知A:a;B:b;'])
    expect(service.text().replace(/\s/g, '')).toContain(text)

  const dish = await openPage('/pagesA/takeoutSeller/myStore/applicationDetail?prodId=1000', { as: 'seller' })
  for (const text of ['商品分类招牌盖饭', '制作:接单后现做;温馨提示:', '线下核销否']) expect(dish.text().replace(/\s/g, '')).toContain(text)
  await dish.tap('商品规格')
  await dish.see('规格1')
  await dish.see('0.4 kg')
  await dish.back()
  await dish.tap('商品详情', { near: '接单后现做' })
  await dish.see('详情说明表：')
})
