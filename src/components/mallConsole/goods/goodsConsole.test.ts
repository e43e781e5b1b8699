import { expect, test } from 'vitest'
import { products, warehouseProducts, type Product } from '~platform/domains/mall/records/goods'
import { createPlatform, type Platform } from '~platform/index'
import { openPage, type Screen } from '~test/page'

/** Replaces the store's goods with `count` goods that are off sale. */
function replaceGoods(platform: Platform, table: typeof products, shopId: number, count: number): Product[] {
  const goods = platform.db(table)
  const { id: _, ...model } = goods.find({ shopId })!
  for (const { id } of goods.list({ shopId })) goods.remove(id)
  return Array.from({ length: count }, (_, at) => goods.add({ ...model, prodName: `草帽${at + 1}号`, status: 0 }))
}
const names = (screen: Screen) => screen.queryAll('article b').map(({ textContent }) => textContent)
const numbered = (first: number, last: number) => Array.from({ length: first - last + 1 }, (_, at) => `草帽${first - at}号`)

test('deleting goods far down a mall store’s list does not lose, repeat or skip any others', async () => {
  const platform = createPlatform()
  replaceGoods(platform, products, 1, 25)
  const screen = await openPage('/pagesA/myStore/prod', { as: 'seller', platform })
  expect(screen.text()).toContain('暂无商品')
  await screen.tap('仓库中')
  await screen.scrollToEnd()
  expect(names(screen)).toEqual(numbered(25, 6))

  // A warning counts as a failure, and the dialog stays open for another try.
  screen.reply('POST /store/goods/prod/*', { code: 900, msg: '' }, { once: true })
  await screen.tap('删除', { near: '草帽20号' })
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['删除失败'])
  await screen.tap('确定')
  expect(names(screen)).toEqual(numbered(25, 5).filter((name) => name !== '草帽20号'))
  expect(screen.text()).not.toContain('确认删除')
  await screen.scrollToEnd()
  expect(names(screen)).toHaveLength(24)
  expect(screen.text()).toContain('没有更多了')
})

test('goods keep their place when they are submitted for review or withdrawn, and a refusal closes the dialog', async () => {
  const platform = createPlatform()
  replaceGoods(platform, products, 1, 2)
  const screen = await openPage('/pagesA/myStore/prod', { as: 'seller', platform })
  await screen.tap('仓库中')
  screen.reply('PUT /store/goods/prod/updateStatus/*', { code: 900, msg: '' }, { once: true })
  await screen.tap('上架', { near: '草帽1号' })
  await screen.see('确认上架该商品吗?')
  await screen.tap('确定')
  await screen.gone('确认上架')
  expect(screen.toasts()).toEqual(['上架失败'])

  await screen.tap('上架', { near: '草帽1号' })
  await screen.tap('确定')
  await screen.see('待审核')
  await screen.tap('撤回', { near: '草帽1号' })
  await screen.tap('确定')
  await screen.gone('待审核')
  expect(names(screen)).toEqual(['草帽2号', '草帽1号'])
  expect(screen.text()).not.toContain('没有更多了')

  await screen.tap('草帽2号')
  expect(screen.route().path).toBe('/pagesA/myStore/editProd')
})

test('shows refused goods after they have been edited', async () => {
  const platform = createPlatform()
  replaceGoods(platform, products, 1, 1)[0]!.status = 2
  const screen = await openPage('/pagesA/myStore/prod', { as: 'seller', platform })
  await screen.tap('审核失败')
  await screen.tap('重新编辑')
  await screen.tap('放入仓库')
  await screen.see('已下架')
  expect([screen.route().path, names(screen)]).toEqual(['/pagesA/myStore/prod', ['草帽1号']])
})

test('deleting warehouse goods does not reload the list, and the next scroll fills the gap', async () => {
  const platform = createPlatform()
  replaceGoods(platform, warehouseProducts, 901, 25)
  const screen = await openPage('/pagesA/warehouse/myStore/prod', { as: 'seller', platform })
  await screen.tap('仓库中')
  const asked = () => screen.sent.to('/warehousestore/goods/prod/list').length
  const before = asked()
  for (const name of ['草帽25号', '草帽18号']) {
    await screen.tap('删除', { near: name })
    await screen.tap('确定')
  }
  expect([names(screen).length, asked()]).toEqual([8, before])
  await screen.scrollToEnd()
  await screen.scrollToEnd()
  expect(names(screen)).toEqual(numbered(24, 1).filter((name) => name !== '草帽18号'))

  await screen.tap('上架', { near: '草帽24号' })
  await screen.tap('确定')
  expect(screen.toasts()).toEqual(['提交审核成功'])
  await screen.tap('查看', { near: '草帽24号' })
  await screen.see('商品信息')
  expect(screen.route().path).toBe('/pagesA/warehouse/myStore/applicationDetail')
})

test.each([
  ['myStore', '/store', '7'],
  ['warehouse/myStore', '/warehousestore', '901'],
])('"查看" in %s opens the goods by the id that its server uses', async (folder, server, prodId) => {
  const screen = await openPage(`/pagesA/${folder}/prod`, {
    as: 'seller',
    before: ({ reply }) =>
      reply(`${server}/goods/prod/list`, { code: 200, list: [{ id: 901, prodId: 7, prodName: '草帽', pic: '', price: 20, status: 1 }] }),
  })
  await screen.tap('查看')
  expect(screen.route()).toEqual({ path: `/pagesA/${folder}/applicationDetail`, query: { prodId } })
})

test('a search shows only the goods that match', async () => {
  const platform = createPlatform()
  replaceGoods(platform, products, 1, 12).forEach((goods) => (goods.status = 1))
  const screen = await openPage('/pagesA/myStore/prod', { as: 'seller', platform })
  await screen.tap('搜索商品')
  await screen.type('搜索', '帽11', { enter: true })
  await screen.see('草帽11号')
  expect([screen.route().path, names(screen)]).toEqual(['/pagesA/myStore/prodSearch', ['草帽11号']])
  expect(screen.text()).toContain('没有更多了')
})

test('editing goods in a search leaves the list below it as it was', async () => {
  const platform = createPlatform()
  const shelved = replaceGoods(platform, products, 1, 12)
  for (const goods of shelved.slice(1)) goods.status = 1
  const screen = await openPage('/pagesA/myStore/prod', { as: 'seller', platform })
  await screen.scrollToEnd()
  await screen.tap('搜索商品')
  await screen.type('搜索', '草帽', { enter: true })
  await screen.tap('仓库中')
  await screen.tap('编辑')
  await screen.type('商品名称', '草帽大号')
  await screen.tap('放入仓库')
  await screen.see('已下架')
  expect([screen.route().path, names(screen)]).toEqual(['/pagesA/myStore/prodSearch', ['草帽大号']])
  await screen.back()
  await screen.back()
  expect([screen.route().path, names(screen)]).toEqual(['/pagesA/myStore/prod', numbered(12, 2)])
})

test('shows why goods were refused, and who pays the freight', async () => {
  const platform = createPlatform()
  const goods = platform.db(products).find({ shopId: 1, status: 2 })!
  Object.assign(goods.terms!, { reason: '图片不清晰', freightConfig: 1, merchantServices: ',2,,999,1,' })
  const screen = await openPage(`/pagesA/myStore/applicationDetail?prodId=${goods.id}`, { as: 'seller', platform })
  for (const text of ['商品审核失败，原因：图片不清晰', '商家包邮', '48小时发货、七天无理由退货']) expect(screen.text()).toContain(text)
  await screen.tap('商品规格')
  await screen.see('规格1')
  await screen.see(goods.skuList[0]!.skuName)
})

test('changing the stock of a unit takes sales made meanwhile into account', async () => {
  const platform = createPlatform()
  const goods = platform.db(products).find({ shopId: 1, status: 1 })!
  const [unit] = goods.skuList
  const stock = unit!.actualStocks
  const screen = await openPage(`/pagesA/myStore/editProd?prodId=${goods.id}`, { as: 'seller', platform })
  await screen.tap('添加商品规格')
  await screen.tap('修改', { near: unit!.skuName })
  await screen.type('库存量', '12.5')
  await screen.tap('保存')
  expect(screen.toasts()).toEqual(['请输入正确的库存量'])
  await screen.back()
  await screen.tap('离开')
  await screen.tap('修改', { near: unit!.skuName })
  await screen.type('库存量', String(stock + 5))
  await screen.type('请输入直播价格', '8.8')
  await screen.tap('保存')
  await screen.see(`库存量:${stock + 5}`)
  await screen.tap('保存')

  // Sold while the seller edits.
  unit!.actualStocks -= 2
  await screen.tap('放入仓库')
  expect(platform.db(products).get(goods.id)!.skuList[0]!.actualStocks).toBe(stock + 3)
  expect(Number(platform.db(products).get(goods.id)!.terms!.skuTerms![unit!.id]!.livePrice)).toBe(8.8)
})

test('deleting a specification leaves no other one ticked', async () => {
  let rows = [1, 2].map((propId) => ({ propId, propName: `规格${propId}`, sort: propId, propValues: '大、小' }))
  const screen = await openPage('/pagesA/myStore/speManagement', {
    as: 'seller',
    before: ({ reply }) => {
      reply('/store/goods/prodProp/list', () => ({ code: 200, rows, total: rows.length }))
      reply('POST /store/goods/prodProp/2', () => {
        rows = rows.slice(0, 1)
        return { code: 200 }
      })
    },
  })
  await screen.tap('规格1')
  await screen.tap('删除', { near: '规格2' })
  await screen.tap('确定')
  expect(screen.queryAll('li [aria-checked]').map((mark) => mark.getAttribute('aria-checked'))).toEqual(['false'])
})

test('edits a specification, and does not delete those that goods still use', async () => {
  const screen = await openPage('/pagesA/warehouse/myStore/speManagement', { as: 'seller' })
  await screen.tap('删除', { near: '全选' })
  expect(screen.toasts()).toEqual(['请至少选择一项'])
  await screen.tap('全选')
  await screen.tap('删除', { near: '全选' })
  await screen.tap('确定')
  expect(screen.toasts().at(-1)).toContain('正在使用该规格，不能删除')
  expect(screen.queryAll('li [aria-checked=false]')).toEqual([])

  await screen.tap(screen.queryAll('li footer button').at(-1)!)
  await screen.tap('添加规格值')
  await screen.tap(screen.query('[role=dialog] [type=submit]')!)
  expect(screen.toasts().at(-1)).toBe('规格值名称不能为空')
  await screen.back()
  await screen.type('规格排序', '007')
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('规格排序必须为整数')

  // Adding a value also saves what was typed in the other fields.
  await screen.type('规格排序', '0')
  await screen.tap('添加规格值')
  await screen.type(screen.query('[role=dialog] input')!.getAttribute('aria-label')!, '旅行装')
  const arrive = screen.hold('/warehousestore/goods/prodProp')
  await screen.tap(screen.query('[role=dialog] [type=submit]')!)
  // The page is blocked meanwhile, so that nothing is saved without the new value.
  await screen.see('加载中...')
  await arrive()
  await screen.tap('删除旅行装')
  expect(screen.queryAll('form input').map((field) => (field as HTMLInputElement).value)).not.toContain('旅行装')
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('保存成功')
  await screen.see('全选')
  expect(screen.queryAll('li')[0]!.textContent).toContain('序号：0')
})
