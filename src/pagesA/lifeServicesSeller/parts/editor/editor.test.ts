import { expect, test } from 'vitest'
import { getLifeStoreProduct, type LifeStoreProduct } from '@/api/lifeStoreGoods'
import { findError } from '@/components/form/formCheck'
import { globalStore } from '@/core/store'
import { nav } from '@/kit/nav'
import { bookingTemplates } from '~platform/domains/life/records/hours'
import { lifeCategories, lifeProps, lifeServices } from '~platform/domains/life/records/services'
import { createPlatform } from '~platform/index'
import { makePicture } from '~test/device'
import { writeFirstRow } from '~test/goodsRows'
import { openPage, type Screen } from '~test/page'
import { serviceDraft } from './draft'
import { serviceRules } from './rules'

const FOLDER = '/pagesA/lifeServicesSeller/'
const GOODS = '/city-store/prod'
const rowsShown = (screen: Screen) => screen.queryAll<HTMLTextAreaElement>('[aria-label="请输入标题"]').map(({ value }) => value)

test("keeps the entered service while the shop's first category is created", async () => {
  const platform = createPlatform({ now: Date.now() })
  platform.db(lifeCategories).removeAll({ shopId: 1 })
  const screen = await openPage(`${FOLDER}editProd`, { as: 'seller', platform })
  await screen.type('商品名称', '玻璃清洗')
  await screen.tap('店内分类')
  await screen.tap('新增分类')
  await screen.type('排序', '1')
  await screen.type('分类名称', '高空作业')
  await screen.tap('提交审核')
  platform.schedule.advance(10_000)
  await screen.back()
  await screen.tap('店内分类')
  await screen.tap('高空作业')
  expect([screen.query<HTMLTextAreaElement>('textarea')!.value, screen.text()]).toEqual(['玻璃清洗', expect.stringContaining('高空作业')])
})

test('edits a new service on several pages, and sends it once', async () => {
  const platform = createPlatform()
  platform.db(lifeProps).removeAll({ shopId: 1 })
  const template = platform.db(bookingTemplates).find({ shopId: 1 })!
  const screen = await openPage(`${FOLDER}editProd`, { as: 'seller', platform })
  expect(screen.sent.last('POST /city-store/prodProp')!.body).toEqual({
    propName: '默认', shopId: 1, isColor: 0, remarkName: '', prodPropValueList: [{ propValue: '默认', pic: '', sort: '' }],
  }) // prettier-ignore

  await screen.tap('保存')
  expect(screen.toasts()).toEqual(['商品名称不能为空'])
  await screen.type('商品名称', '玻璃清洗')
  await screen.tap('添加文件')
  await screen.pick(makePicture('a'), makePicture('b'))
  await screen.tap('商品分类')
  await screen.tap('家政洗护')
  await screen.tap('店内分类')
  await screen.tap('居家保洁')
  await screen.tap('服务类型')
  await screen.tap('上门')

  await screen.tap('商品详情')
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('请新增商品详情')
  for (const [index, title] of ['面积', '次数', '多余'].entries()) {
    await screen.tap('新增')
    await screen.type('请输入标题', title, { at: index })
  }
  await screen.type('请输入说明', '20平米', { at: 0 })
  await screen.tap('删除第3行')
  await screen.tap('详情图')
  await screen.pick(makePicture('c'))
  await screen.tap('保存')
  await screen.see('面积:20平米;次数:;')

  await screen.type('商品价格', '88.5')
  await screen.type('商品库存', '60')
  await screen.type('商品有效期', '30')
  await screen.type('所需人数', '2')
  await screen.tap('商品预约')
  await screen.tap(template.name)
  await screen.tap('保存')
  await screen.see(template.name)

  await screen.tap('商品保障')
  for (const name of ['意外保障', '准时上门', '明码标价', '明码标价']) await screen.tap(name)
  await screen.tap('保存')
  await screen.see('准时上门;意外保障;')

  await writeFirstRow(screen, '购买须知', '停车')
  await screen.tap('购买须知')
  await screen.type('请输入说明', '请预留车位', { at: 0 })
  await screen.tap('保存')
  await screen.see('停车:请预留车位;')

  screen.reply(`POST ${GOODS}`, { code: 500, msg: '服务器繁忙' }, { once: true })
  await screen.tap('保存')
  await screen.tap('保存')
  await screen.tap('保存') // Ignored: the page is about to close.
  expect(screen.toasts().slice(-2)).toEqual(['服务器繁忙', '添加成功，请等待审核'])
  const sent = screen.sent.to(`POST ${GOODS}`)
  expect(sent).toHaveLength(2)
  const { imgs, pic, brief, skuList, ...body } = sent[1]!.body as LifeStoreProduct
  const { id: propId, values } = platform.db(lifeProps).find({ shopId: 1 })!
  expect(imgs.split(',')).toEqual([pic, expect.stringContaining('/')])
  expect(brief).toMatch(/^<ul><li type='images'><img src='[^']+' width="100%"><\/li><\/ul>$/)
  expect(skuList).toEqual([
    {
      skuId: '', prodId: '', properties: `${propId}:${values[0]!.valueId};`, oriPrice: '88.5', price: '88.5', stocks: '60', actualStocks: '60', skuNum: '60',
      partyCode: '', pic, skuName: '默认', prodName: '玻璃清洗', weight: 1, volume: 1, earlyWarningNum: 1,
    },
  ]) // prettier-ignore
  expect(body).toMatchObject({
    pordId: null, shopId: 1, prodName: '玻璃清洗', oriPrice: '88.5', price: '88.5', totalStocks: '60', validDay: '30', employeeNum: '2', serviceType: 2, status: 3,
    storeAppointmentId: String(template.id), prodGuarantee: '1,5',
    qmProdDetailsDescriptionList: [{ title: '面积', description: '20平米', prodId: '' }, { title: '次数', description: '', prodId: '' }],
    buyDescriptionDTOList: [{ title: '停车', description: '请预留车位' }],
  }) // prettier-ignore
  expect(body).not.toHaveProperty('prodId')
  const saved = platform.db(lifeServices).find({ prodName: '玻璃清洗' })!
  const { id: categoryId } = platform.db(lifeCategories).find({ shopId: 1, name: '居家保洁' })!
  expect(saved).toEqual({
    id: expect.any(Number), shopId: 1, prodName: '玻璃清洗', pic, imgs, categoryId: 2, shopCategoryIds: categoryId, serviceType: 2, price: 88.5,
    totalStocks: 60, validDay: 30, storeAppointmentId: template.id, employeeNum: 2, prodGuarantee: '1,5', brief, status: 3, soldNum: 0, reason: '',
    createdAt: expect.any(Number),
    details: [{ title: '面积', description: '20平米' }, { title: '次数', description: '' }],
    notes: [{ title: '停车', description: '请预留车位' }],
    skuList: [{ id: saved.id * 1000, properties: skuList[0]!.properties, skuName: '默认', price: 88.5, pic, actualStocks: 60 }],
  }) // prettier-ignore

  // Buyers see what the merchant has entered.
  saved.status = 1
  const buyer = await openPage(`/pagesA/lifeServices/dish/index?shopId=1&prodId=${saved.id}`, { platform })
  for (const text of ['玻璃清洗', '20平米', '请预留车位', '随时退 | 过期退 | 准时上门 | 意外保障', '30天内有效']) await buyer.see(text)
  expect(brief).toContain(buyer.query<HTMLImageElement>('[alt=详情图1]')!.getAttribute('src'))
})

test('creates a new service only once when the first reply was lost', async () => {
  const screen = await openPage('/pagesA/lifeServicesSeller/index', { as: 'seller' })
  const own = () => screen.platform.db(lifeServices).list({ pic: '/own.png' })
  const { id } = screen.platform.db(lifeServices).find({ shopId: 1 })!
  const { data } = await getLifeStoreProduct(id)
  const skuList = data.skuList.map((sku) => ({ ...sku, skuId: '' }))
  serviceDraft.goods = { ...data, prodId: undefined, skuList, prodName: '玻璃清洗', pic: '/own.png', imgs: '/own.png' }
  await nav.push(`${FOLDER}editProd`)
  screen.loseReply(`POST ${GOODS}`)
  await screen.tap('保存')
  expect([screen.route().path, own().length]).toEqual([`${FOLDER}editProd`, 1])
  await screen.type('商品价格', '66')
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('添加成功，请等待审核')
  expect(own()).toMatchObject([{ prodName: '玻璃清洗', price: 66 }])
})

test('loads a service by its address, keeps what was typed, and sends all of its fields', async () => {
  const platform = createPlatform()
  const service = platform.db(lifeServices).find({ shopId: 1 })!
  const screen = await openPage(`${FOLDER}editProd?prodId=${service.id}`, {
    as: 'seller',
    platform,
    before: ({ reply }) => reply(`GET ${GOODS}/${service.id}`, { code: 500, msg: '商品加载失败' }, { once: true }),
  })
  expect(screen.text()).not.toContain('保存')
  await screen.tap('点击重试')
  await screen.type('商品价格', '120')

  // The table is saved at once, by its own request. The pictures are saved with the service.
  const titles = service.details.map(({ title }) => title)
  await screen.tap('商品详情')
  expect(rowsShown(screen)).toEqual(titles)
  await screen.tap('新增')
  await screen.type('请输入标题', '产地', { at: titles.length })
  await screen.tap('删除第1张图片')
  screen.reply('POST /city-store/ProdDetailsDescription/addOrUpdate', { code: 500, msg: '服务器繁忙' }, { once: true })
  await screen.tap('保存')
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('保存成功')
  expect((screen.sent.last('POST /city-store/ProdDetailsDescription/addOrUpdate')!.body as { list: object[] }).list.at(-1)).toEqual({
    title: '产地',
    description: '',
    prodId: service.id,
  })
  expect(service.details.map(({ title }) => title)).toEqual([...titles, '产地'])
  await screen.see('产地:;')
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('请上传商品详情图')
  await screen.tap('商品详情')
  await screen.tap('详情图')
  await screen.pick(makePicture('c'))
  await screen.tap('保存')

  // Edited rows of "购买须知" change the service at once, even if the merchant goes back without saving.
  await screen.tap('购买须知')
  await screen.tap('删除第1行')
  await screen.back()
  expect(screen.text()).not.toContain(service.notes[0]!.title)

  await screen.type('商品库存', '12.5')
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('请输入正确的商品库存')
  await screen.type('商品库存', '12')
  await screen.type('商品有效期', '45天')
  await screen.tap('保存')
  expect(screen.toasts().at(-1)).toBe('编辑成功，请等待审核')
  expect(screen.sent.last(`PUT ${GOODS}`)!.body).toMatchObject({
    prodId: service.id,
    price: '120',
    refundPolicy: expect.any(String),
    skuList: [{ skuId: service.skuList[0]!.id, price: '120', oriPrice: '120', skuNum: '12' }],
  })
  expect(service).toMatchObject({ status: 3, price: 120, validDay: 45, notes: [{ title: '温馨提示' }] })
})

test('does not open the service of a closed editor in the next one', async () => {
  const { id, prodName } = createPlatform().db(lifeServices).find({ shopId: 1 })!
  const screen = await openPage(`${FOLDER}editProd?prodId=${id}`, { as: 'seller' })
  await screen.tap('购买须知')
  // As after a reload: the editor below is not mounted yet, and this page has loaded the service itself.
  const service = serviceDraft.goods
  nav.resetCoveredPages()
  await screen.settle()
  serviceDraft.goods = service
  nav.relaunch(`${FOLDER}shopManageList`)
  await screen.settle()
  expect(globalStore.lifeServicesSeller.lifeServicesSellerProdInfo).toBeNull()
  await screen.tap('添加商品')
  await screen.see('请输入商品价格')
  expect(screen.query<HTMLTextAreaElement>('textarea')!.value).not.toBe(prodName)
})

test('previews a service as buyers see it, without buttons to buy or share it', async () => {
  const { id } = createPlatform().db(lifeServices).find({ shopId: 1 })!
  const screen = await openPage(`${FOLDER}prodDetail?prodId=${id}`, { as: 'seller' })
  await screen.see(/在线预约 \| .+可用 \| 30天内有效/)
  await screen.see(/服务内容：\s*2小时/)
  for (const absent of ['评价', '购物车', '抢购']) expect(screen.text()).not.toContain(absent)
  expect(screen.query('[aria-label=分享]')).toBeNull()
  await screen.tap('随时退 | 过期退')
  await screen.see('保障说明')
  await screen.back()
  expect(screen.route().path).toBe(`${FOLDER}prodDetail`)
})

test.each([
  [{}, undefined],
  [{ categoryId: 0 }, '请选择商品分类'],
  [{ brief: '' }, '请上传商品详情图'],
  [{ price: '0' }, '请输入商品价格'],
  [{ price: 'abc' }, '请输入商品价格'],
  [{ price: '0.01' }, undefined],
  [{ totalStocks: '0' }, '请输入正确的商品库存'],
  [{ totalStocks: '12.5' }, '请输入正确的商品库存'],
  [{ totalStocks: ' 7 ' }, undefined],
  [{ totalStocks: '1000000000' }, undefined],
  [{ totalStocks: '1000000001' }, '商品库存数量只能在0-1000000000之间'],
  [{ employeeNum: '' }, '请设置正确的服务所需人数'],
  [{ employeeNum: 1000000001 }, '服务所需人数只能在0-1000000000之间'],
  [{ buyDescriptionDTOList: [], storeAppointmentId: '' }, '请设置商品预约时间'],
])('checks a service with %o: %s', (changes, message) => {
  const row = { title: '面积', description: '' }
  const service = {
    prodName: '玻璃清洗', imgs: '/a.png', categoryId: 1, shopCategoryIds: 100, serviceType: 2, brief: '<ul></ul>', qmProdDetailsDescriptionList: [row],
    price: '1', totalStocks: '1', validDay: '1', storeAppointmentId: '1', employeeNum: 1, buyDescriptionDTOList: [row], ...changes,
  } // prettier-ignore
  expect(findError(service as unknown as LifeStoreProduct, serviceRules)?.message).toBe(message)
})
