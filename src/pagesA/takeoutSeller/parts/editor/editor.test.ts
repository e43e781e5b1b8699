import { expect, test } from 'vitest'
import { getTakeoutSellerProd } from '@/api/takeoutSellerGoods'
import { findError } from '@/components/form/formCheck'
import { bus } from '@/kit/bus'
import { nav } from '@/kit/nav'
import { deliveryTemplates } from '~platform/domains/takeout/records/deliveries'
import { shopProps, takeoutGoods } from '~platform/domains/takeout/records/goods'
import { takeoutShops } from '~platform/domains/takeout/records/shops'
import { createPlatform } from '~platform/index'
import { makePicture } from '~test/device'
import { writeFirstRow } from '~test/goodsRows'
import { openPage, type Screen } from '~test/page'
import { prodDraft, type EditedProd } from './draft'
import { dish, medicine } from './kinds'

const FOLDER = '/pagesA/takeoutSeller/'
const GOODS = '/wmstore/takeout/prod'
const tickCheckbox = (screen: Screen, name: string) =>
  screen.tap(screen.queryAll('[role=checkbox]').find((box) => box.textContent?.trim() === name)!)
const errorMessages = (screen: Screen) => screen.queryAll('[role=alert]').map(({ textContent }) => textContent)
const addPictures = async (screen: Screen, ...names: string[]) => {
  await screen.tap('添加商品图')
  await screen.pick(...names.map(makePicture))
}

test('edits new goods on several pages, and sends them once', async () => {
  const screen = await openPage(`${FOLDER}editProd`, { as: 'seller' })
  await screen.tap('确定')
  expect(errorMessages(screen)).toEqual([
    '请输入商品名称', '请选择商品分类', '请上传商品图', '请选择商品规格', '请选择商品详情', '请输入商品价格', '请输入商品库存', '请输入打包费',
  ]) // prettier-ignore
  await screen.type('请输入商品名称', '面条')
  expect(errorMessages(screen)).toContain('商品名称长度在3-50个字符之间')
  await screen.type('商品名称', '番茄牛腩面')

  await screen.tap('商品分类')
  await screen.tap('保存')
  expect(screen.toasts()).toEqual(['请选择分类'])
  await screen.tap('炒饭')
  await screen.tap('保存')
  await screen.see('炒饭')

  await screen.tap('商品图')
  await screen.tap('确定')
  expect(screen.toasts().at(-1)).toBe('请添加图片')
  await addPictures(screen, 'a', 'b')
  await screen.tap('确定')

  await screen.tap('添加商品规格')
  await screen.tap('批量设置')
  expect(screen.toasts().at(-1)).toBe('请选择规格及规格值')
  for (const name of ['辣度', '微辣', '份量', '大份', '标准份']) await tickCheckbox(screen, name)
  expect(screen.queryAll('main li h3').map(({ textContent }) => textContent)).toEqual(['标准份&微辣', '大份&微辣'])
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('请完整且正确地填写规格配置信息！')
  await screen.tap('批量设置')
  await screen.tap('全选')
  await screen.tap('下一步，请设置售卖信息')
  const applyToAll = () => screen.tap(screen.queryAll('[role=dialog]').at(-1)!.querySelector('[type=submit]')!)
  await screen.type('价格', '22.5', { at: 2 })
  await applyToAll()
  expect(screen.toasts().at(-1)).toBe('请完整且正确地填写规格配置信息！')
  await screen.type('库存', '30', { at: 2 })
  await applyToAll()
  await screen.tap('批量设置')
  expect(screen.queryAll('[role=dialog] [aria-checked=true]')).toEqual([])
  await screen.back()
  await screen.type('价格', '26', { at: 1 })
  // Opening the catalogue of specifications does not change the table.
  await screen.tap('规格管理')
  await screen.back()
  await screen.tap('保存')
  await screen.see('标准份微辣、大份微辣')

  await writeFirstRow(screen, '商品详情', '口味')

  await screen.type('请输入商品价格', '22.5')
  await screen.type('请输入商品库存', '60')
  await screen.type('请输入打包费', '1')
  screen.reply(`POST ${GOODS}`, { code: 500, msg: '服务器繁忙' }, { once: true })
  await screen.tap('确定')
  await screen.tap('确定')
  await screen.tap('确定') // Ignored: the page is about to close.
  expect(screen.toasts().slice(-2)).toEqual(['服务器繁忙', '外卖商品发布成功!运营商会尽快为您审核'])
  const sent = screen.sent.to(`POST ${GOODS}`)
  expect(sent).toHaveLength(2)
  const { imgs, pic, skuList, ...body } = sent[1]!.body as EditedProd
  expect(body).toMatchObject({
    prodId: '',
    prodName: '番茄牛腩面',
    status: 3,
    price: '22.5',
    totalStocks: '60',
    categoryId: '',
    offlineVerification: 0,
  })
  expect(imgs!.split(',')).toEqual([pic, expect.stringContaining('/')])
  expect(skuList).toEqual([
    expect.objectContaining({
      properties: '100:10000;101:10101;',
      skuName: '标准份微辣',
      price: '22.5',
      actualStocks: '30',
      stocks: '30',
      skuId: '',
    }),
    expect.objectContaining({ properties: '100:10001;101:10101;', skuName: '大份微辣', price: '26' }),
  ])
  expect(skuList![0]).not.toHaveProperty('changeNum')
  expect(screen.platform.db(takeoutGoods).list().at(-1)).toMatchObject({ shopId: 1, prodName: '番茄牛腩面', status: 3 })
})

test('creates new goods only once when the first reply was lost', async () => {
  const screen = await openPage('/pagesA/takeoutSeller/index', { as: 'seller' })
  const own = () => screen.platform.db(takeoutGoods).list({ pic: '/own.png' })
  const { id } = screen.platform.db(takeoutGoods).find({ shopId: 1 })!
  const { data } = await getTakeoutSellerProd(id)
  const skuList = data.skuList.map((sku) => ({ ...sku, skuId: '' }))
  prodDraft.goods = { ...data, prodId: '', skuList, prodName: '葱油拌面', pic: '/own.png', imgs: '/own.png' }
  await nav.push(`${FOLDER}editProd`)
  screen.loseReply(`POST ${GOODS}`)
  await screen.tap('确定')
  expect([screen.route().path, own().length]).toEqual([`${FOLDER}editProd`, 1])
  await screen.type('打包费', '1.5')
  await screen.tap('确定')
  expect(screen.toasts().at(-1)).toBe('外卖商品发布成功!运营商会尽快为您审核')
  expect(own()).toMatchObject([{ prodName: '葱油拌面', packFee: 1.5, skuList: skuList.map(({ skuName }) => ({ skuName })) }])
})

test('loads saved goods by their address, keeps their specifications, and sends all of their fields', async () => {
  const platform = createPlatform()
  const goods = platform
    .db(takeoutGoods)
    .list({ shopId: 1 })
    .find(({ skuList }) => skuList.length === 2)!
  const template = platform.db(deliveryTemplates).find({ shopId: 1 })!
  Object.assign(goods, { storeDeliveryId: template.id })
  const [first] = goods.skuList
  platform.db(shopProps).remove(Number(first!.properties.split(':')[0]))
  const screen = await openPage(`${FOLDER}editProd?prodId=${goods.id}`, {
    as: 'seller',
    platform,
    before: ({ reply }) => reply(`${GOODS}/${goods.id}`, { code: 500, msg: '商品加载失败' }, { once: true }),
  })
  expect(screen.text()).not.toContain('确定')
  await screen.tap('点击重试')
  await screen.see('编辑商品')

  await screen.tap('添加商品规格')
  await tickCheckbox(screen, '辣度')
  expect(screen.toasts().at(-1)).toBe('编辑商品不再允许新增或删除规格')
  await screen.type('价格', '19.9', { at: 0 })
  await screen.tap('保存')

  // The description of saved goods is loaded from the server, and saved there at once.
  await screen.tap('商品详情')
  await screen.tap('新增')
  await screen.type('请输入标题', '产地', { at: goods.details.length })
  screen.reply('POST /wmstore/takeout/ProdDetailsDescription/addOrUpdate', { code: 500, msg: '服务器繁忙' }, { once: true })
  await screen.tap('保存')
  await screen.tap('保存')
  expect(goods.details.at(-1)).toMatchObject({ title: '产地', description: '' })

  await screen.tap('确定')
  expect(screen.toasts().at(-1)).toBe('外卖商品编辑成功!运营商会尽快为您审核')
  expect(screen.sent.last(`PUT ${GOODS}`)!.body).toMatchObject({
    prodId: goods.id,
    status: 3,
    storeDeliveryId: template.id,
    categoryId: goods.categoryId,
    skuList: [{ properties: first!.properties, skuName: first!.skuName, skuId: first!.id, price: '19.9' }, {}],
  })
})

test('merchant and buyers see what buyers pay, which follows the specifications and not the price of the dish', async () => {
  const platform = createPlatform()
  const dish = platform.db(takeoutGoods).get(1003)!
  const [standard, large] = dish.skuList
  standard!.actualStocks = large!.actualStocks = 0
  const screen = await openPage(`${FOLDER}editProd?prodId=1003`, { as: 'seller', platform })
  await screen.see(`买家实付¥${standard!.price}-¥${large!.price}，见“添加商品规格”`)
  await screen.see('规格合计0')
  await screen.type('商品价格', '9.9')
  await screen.tap('确定')
  platform.schedule.advance(60_000)

  const buyer = await openPage('/pagesA/takeout/dish/index?shopId=1&prodId=1003', { platform })
  await buyer.see(`￥${standard!.price}`)
  expect(buyer.text()).not.toContain('9.9')
  const merchant = await openPage(`${FOLDER}myStore/applicationDetail?prodId=1003`, { as: 'seller', platform })
  await merchant.see(/商品价格\s*9\.9/)
})

test('new goods start empty after the merchant has left a sub-page that was still loading others', async () => {
  const screen = await openPage(`${FOLDER}shopManageList`, { as: 'seller' })
  nav.push(`${FOLDER}editProd`, { prodId: 1000 })
  await screen.tap('商品图')
  // As after a reload.
  const arrive = screen.hold(`GET ${GOODS}/1000`)
  nav.resetCoveredPages()
  nav.redirect(nav.current()!.url)
  await screen.settle()
  await screen.back()
  await screen.see('编辑商品')
  await arrive()
  await screen.back()
  await screen.tap('添加商品')
  await screen.see('新增商品')
})

test('a pharmacy writes instructions and chooses a delivery fee', async () => {
  const platform = createPlatform()
  platform.db(takeoutShops).get(1)!.businessType = '2'
  const template = platform.db(deliveryTemplates).find({ shopId: 1 })!
  const screen = await openPage(`${FOLDER}shopManageList`, { as: 'seller', platform })
  await screen.tap('添加商品')
  expect(screen.route().path).toBe(`${FOLDER}medicineEditProd`)
  await screen.type('请输入商品名称', '维生素C片')
  await screen.tap('处方药')

  await screen.see('新增药品')
  await screen.tap('药品详情')
  expect(screen.queryAll<HTMLTextAreaElement>('[aria-label="请输入标题"]').map(({ value }) => value)).toEqual([
    '主治功能',
    '用法用量',
    '贮藏方法',
  ])
  await screen.tap('保存')
  await screen.see('主治功能、用法用量、贮藏方法')
  await screen.see('新增药品')

  await writeFirstRow(screen, '药品说明', '禁忌')

  await screen.tap('配送费')
  expect(screen.route()).toEqual({ path: `${FOLDER}deliveryTemplate`, query: { storeDeliveryId: '' } })
  bus.emit('chooseTemplate', { id: template.id })
  nav.back()
  await screen.see(template.name)

  await screen.tap('药品分类')
  await screen.tap('炒饭')
  await screen.tap('保存')
  await screen.tap('药品图')
  await addPictures(screen, 'a')
  await screen.tap('确定')
  await screen.tap('药品规格')
  await tickCheckbox(screen, '份量')
  await tickCheckbox(screen, '标准份')
  await screen.type('价格', '9')
  await screen.type('库存', '0')
  await screen.tap('保存')
  await screen.type('请输入药品价格', '9')
  await screen.type('请输入药品库存', '0')
  await screen.type('请输入打包费', '0')
  await screen.tap('确定')
  expect(screen.sent.last(`POST ${GOODS}`)!.body).toMatchObject({
    status: 1,
    medicineType: '1',
    content: JSON.stringify([{ title: '禁忌', description: '' }]),
    storeDeliveryId: template.id,
  })
  expect(screen.toasts().at(-1)).toBe('外卖商品发布成功!运营商会尽快为您审核')
})

test.each([
  ['medicineEditProd?prodId=1000', 'shopProdCategory', '药品分类', '招牌盖饭'],
  ['storeSetting', 'storeDelivery', '配送设置', '按距离收费'],
])('%s offers a retry, not a placeholder, for a chosen value whose name failed to load', async (page, record, label, name) => {
  const screen = await openPage(FOLDER + page, {
    as: 'seller',
    before: ({ fail }) => fail(`GET /wmstore/takeout/${record}/*`, { once: true }),
  })
  const row = () => screen.queryAll('button').find(({ textContent }) => textContent!.startsWith(label))!.textContent
  expect(row()).toBe(`${label}*`)
  await screen.tap(`${label}加载失败，点击重试`)
  expect(row()).toBe(`${label}*${name}`)
})

test('does not create goods from a specification that was deleted in the meantime', async () => {
  const screen = await openPage(`${FOLDER}myStore/addProp`, { as: 'seller' })
  for (const name of ['辣度', '微辣', '份量', '大份']) await tickCheckbox(screen, name)
  await screen.type('价格', '22.5')
  await screen.type('库存', '30')
  await screen.tap('规格管理')
  screen.platform.db(shopProps).remove(101)
  await screen.back()
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('请完整且正确地填写规格配置信息！')
  expect(screen.route().path).toBe(`${FOLDER}myStore/addProp`)
})

test('keeps two new values of a specification on a slow connection, and adds each once', async () => {
  const screen = await openPage(`${FOLDER}myStore/addProp`, { as: 'seller' })
  await tickCheckbox(screen, '份量')
  async function addValue(value: string) {
    await screen.tap('新增规格值')
    await screen.type('规格值', value)
    await screen.tap(screen.queryAll('[role=dialog]').at(-1)!.querySelector('[type=submit]')!)
  }
  const release = screen.hold('/wmstore/takeout/prodProp/list')
  await addValue('小份')
  screen.loseReply('PUT /wmstore/takeout/prodProp')
  await addValue('特大份')
  await screen.tap(screen.queryAll('[role=dialog]').at(-1)!.querySelector('[type=submit]')!)
  await release()
  expect(
    screen.platform
      .db(shopProps)
      .get(100)!
      .values.map(({ propValue }) => propValue),
  ).toEqual(['标准份', '大份', '小份', '特大份'])
})

test('edits specification values in place, and deletes the selected specifications with one request', async () => {
  const screen = await openPage(`${FOLDER}myStore/speManagement`, { as: 'seller' })
  await screen.tap('删除')
  expect(screen.toasts()).toEqual(['请至少选择一项'])
  await screen.tap('编辑')
  await screen.tap('+ 新增规格值')
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('请填写正确的规格值且长度不能超过100')
  await screen.type('规格值', '小份', { at: 2 })
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('保存成功')
  await screen.see('标准份、大份、小份')

  screen.platform.db(takeoutGoods).removeAll({ shopId: 1 })
  await tickCheckbox(screen, '份量')
  await tickCheckbox(screen, '辣度')
  expect(screen.queryAll('[aria-checked=true]')).toHaveLength(3)
  await screen.tap('删除')
  await screen.see('是否确认删除已选的规格管理?')
  await screen.tap('确定')
  await screen.see('暂无规格')
  expect(screen.sent.to('DELETE /wmstore/takeout/prodProp/*')).toHaveLength(1)
})

test.each([
  ['商品', { prodName: '长'.repeat(50) }, undefined],
  ['商品', { prodName: '长'.repeat(51) }, '商品名称长度在3-50个字符之间'],
  ['商品', { price: '.' }, '请输入商品价格'],
  ['商品', { totalStocks: '0' }, '商品库存数量只能在0-1000000000之间'],
  ['商品', { totalStocks: '999999999' }, undefined],
  ['商品', { totalStocks: '1000000000' }, '商品库存数量只能在0-1000000000之间'],
  ['药品', { totalStocks: '0' }, undefined],
  ['药品', { prodName: '药' }, '药品名称长度在3-50个字符之间'],
  ['药品', { storeDeliveryId: 0 }, '请选择配送费'],
] as const)('checks %s with %o: %s', (noun, changes, message) => {
  const goods = {
    prodName: '番茄牛腩面', shopCategoryIds: 101, imgs: '/a.png', skuList: [{}], qmProdDetailsDescriptionList: [{}],
    price: '1', totalStocks: '1', packFee: 0, content: '[]', storeDeliveryId: 5, ...changes,
  } // prettier-ignore
  expect(
    findError(goods as unknown as Parameters<typeof findError<Required<EditedProd>>>[0], (noun === '商品' ? dish : medicine).rules)
      ?.message,
  ).toBe(message)
})
