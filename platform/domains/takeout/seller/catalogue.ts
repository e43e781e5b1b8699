import type { TakeoutSellerProd } from '@/api/takeoutSellerGoods'
import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import type { Call } from '../../../routes'
import { formatTime } from '../../../times'
import { serveCategoryConsole } from '../../localShops/categories'
import { goodsConsole, readDetailRows, toDetailRows } from '../../localShops/goodsConsole'
import { skuIdOf, type LocalSku } from '../../localShops/records'
import { serveSpecificationConsole } from '../../localShops/specifications'
import { takeout } from '../family'
import { pictureOf, platformCategories } from '../records/categories'
import { deliveryTemplates } from '../records/deliveries'
import { shopCategories, shopProps, takeoutGoods, type TakeoutGoods } from '../records/goods'
import { takeoutShops } from '../records/shops'

const MAX_SKUS = 999

const readPrice = (value: unknown, name: string): number => {
  const price = Number(value)
  if (value === '' || value === null || value === undefined || !Number.isFinite(price) || price < 0) throw refuse(`请输入${name}`)
  return Math.round(price * 100) / 100
}

function readSkus(sent: unknown, goods: Pick<TakeoutGoods, 'id' | 'pic' | 'skuList'>): LocalSku[] {
  const list = (Array.isArray(sent) ? sent : []).map((entry) => Object(entry) as Record<string, unknown>)
  if (!list.length || list.length > MAX_SKUS) throw refuse('请选择商品规格')
  const ids = new Set(goods.skuList.map(({ id }) => id))
  let next = Math.max(-1, ...goods.skuList.map(({ id }) => id % 1000)) + 1
  return list.map((entry) => {
    const properties = String(entry.properties ?? '')
    const skuId = Number(entry.skuId ?? entry.id)
    const existing = goods.skuList.find((sku) => (ids.has(skuId) ? sku.id === skuId : properties && sku.properties === properties))
    const stock = Number(entry.actualStocks)
    if (!Number.isInteger(stock) || stock < 0) throw refuse('请完整且正确地填写规格配置信息！')
    if (!existing && next >= 1000) throw refuse('商品规格过多')
    return {
      id: existing?.id ?? skuIdOf(goods.id, next++),
      properties,
      skuName: String(entry.skuName ?? '') || '标准',
      price: readPrice(entry.price, '规格价格'),
      ...(existing?.oriPrice && { oriPrice: existing.oriPrice }),
      pic: String(entry.pic || '') || goods.pic,
      actualStocks: stock,
      weight: Number(entry.weight) || 0,
    }
  })
}

const toProd = ({ id, details, createdAt, insert: _, indicationTags: __, typedPrice, ...goods }: TakeoutGoods): TakeoutSellerProd => ({
  ...goods,
  price: typedPrice ?? goods.price,
  prodId: id,
  createTime: formatTime(createdAt),
  skuList: goods.skuList.map((sku) => ({ ...sku, skuId: sku.id, prodName: goods.prodName, stocks: sku.actualStocks, earlyWarningNum: '' })),
  qmProdDetailsDescriptionList: toDetailRows({ id, details }),
})

/** A merchant's goods, and the categories of the menu. */
export function serveTakeoutCatalogue(platform: Platform) {
  const { storeApi, db, schedule } = platform
  const role = 'takeoutSeller'
  serveSpecificationConsole(platform, { family: takeout, specifications: shopProps, role, base: '/wmstore/takeout' })
  serveCategoryConsole(platform, {
    table: shopCategories,
    role,
    base: '/wmstore/takeout/shopProdCategory',
    isUsed: (categoryId) => !!db(takeoutGoods).find({ shopCategoryIds: categoryId }),
  })
  const { needGoods, review } = goodsConsole(platform, { table: takeoutGoods, role, base: '/wmstore/takeout', show: toProd })

  function readForm(call: Call, goods: TakeoutGoods) {
    const { shopId, text, number, body } = call
    const sent = Object(body) as Record<string, unknown>
    const isPharmacy = db(takeoutShops).get(shopId)?.businessType === '2'
    const prodName = text('prodName')
    if (prodName.length < 3 || prodName.length > 50) throw refuse('商品名称长度在3-50个字符之间')
    const category = db(shopCategories).need(text('shopCategoryIds'), '请选择商品分类', { shopId, status: 4 })
    const imgs = text('imgs')
    if (!imgs) throw refuse('请上传商品图')
    const storeDeliveryId = number('storeDeliveryId')
    if (storeDeliveryId) db(deliveryTemplates).need(storeDeliveryId, '运费模板不存在', { shopId })
    const pic = text('pic') || imgs.split(',')[0]!
    Object.assign(goods, {
      prodName,
      shopCategoryIds: category.id,
      pic,
      imgs,
      typedPrice: readPrice(sent.price, '商品价格'),
      totalStocks: readPrice(sent.totalStocks, '商品库存'),
      packFee: readPrice(sent.packFee, '打包费'),
      offlineVerification: number('offlineVerification') ? 1 : 0,
      categoryId: number('categoryId'),
      storeDeliveryId,
      skuList: readSkus(sent.skuList, { ...goods, pic }),
      details: readDetailRows(sent.qmProdDetailsDescriptionList),
      ...(isPharmacy && { medicineType: text('medicineType') === '1' ? '1' : '2', content: text('content') }),
    })
    // Buyers are offered the first SKU, so the menu shows its price.
    goods.price = goods.skuList[0]!.price
  }

  const emptyGoods = (shopId: number): Omit<TakeoutGoods, 'id'> => ({
    shopId, prodName: '', pic: '', imgs: '', shopCategoryIds: 0, categoryId: 0, price: 0, soldNum: 0, totalStocks: 0, packFee: 0,
    offlineVerification: 0, storeDeliveryId: 0, status: 0, skuList: [], details: [], createdAt: schedule.now(),
  }) // prettier-ignore

  storeApi.post('/wmstore/takeout/prod', role, (call) => {
    const goods = db(takeoutGoods).add(emptyGoods(call.shopId))
    try {
      readForm(call, goods)
    } catch (error) {
      db(takeoutGoods).remove(goods.id)
      throw error
    }
    review(goods)
    return ok({ prodId: goods.id }, '提交成功')
  })

  storeApi.put('/wmstore/takeout/prod', role, (call) => {
    const goods = needGoods(call)
    if (call.text('isDel') === '1') {
      if (goods.status === 1) throw refuse('请先下架商品')
      db(takeoutGoods).remove(goods.id)
      return ok(null, '删除成功')
    }
    if (call.number('status') === 0) {
      goods.status = 0
      return ok(null, '操作成功')
    }
    readForm(call, goods)
    review(goods)
    return ok(null, '提交成功')
  })

  storeApi.get('/wmstore/takeout/prodCategory/list', role, (call) =>
    rows(
      platformCategories.flatMap(({ children }) => children),
      call,
      ({ id, name, picture }) => ({ categoryId: id, categoryName: name, pic: pictureOf(picture) }),
    ),
  )
}
