import type { GoodsShelfStatus, SellerGoods, SellerGoodsRow, SellerSku } from '@/api/storeGoods'
import type { Platform } from '../../../platform'
import { ok, refuse } from '../../../replies'
import type { Call } from '../../../routes'
import { formatTime } from '../../../times'
import { sumOf, toCents } from '../../money/cents'
import { categories, ON_SALE, shops, MAX_SKUS_PER_PRODUCT, type GoodsTerms, type Product, type Sku } from '../records/goods'
import { freightTemplates, type ShopSpecification } from '../records/shopSettings'
import { warehouseStores } from '../records/stores'
import { categoryPath, maxCommission } from './categories'
import type { StoreConsole } from './consoles'
import { resumeReview, scheduleReview } from './goodsReview'

/** The states of goods on each tab of the goods list, by `prodStatus`. */
const statusesByTab: Record<string, GoodsShelfStatus[]> = { 1: [1], 2: [0, 3], 4: [2, 4] }

const termNames = [
  'address', 'deliveryAddress', 'storeName', 'deliveryCompany', 'contactPerson', 'contactNumber', 'provinceId', 'cityId', 'areaId', 'lon', 'lat',
  'commissionRatio', 'liveRatio', 'merchantServices', 'freightConfig', 'deliveryTemplateId', 'isInvoice', 'isRecommend', 'prodType', 'publishType', 'stockConfig',
] as const satisfies (keyof GoodsTerms)[] // prettier-ignore

const stockOf = ({ skuList }: Product) => sumOf(skuList, ({ actualStocks }) => actualStocks)

/** Reads "9:3;10:7;" as pairs of specification and value ids, in the order of the specifications. */
const readPairs = (properties: string) =>
  [...properties.matchAll(/(\d+):(\d+)/g)]
    .map(([, specification, value]) => [Number(specification), Number(value)] as const)
    .sort(([a], [b]) => a - b)

const toKey = (pairs: (readonly [number, number])[]) => pairs.map(([specification, value]) => `${specification}:${value};`).join('')

const readAmount = (value: unknown, name: string): number => {
  const amount = Number(value || 0)
  if (!Number.isFinite(amount) || amount < 0) throw refuse(`请输入正确的${name}`)
  return amount
}

/** Goods management in the console of a store. */
export function serveSellerGoods(platform: Platform, { role, prefix, kind, goods, specifications, prodType }: StoreConsole) {
  const { storeApi, db } = platform
  const need = ({ shopId, text }: Call) => db(goods).need(text('prodId'), '商品不存在', { shopId })
  const nameOf = (shopId: number) =>
    (kind === 'mall' ? db(shops).get(shopId)?.businessName : db(warehouseStores).get(shopId)?.warehouseName) ?? ''

  function toSellerGoods(product: Product): SellerGoods {
    const { skuTerms = {}, skuIdsUsed: _, typedPrice = product.price, ...terms } = product.terms ?? {}
    const { id, categoryId, prodName, pic, imgs, content, oriPrice, status, skuList } = product
    return {
      ...terms,
      prodId: id,
      prodName,
      categoryId,
      categoryName: categoryPath(db, categoryId)
        .map(({ categoryName }) => categoryName)
        .join('>'),
      pic,
      imgs,
      content,
      price: typedPrice,
      oriPrice,
      totalStocks: stockOf(product),
      status,
      shopName: nameOf(product.shopId),
      skuList: skuList.map((sku, at): SellerSku => ({
        earlyWarningNum: 0,
        livePrice: '',
        livePriceDistribute: '',
        partyCode: '',
        ...skuTerms[sku.id],
        skuId: sku.id,
        properties: toKey(readPairs(sku.properties)),
        skuName: sku.skuName,
        prodName,
        price: sku.price,
        actualStocks: sku.actualStocks,
        stocks: sku.actualStocks,
        weight: sku.weight ?? 0,
        volume: sku.volume ?? 0,
        pic: sku.pic,
        sort: at + 1,
      })),
      stocksWhenRead: Object.fromEntries(skuList.map((sku) => [sku.id, sku.actualStocks])),
    }
  }

  /** The specifications and values that the SKUs use, as buyers choose from them. */
  function readTree(shopId: number, keys: (readonly [number, number])[][]): Product['skuTree'] {
    const chosen = new Map<number, Set<number>>()
    for (const [specification, value] of keys.flat()) chosen.set(specification, (chosen.get(specification) ?? new Set()).add(value))
    if (keys.some((pairs) => pairs.length !== chosen.size)) throw refuse('每个规格都要选择规格值')
    return [...chosen]
      .sort(([a], [b]) => a - b)
      .map(([id, values]) => {
        const specification: ShopSpecification = db(specifications).need(id, '商品规格不存在', { shopId })
        const children = specification.values
          .filter(({ valueId }) => values.has(valueId))
          .map(({ valueId, propValue }) => ({ id: valueId, name: propValue }))
        if (children.length < values.size) throw refuse('商品规格值不存在')
        return { id, name: specification.propName, children }
      })
  }

  function readSkus(product: Product, sent: SellerGoods) {
    const list = Array.isArray(sent.skuList) ? sent.skuList : []
    if (!list.length) throw refuse('请选择商品规格')
    const keys = list.map(({ properties }) => readPairs(String(properties ?? '')))
    if (new Set(keys.map(toKey)).size < keys.length) throw refuse('商品规格重复')
    const skuTree = readTree(product.shopId, keys)

    let skuIdsUsed = product.terms?.skuIdsUsed ?? product.skuList.length
    const skuTerms: GoodsTerms['skuTerms'] = {}
    const skuList = list.map((row, at): Sku => {
      const properties = toKey(keys[at]!)
      const known = product.skuList.find((sku) => toKey(readPairs(sku.properties)) === properties)
      if (!known && skuIdsUsed >= MAX_SKUS_PER_PRODUCT) throw refuse('商品规格过多，请发布为新商品')
      const id = known?.id ?? product.id * MAX_SKUS_PER_PRODUCT + skuIdsUsed++
      const stock = readAmount(row.actualStocks, '库存量')
      if (!Number.isInteger(stock)) throw refuse('请输入正确的库存量')
      const price = toCents(readAmount(row.price, '商品价格')) / 100
      if (!price) throw refuse('请输入正确的商品价格')
      // Applies the seller's change to the current stock, so that sales made during the editing are kept.
      const stockWhenRead = sent.stocksWhenRead?.[id]
      const change = stockWhenRead === undefined ? Number(row.changeNum) || 0 : stock - stockWhenRead
      const { livePrice = '', livePriceDistribute = '', partyCode = '' } = row
      skuTerms[id] = { livePrice, livePriceDistribute, partyCode, earlyWarningNum: readAmount(row.earlyWarningNum, '预警量') }
      return {
        id,
        prodId: product.id,
        storeId: product.shopId,
        prodName: product.prodName,
        properties,
        skuName:
          row.skuName ||
          keys[at]!.map(([, value]) => skuTree.flatMap(({ children }) => children).find(({ id }) => id === value)?.name).join(''),
        price,
        oriPrice: Math.max(price, known?.oriPrice ?? 0),
        pic: row.pic || product.pic,
        weight: readAmount(row.weight, '商品重量'),
        volume: readAmount(row.volume, '商品体积'),
        actualStocks: known ? Math.max(0, known.actualStocks + change) : stock,
      }
    })
    return { skuTree, skuList, skuTerms, skuIdsUsed }
  }

  /** Saves the whole form, or nothing when a part of it is refused. */
  function save(call: Call, known?: Product) {
    const { shopId, body, text, number, pick } = call
    const sent = Object(body) as SellerGoods
    const prodName = text('prodName')
    const status = number('status')
    if (status !== 0 && status !== 3) throw refuse('商品状态不正确')
    if (prodName.length < 3 || prodName.length > 50) throw refuse('商品名称长度在3-50个字符之间')
    const category = db(categories).get(text('categoryId'))
    if (!category || db(categories).find({ parentId: category.id })) throw refuse('请选择商品分类')
    const typedPrice = toCents(readAmount(sent.price, '商品价格')) / 100
    if (!typedPrice) throw refuse('请输入商品价格')
    const isPaidByBuyer = kind === 'mall' && number('freightConfig') === 2
    if (isPaidByBuyer && text('deliveryTemplateId')) db(freightTemplates).need(text('deliveryTemplateId'), '运费模板不存在', { shopId })
    if (status === 3 && isPaidByBuyer && !text('deliveryTemplateId')) throw refuse('请选择运费模板')
    const highest = maxCommission(category.id)
    if (status === 3 && kind === 'mall' && number('commissionRatio') > highest) throw refuse(`商品分销佣金不得超过${highest}%`)

    const draft: Omit<Product, 'id'> = {
      soldNum: 0,
      refPoints: 0,
      tag: 'new',
      brandId: 0,
      createdAt: platform.schedule.now(),
      ...known,
      shopId,
      prodName,
      categoryId: category.id,
      pic: text('pic'),
      imgs: text('imgs'),
      content: text('content'),
      price: typedPrice,
      oriPrice: typedPrice,
      status: 0,
      skuTree: [],
      skuList: known?.skuList ?? [],
    }
    const product = known ?? db(goods).add(draft)
    try {
      const { skuTree, skuList, skuTerms, skuIdsUsed } = readSkus({ ...draft, id: product.id }, sent)
      const terms = { ...known?.terms, ...pick<GoodsTerms>(...termNames), prodType, typedPrice, skuTerms, skuIdsUsed }
      // The product page opens with the first SKU, so the product shows its price.
      const { price, oriPrice } = skuList[0]!
      Object.assign(product, draft, { price, oriPrice, skuTree, skuList, terms })
    } catch (refusal) {
      if (!known) db(goods).remove(product.id)
      throw refusal
    }
    if (status === 3) scheduleReview(platform, product)
    return ok(null, '保存成功')
  }

  storeApi.get(`${prefix}/goods/prod/list`, role, ({ shopId, text, pageNum, pageSize }) => {
    const words = text('prodName').toLowerCase().split(/\s+/).filter(Boolean)
    const found = db(goods)
      .list({ shopId })
      .filter(
        ({ status, prodName }) =>
          (statusesByTab[text('prodStatus')] ?? [0, 1, 2, 3, 4]).includes(status) &&
          words.every((word) => prodName.toLowerCase().includes(word)),
      )
      .reverse()
    const list = found.slice((pageNum - 1) * pageSize, pageNum * pageSize).map((product): SellerGoodsRow => {
      resumeReview(platform, product)
      const { id, prodName, pic, price, status, createdAt } = product
      return { id, prodId: id, prodName, pic, price, status, totalStocks: stockOf(product), createTime: formatTime(createdAt) }
    })
    return { code: 200, msg: '查询成功', list, total: found.length }
  })

  storeApi.get(`${prefix}/goods/prod/:prodId`, role, (call) => ok(toSellerGoods(need(call))))
  storeApi.post(`${prefix}/goods/prod`, role, (call) => save(call))
  storeApi.put(`${prefix}/goods/prod`, role, (call) => save(call, need(call)))

  storeApi.put(`${prefix}/goods/prod/updateStatus/:prodId`, role, (call) => {
    const product = need(call)
    const [from, to] = [product.status, call.number('status')]
    if (to === 3 && from === 0) scheduleReview(platform, product)
    else if (to === 0 && (from === ON_SALE || from === 3)) product.status = 0
    else throw refuse('当前状态不能进行此操作，请刷新后重试')
    return ok(null)
  })

  storeApi.post(`${prefix}/goods/prod/:prodId`, role, (call) => {
    const { id, status } = need(call)
    if (status === ON_SALE || status === 3) throw refuse('请先下架商品')
    db(goods).remove(id)
    return ok(null, '删除成功')
  })
}
