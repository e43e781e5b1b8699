import { expect, test, vi } from 'vitest'
import { nav } from '@/kit/nav'
import { createPlatform } from '~platform/index'
import { products, warehouseProducts } from '~platform/domains/mall/records/goods'
import { shopSpecifications } from '~platform/domains/mall/records/shopSettings'
import { openPage, type Screen } from '~test/page'
import { mallEditor, warehouseEditor } from './editorSides'

const tapMark = (screen: Screen, name: string) =>
  screen.tap(screen.queryAll('[role=checkbox]').find((mark) => mark.textContent?.trim() === name)!)

async function chooseCategory(screen: Screen, ...names: string[]) {
  await screen.tap('商品分类')
  for (const name of names) await screen.tap(screen.queryAll('[role=radio]').find((row) => row.textContent?.includes(name))!)
  await screen.tap('保存')
}

test('creates goods over several pages without losing anything typed', async () => {
  const screen = await openPage('/pagesA/myStore/editProd', { as: 'seller' })
  await screen.type('请输入商品名称', '手工编织草帽')
  await screen.type('请输入橱窗推广比例', '3')
  await screen.tap('添加商品规格')
  expect(screen.toasts()).toEqual(['请先选择分类'])
  await chooseCategory(screen, '女装', '上装外套', '大衣')
  await screen.see('女装>上装外套>大衣')

  await screen.tap('添加商品规格')
  await tapMark(screen, '颜色')
  await tapMark(screen, '雾霾蓝')
  await tapMark(screen, '燕麦白')
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('请完整且正确地填写规格配置信息！')
  await screen.tap('批量操作')
  await screen.tap('全选')
  await screen.tap('修改', { near: '雾霾蓝' })
  await screen.type('请输入库存量', '1.5')
  await screen.tap(screen.query('[role=dialog] [type=submit]')!)
  expect(screen.toasts().at(-1)).toBe('请输入正确的库存量')
  await screen.type('库存量', '20')
  await screen.type('请输入预警量', '5')
  await screen.type('请输入商品价格', '99.5')
  await screen.type('请输入直播价格', '89')
  await screen.tap(screen.query('[role=dialog] [type=submit]')!)
  await screen.tap('保存')
  await screen.see('雾霾蓝、燕麦白')

  await screen.tap('发货地址')
  await screen.tap('滨江分仓')
  await screen.see('江南大道1300号')
  await screen.see('买家实付¥99.5')
  await screen.type('请输入商品价格', '88')
  await screen.type('请输入商品库存', '40')
  await screen.type('商品分销佣金(%)', '20.5')
  await screen.tap('提交审核')
  expect(screen.toasts().at(-1)).toBe('商品分销佣金不得超过20%')
  expect(screen.sent.to('POST /store/goods/prod')).toEqual([])

  await screen.type('商品分销佣金(%)', '20')
  screen.reply('POST /store/goods/prod', { code: 500, msg: '服务器繁忙' }, { once: true })
  await screen.tap('提交审核')
  await screen.tap('提交审核')
  await screen.tap('放入仓库') // Ignored: the page is about to close.
  expect(screen.toasts().slice(-2)).toEqual(['服务器繁忙', '商品发布成功!运营商会尽快为您审核'])
  expect(screen.sent.to('POST /store/goods/prod')).toHaveLength(2)
  expect(screen.platform.db(products).list().at(-1)).toMatchObject({
    shopId: 1,
    prodName: '手工编织草帽',
    status: 3,
    price: 99.5,
    skuList: [{ skuName: '雾霾蓝', actualStocks: 20, price: 99.5 }, { skuName: '燕麦白' }],
    terms: { typedPrice: 88, liveRatio: '3', merchantServices: '', freightConfig: 1, deliveryCompany: '滨江分仓', commissionRatio: '20' },
  })

  // The list shows what buyers pay, the form the price that was typed there.
  const shelf = await openPage('/pagesA/myStore/prod', { as: 'seller', platform: screen.platform })
  await shelf.tap('仓库中')
  await shelf.see(/手工编织草帽\s*￥99.50/)
  await shelf.tap('编辑', { near: '手工编织草帽' })
  expect(shelf.query<HTMLInputElement>('[aria-label="商品价格"], [placeholder="请输入商品价格"]')!.value).toBe('88')
})

test.each([
  ['/store', mallEditor, products, 1],
  ['/warehousestore', warehouseEditor, warehouseProducts, 901],
] as const)('creates new goods only once when the reply gets lost, with the latest changes: %s', async (prefix, side, table, shopId) => {
  const screen = await openPage(`${side.pathPrefix}editProd`, { as: 'seller' })
  const { id } = screen.platform.db(table).find({ shopId })!
  const { prodId, stocksWhenRead, ...goods } = (await side.getGoods(id)).data
  const skuList = goods.skuList.map((sku) => ({ ...sku, skuId: '', actualStocks: '40', changeNum: '40' }))
  const own = () => screen.platform.db(table).list({ pic: '/own.png' })
  const publish = async (prodName: string) => {
    await nav.push(`${side.pathPrefix}editProd`)
    await screen.settle()
    side.setGoods({ ...goods, skuList, pic: '/own.png', imgs: '/own.png' })
    await screen.type('商品名称', prodName)
    await screen.type('请输入商品价格', '88')
    await screen.type('请输入商品库存', '40')
    if (side === mallEditor) await screen.type('商品分销佣金(%)', '2')
    screen.loseReply(`POST ${prefix}/goods/prod`)
    await screen.tap('提交审核')
    expect([screen.route().path, own()]).toEqual([`${side.pathPrefix}editProd`, [expect.objectContaining({ prodName })]])
  }
  await publish('青瓷茶杯')
  await screen.tap('提交审核')
  expect(screen.toasts().at(-1)).toBe('商品发布成功!运营商会尽快为您审核')
  expect([own().length, screen.sent.to(`PUT ${prefix}/goods/prod`)]).toEqual([1, []])

  screen.platform.db(table).removeAll({ pic: '/own.png' })
  await publish('青瓷茶壶')
  await screen.type('商品名称', '白瓷茶壶')
  side.goods.skuList![0]!.actualStocks = '35'
  await screen.tap('放入仓库')
  expect(own()).toMatchObject([{ prodName: '白瓷茶壶', skuList: skuList.map((_, at) => ({ actualStocks: at ? 40 : 35 })) }])
  expect(screen.sent.last(`PUT ${prefix}/goods/prod`)!.body.skuList[0]).toMatchObject({ skuId: own()[0]!.skuList[0]!.id, changeNum: -5 })
})

test.each([
  [mallEditor, products, 1],
  [warehouseEditor, warehouseProducts, 901],
] as const)('saving goods without a picture changes no other goods when a request gets lost', async (side, table, shopId) => {
  const screen = await openPage(`${side.pathPrefix}editProd`, { as: 'seller' })
  const older = screen.platform.db(table).list({ shopId }).at(-1)!
  const { prodId, stocksWhenRead, ...goods } = (await side.getGoods(older.id)).data
  older.pic = ''
  const before = structuredClone(older)
  const count = screen.platform.db(table).count({ shopId })
  side.setGoods({ ...goods, pic: '', imgs: '', skuList: goods.skuList.map((sku) => ({ ...sku, skuId: '' })) })
  await screen.type('商品名称', '青瓷茶杯')
  await screen.type('请输入商品价格', '88')
  await screen.type('请输入商品库存', '40')
  if (side === mallEditor) await screen.type('商品分销佣金(%)', '2')
  screen.fail('POST */goods/prod', { once: true })
  await screen.tap('放入仓库')
  await screen.tap('放入仓库')
  expect(screen.toasts().at(-1)).toBe('提交成功!')
  expect([older, screen.platform.db(table).count({ shopId })]).toEqual([before, count + 1])
  expect(screen.platform.db(table).list({ shopId }).at(-1)).toMatchObject({ prodName: '青瓷茶杯', pic: '' })
})

test('opens saved goods once they have loaded, and sends back the whole record', async () => {
  const platform = createPlatform()
  const product = platform.db(products).list({ shopId: 1 })[0]!
  const screen = await openPage(`/pagesA/myStore/editProd?prodId=${product.id}`, {
    as: 'seller',
    platform,
    before: ({ reply }) => reply(`/store/goods/prod/${product.id}`, { code: 500, msg: '商品加载失败' }, { once: true }),
  })
  expect(screen.text()).not.toContain('提交审核')
  await screen.tap('点击重试')
  await screen.see(product.prodName)

  // Some are sold while the seller is editing.
  const [unit] = product.skuList
  unit!.actualStocks -= 2
  const left = unit!.actualStocks
  await screen.type('商品名称', '换了新名字的商品')
  await screen.tap('放入仓库')
  expect(screen.sent.last('PUT /store/goods/prod')!.body).toMatchObject({
    prodId: product.id,
    status: 0,
    stocksWhenRead: { [unit!.id]: left + 2 },
    deliveryCompany: '西湖总仓',
    skuList: product.skuList.map(() => ({ prodName: '换了新名字的商品' })),
  })
  expect(screen.toasts().at(-1)).toBe('提交成功!')
  expect(platform.db(products).get(product.id)).toMatchObject({ prodName: '换了新名字的商品', status: 0 })
  expect(platform.db(products).get(product.id)!.skuList[0]).toMatchObject({ id: unit!.id, actualStocks: left })
})

test('marks the specifications and values that the goods have', async () => {
  const screen = await openPage('/pagesA/myStore/editProd?prodId=16', { as: 'seller' })
  await screen.tap('添加商品规格')
  const marked = screen.queryAll('[role=checkbox][aria-checked=true]').map(({ textContent }) => textContent!.trim())
  expect(marked).toEqual(['颜色', '经典款', '限定款'])
})

test('files a new specification under the category of the goods, but not before the category is known', async () => {
  const screen = await openPage('/pagesA/myStore/editProd?prodId=16', { as: 'seller' })
  await screen.tap('添加商品规格')
  await screen.tap('添加规格')
  await screen.type('规格名称', '气压')
  await screen.type('规格排序', '1.5')
  const save = () => screen.tap(screen.query('[role=dialog] [type=submit]')!)
  await save()
  expect(screen.toasts().at(-1)).toBe('规格排序必须为不小于0的整数')
  await screen.type('规格排序', '3')
  const filed = () => screen.platform.db(shopSpecifications).find({ propName: '气压' })
  screen.fail('/store/goods/category/categoryList', { once: true })
  await save()
  expect(filed()).toBe(undefined)
  await save()
  expect(filed()).toMatchObject({ shopId: 1, sort: 3, parentCategoryId: '160000', prodCategoryIds: ',160200,' })
})

test('adds the first value to a specification that comes without a list of values', async () => {
  const added = { propId: 3, propName: '气压', sort: 1 }
  const screen = await openPage('/pagesA/myStore/editProd?prodId=16', {
    as: 'seller',
    before: ({ reply }) => {
      reply('/store/goods/prodProp/list', { code: 200, rows: [added] })
      reply('/store/goods/prodProp/3', { code: 200, data: added })
      reply('PUT /store/goods/prodProp', { code: 200 })
    },
  })
  const addValue = async (propValue: string) => {
    await screen.tap('添加规格值')
    await screen.type(screen.query('[role=dialog] input')!.getAttribute('aria-label')!, propValue)
    await screen.tap(screen.query('[role=dialog] [type=submit]')!)
    return screen.sent.last('PUT /store/goods/prodProp')!.body.prodPropValueList
  }
  await screen.tap('添加商品规格')
  await tapMark(screen, '气压')
  expect(await addValue('高')).toMatchObject([{ propValue: '高' }])
  await screen.tap('规格管理')
  await screen.tap('编辑')
  expect(await addValue('低')).toMatchObject([{ propValue: '低' }])
})

test('shows a specification that was added although the reply got lost, once a second attempt is refused', async () => {
  const screen = await openPage('/pagesA/myStore/editProd?prodId=16', { as: 'seller' })
  await screen.tap('添加商品规格')
  await screen.tap('添加规格')
  await screen.type('规格名称', '气压')
  const save = () => screen.tap(screen.query('[role=dialog] [type=submit]')!)
  screen.loseReply('POST /store/goods/prodProp')
  await save()
  await save()
  expect(screen.toasts().at(-1)).toBe('规格名称已存在')
  await screen.back()
  await tapMark(screen, '气压')
  await screen.see('还没有规格值，请先添加')
})

test('adding a value does not delete the one added before, which the page has not loaded yet', async () => {
  const screen = await openPage('/pagesA/myStore/editProd?prodId=16', { as: 'seller' })
  await screen.tap('添加商品规格')
  const save = () => screen.tap(screen.query('[role=dialog] [type=submit]')!)
  screen.hold('/store/goods/prodProp/list')
  await screen.tap('添加规格值')
  await screen.type('规格值', '墨绿')
  screen.loseReply('PUT /store/goods/prodProp')
  await save()
  await save()
  await screen.tap('添加规格值')
  await screen.type('规格值', '米白')
  await save()
  const [colour] = screen.platform.db(shopSpecifications).list({ shopId: 1, propName: '颜色' })
  expect(colour!.values.slice(-2)).toMatchObject([{ propValue: '墨绿' }, { propValue: '米白' }])
})

test('does not fill the form for new goods with goods edited before a reload', async () => {
  const screen = await openPage('/pagesA/myStore/editProd?prodId=16', { as: 'seller' })
  const name = () => screen.query<HTMLInputElement>('[placeholder="请输入商品名称"]')!.value
  expect(name()).not.toBe('')
  nav.push('/pagesA/myStore/addProp')
  await screen.settle()
  // After a reload the pages below are not built.
  nav.resetCoveredPages()
  nav.push('/pagesA/myStore/prodPromise')
  await screen.settle()
  nav.relaunch('/pagesA/myStore/editProd')
  await screen.settle()
  expect(name()).toBe('')
})

test('selects a common category down to its last level, even if the server sends no list below it', async () => {
  const screen = await openPage('/pagesA/myStore/editProd', { as: 'seller' })
  screen.reply('/store/goods/category/childCategoryList', async (_, ask) => {
    const answer = await (await ask()).json()
    return { ...answer, rows: answer.rows.length ? answer.rows : null }
  })
  await screen.tap('商品分类')
  const favourite = screen.queryAll('.common button')[0]!
  const names = favourite.textContent!.trim()
  await screen.tap(favourite)
  await screen.tap('保存')
  await screen.see(names)
  expect([screen.route().path, names.split('>')]).toEqual([
    '/pagesA/myStore/editProd',
    [expect.any(String), expect.any(String), expect.any(String)],
  ])
})

test('does not save an incomplete category, even after quick taps', async () => {
  const screen = await openPage('/pagesA/myStore/prodCategory', { as: 'seller' })
  const row = (name: string) => screen.queryAll('[role=radio]').find((other) => other.textContent?.includes(name))!
  for (const name of ['女装', '上装外套', '大衣']) await screen.tap(row(name))
  screen.reply('/store/goods/category/childCategoryList', { code: 500, msg: '服务器繁忙' }, { once: true })
  await screen.tap(row('衬衫上衣'))
  await screen.tap('保存')
  expect(screen.toasts()).toEqual(['服务器繁忙', '请选择完整分类'])
  await screen.tap(row('衬衫上衣'))
  await screen.tap(screen.queryAll('.path button')[0]!)
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('请选择完整分类')

  // The subcategories of the first tap arrive after the second tap.
  const arrive = screen.hold('/store/goods/category/childCategoryList', { code: 200, rows: [] })
  await screen.tap(row('鞋靴'))
  await screen.tap(row('男装'))
  await arrive()
  expect(screen.text()).toContain('男装\n请选择')
  await screen.tap('保存')
  expect(screen.route().path).toBe('/pagesA/myStore/prodCategory')
})

test('keeps the specifications of saved warehouse goods', async () => {
  const platform = createPlatform()
  const product = platform
    .db(warehouseProducts)
    .list({ shopId: 901 })
    .find(({ skuTree }) => skuTree.length)!
  const [specification] = product.skuTree
  const screen = await openPage(`/pagesA/warehouse/myStore/editProd?prodId=${product.id}`, { as: 'seller', platform })
  await screen.tap('添加商品规格')
  await tapMark(screen, specification!.name)
  await tapMark(screen, specification!.children[0]!.name)
  expect(screen.toasts()).toEqual(['编辑商品不再允许新增或删除规格', '编辑商品不允许删除原有属性'])
  await screen.tap('保存')

  await screen.tap('商品详情图')
  expect(screen.route().query.url).toBe(product.content)
  await screen.tap('删除第1个')
  await screen.tap('确定')
  await screen.tap('提交审核')
  const { body } = screen.sent.last('PUT /warehousestore/goods/prod')!
  expect(body).toMatchObject({ prodType: 2, freightConfig: 2, status: 3 })
  expect(body.content).toMatch(/^<ul>(<li type='images'><img src='[^']+' width='100%'><\/li>)*<\/ul>$/)
  expect(body).not.toHaveProperty('skuIndexList')
})

test('goods that arrive late do not replace those that the seller has opened since', async () => {
  const screen = await openPage('/pagesA/myStore/prod', { as: 'seller' })
  const [first, second] = screen.platform.db(products).list({ shopId: 1 })
  const before = structuredClone(first!)
  const arrive = screen.hold(`/store/goods/prod/${first!.id}`)
  nav.push('/pagesA/myStore/editProd', { prodId: first!.id })
  await screen.settle()
  await screen.back()
  nav.push('/pagesA/myStore/editProd', { prodId: second!.id })
  await screen.type('商品名称', '换了新名字的商品')
  await arrive()
  await screen.tap('放入仓库')
  expect([first, second]).toEqual([before, expect.objectContaining({ prodName: '换了新名字的商品' })])
})

test('leaving goods while they are being submitted changes no other goods', async () => {
  const screen = await openPage('/pagesA/myStore/prod', { as: 'seller' })
  const [first, second] = screen.platform.db(products).list({ shopId: 1 })
  const before = structuredClone(second!)
  nav.push('/pagesA/myStore/editProd', { prodId: first!.id })
  await screen.type('商品名称', '换了新名字的商品')
  const arrive = screen.hold('/store/goods/prod/maxCommission')
  await screen.tap('提交审核')
  await screen.back()
  await screen.tap('离开')
  nav.push('/pagesA/myStore/editProd', { prodId: second!.id })
  await screen.settle()
  await arrive()
  expect([first, second]).toEqual([expect.objectContaining({ prodName: '换了新名字的商品' }), before])
})

test('a refused submission changes nothing, so the seller can leave without a question', async () => {
  const screen = await openPage('/pagesA/myStore/prod', { as: 'seller' })
  nav.push('/pagesA/myStore/editProd', { prodId: screen.platform.db(products).list({ shopId: 1 })[0]!.id })
  await screen.settle()
  screen.reply('/store/goods/prod/maxCommission', { code: 200, data: 0 })
  await screen.tap('提交审核')
  expect(screen.toasts()).toEqual(['商品分销佣金不得超过0%'])
  await screen.back()
  expect(screen.route().path).toBe('/pagesA/myStore/prod')
})

test('goods are loaded anew after the seller has gone back from a sub-page that was still loading them', async () => {
  vi.useFakeTimers()
  const screen = await openPage('/pagesA/myStore/prod', { as: 'seller' })
  const [first] = screen.platform.db(products).list({ shopId: 1 })
  const openEditor = () => nav.push('/pagesA/myStore/editProd', { prodId: first!.id })
  openEditor()
  await screen.tap('商家承诺服务')
  // As after a reload.
  const arrive = screen.hold(`/store/goods/prod/${first!.id}`)
  nav.resetCoveredPages()
  nav.redirect(nav.current()!.url)
  await screen.settle()
  await screen.back()
  await arrive()
  await screen.type('商品名称', '换了新名字的商品')
  await screen.tap('放入仓库')
  await screen.wait(2000)
  expect(screen.route().path).toBe('/pagesA/myStore/prod')
  first!.prodName = '在别处改名的商品'
  openEditor()
  await screen.settle()
  expect(screen.query<HTMLInputElement>('[placeholder="请输入商品名称"]')!.value).toBe('在别处改名的商品')
})
