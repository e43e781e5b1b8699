import type { Sku as SkuRecord, SkuSpecification } from '@/api/goods'
import type { AuditState, ShopRecord } from '@/api/shops'
import type { GoodsShelfStatus, SellerGoods, SellerSku } from '@/api/storeGoods'
import { demoPictures, demoVideos, goodsCategories } from '../../../demoPictures'
import { table, type TableDefinition } from '../../../records'
import { demoUser, isSimulatedAccount, users } from '../../people/records'
import { warehouseStores } from './stores'
import { assortment } from './assortment'

export interface Category {
  /** Sent as `categoryId`. */
  id: number
  categoryName: string
  /** 0 for the top level; there are three levels. */
  parentId: number
  image: string
}

export interface Brand {
  id: number
  brandName: string
}

export interface Shop {
  id: number
  /** The user who runs it; 0 for the platform's own demo shops. */
  ownerId: number
  businessName: string
  storeBannerId: string
  storeType: ShopRecord['storeType']
  isAuditing: AuditState
  /** Followers in addition to those in `followedShops`. */
  earlierFans: number
  /** Pictures as JSON text, joined with "^^^". */
  carouselPic: string
  hotPic: string
  licenseImageId: string
}

export interface FollowedShop {
  id: number
  userId: number
  shopId: number
  isSpecial: boolean
  createdAt: number
}

export interface Sku extends SkuRecord {
  id: number
  /** Kilograms and cubic metres. */
  weight?: number
  volume?: number
  prodId: number
  storeId: number
  prodName: string
  price: number
  oriPrice: number
}

export interface Product {
  id: number
  shopId: number
  /** A category of the lowest level. */
  categoryId: number
  brandId: number
  prodName: string
  pic: string
  /** Joined with ",". */
  imgs: string
  /** HTML. */
  content: string
  price: number
  oriPrice: number
  soldNum: number
  /** Points that the buyer gets. */
  refPoints: number
  tag: string
  skuTree: SkuSpecification[]
  skuList: Sku[]
  /** Buyers see only those on sale. */
  status: GoodsShelfStatus
  terms?: GoodsTerms
  createdAt: number
}

export const ON_SALE = 1

/** Fields of a product that only the shop's console shows. */
export interface GoodsTerms extends Omit<
  Partial<SellerGoods>,
  | 'prodId'
  | 'prodName'
  | 'categoryId'
  | 'categoryName'
  | 'pic'
  | 'imgs'
  | 'content'
  | 'skuList'
  | 'skuIndexList'
  | 'price'
  | 'oriPrice'
  | 'totalStocks'
  | 'status'
  | 'shopName'
  | 'stocksWhenRead'
> {
  /** The price that the seller entered for the product. Buyers pay the price of the SKU. */
  typedPrice?: number
  /** How many SKUs the product has ever had. Ids of deleted ones are not reused, because orders still refer to them. */
  skuIdsUsed?: number
  /** By SKU id. */
  skuTerms?: Record<number, Partial<Pick<SellerSku, 'livePrice' | 'livePriceDistribute' | 'partyCode' | 'earlyWarningNum'>>>
}

/** A product without the fields of the shop's console. */
export const toPublicGoods = ({ terms: _, ...product }: Product) => product

export interface FavouriteProduct {
  id: number
  userId: number
  prodId: number
  /** The price when the product was added, to detect price drops. */
  priceThen: number
  createdAt: number
}

export interface Review {
  /** Sent as `prodCommId`. */
  id: number
  prodId: number
  userId: number
  isAnonymous: boolean
  skuName: string
  content: string
  /** Joined with ",". */
  pics: string
  video: string
  posterUrl: string
  /** 0 good, 1 medium, 2 bad. */
  evaluate: number
  /** The buyer's follow-up review; empty for none. */
  followContent: string
  replyContent: string
  likedBy: number[]
  createdAt: number
}

const DAY = 24 * 3600_000
const GOODS_PER_CATEGORY = 16

/** A pseudo-random number less than `below`, always the same for a seed. */
const pseudoRandom = (seed: number, below: number) => ((seed * 2654435761) >>> 8) % below

export const categories = table<Category>('categories', () =>
  goodsCategories.flatMap(({ key, name }, top) => {
    const pictures = demoPictures.goods[key]
    const topId = (top + 1) * 10000
    const found: Category[] = [{ id: topId, categoryName: name, parentId: 0, image: pictures[0]! }]
    for (const [path, [first]] of Object.entries(assortment[key].goods)) {
      const [second = '', third = ''] = path.split('/')
      const image = pictures[parseInt(first!) - 1]!
      let parent = found.find((category) => category.parentId === topId && category.categoryName === second)
      if (!parent) found.push((parent = { id: topId + found.length * 100, categoryName: second, parentId: topId, image }))
      found.push({ id: topId + found.length * 100, categoryName: third, parentId: parent.id, image })
    }
    return found
  }),
)

export const brands = table<Brand>('brands', () =>
  goodsCategories.flatMap(({ key }) => assortment[key].brands.map((brandName) => ({ brandName }))),
)

/** The demo seller's and the platform's own shop, then one shop per category, then shops of some second brands. */
const shopNames = [
  '林夏的生活馆', 'Orvane自营旗舰店', '星野数码旗舰店', '极境电脑专营店', '暖屋家电旗舰店', '木槿集女装店', '北陌男装旗舰店', '步云鞋业专营店', '远途箱包旗舰店', '花间美妆专营店',
  '净白日化旗舰店', '嘴馋屋零食铺', '山岚茶酒专营店', '田野里生鲜店', '小芽母婴旗舰店', '栖木家居专营店', '灶台边厨具店', '野径户外旗舰店', '拾光珠宝专营店', '一页书局旗舰店',
  '毛球星宠物店', '驰安汽车用品店', '云汐小家电专营店', '浅夏服饰店', '苍耳运动专营店', '澄芷护肤旗舰店', '麦小田食品专营店', '鲜到家果园店', '小院布艺店', '青瓷坊茶具店',
] // prettier-ignore

/** The last shop gets the id that the home tab features. */
const shopIdAt = (index: number) => (index === shopNames.length - 1 ? 690 : index + 1)

export const shops = table<Shop>('shops', ({ db }) =>
  shopNames.map((businessName, index) => {
    const picture = (url: string, prodId: number | '') => JSON.stringify({ url, prodId })
    const [first, ...others] = db(products).list({ shopId: shopIdAt(index) })
    return {
      id: shopIdAt(index),
      ownerId: index === 0 ? demoUser.seller : 0,
      businessName,
      storeBannerId: demoPictures.shops[index]!,
      storeType: index === 1 ? 1 : businessName.includes('旗舰') ? 3 : 2,
      isAuditing: 2,
      earlierFans: 200 + pseudoRandom(index + 1, 9000),
      carouselPic: [0, 1, 2].map((at) => picture(demoPictures.banners[(index + at) % 5]!, (at === 0 && first?.id) || '')).join('^^^'),
      hotPic: others
        .slice(0, 4)
        .map(({ pic, id }) => picture(pic, id))
        .join('^^^'),
      licenseImageId: demoPictures.licences[0]!,
    }
  }),
)

export const followedShops = table<FollowedShop>('followedShops', ({ schedule }) => [
  { userId: demoUser.buyer, shopId: 1, isSpecial: false, createdAt: schedule.now() - 3 * DAY },
  { userId: demoUser.buyer, shopId: 3, isSpecial: true, createdAt: schedule.now() - 9 * DAY },
  ...[2, 5, 6, 8, 11, 12, 17, 21].map((shopId, at) => ({
    userId: demoUser.seller, shopId, isSpecial: at % 3 === 0, createdAt: schedule.now() - (at * at * 9 + 1) * DAY,
  })), // prettier-ignore
])

/** "高配版 +300" is the value "高配版", which costs 300 more. */
const readOption = (text: string) => {
  const [, name = text, extra = '0'] = text.match(/^(.+?)(?: \+(\d+))?$/) ?? []
  return { name, extra: Number(extra) }
}

/** Every combination of option values, each as a list of value indexes. */
const combine = (sizes: number[]): number[][] =>
  sizes.reduce<number[][]>((rows, size) => rows.flatMap((row) => Array.from({ length: size }, (_, at) => [...row, at])), [[]])

/** Every specification in the assortment with all its values. SKUs list them in this order. */
const specifications = new Map<string, string[]>()
for (const { options } of Object.values(assortment))
  for (const [name = '', ...values] of options)
    specifications.set(name, [...new Set([...(specifications.get(name) ?? []), ...values.map((value) => readOption(value).name)])])
const specificationNames = [...specifications.keys()]

/** Each shop has its own specifications, which its goods share. */
const specificationId = (shopId: number, name: string) => shopId * 1000 + specificationNames.indexOf(name) + 1
const valueId = (shopId: number, name: string, value: string) =>
  specificationId(shopId, name) * 1000 + specifications.get(name)!.indexOf(value) + 1

/** A SKU's id is its product's id × 1000 + a running number. */
export const MAX_SKUS_PER_PRODUCT = 1000

function makeSkus(
  id: number,
  optionTexts: string[][],
  pictures: string[],
  goods: Pick<Sku, 'storeId' | 'prodName' | 'price' | 'oriPrice'>,
) {
  const { storeId, prodName } = goods
  const options = [...optionTexts].sort(([a = ''], [b = '']) => specificationNames.indexOf(a) - specificationNames.indexOf(b))
  const values = options.map(([, ...names]) => names.map(readOption))
  const skuTree = options.map(([name = ''], at) => ({
    id: specificationId(storeId, name),
    name,
    children: values[at]!.map((value) => ({ id: valueId(storeId, name, value.name), name: value.name })),
  }))
  const skuList = combine(values.map((list) => list.length)).map((choice, at): Sku => {
    const extra = choice.reduce((sum, valueAt, specAt) => sum + values[specAt]![valueAt]!.extra, 0)
    const seed = id * 31 + at
    // Spreading `goods` here would make the platform start three times as slowly in every test.
    return {
      storeId,
      prodName,
      id: id * MAX_SKUS_PER_PRODUCT + at,
      prodId: id,
      properties: choice.map((valueAt, specAt) => `${skuTree[specAt]!.id}:${skuTree[specAt]!.children[valueAt]!.id};`).join(''),
      pic: pictures[choice[0]! % pictures.length]!,
      skuName: choice.map((valueAt, specAt) => values[specAt]![valueAt]!.name).join(' '),
      price: goods.price + extra,
      oriPrice: goods.oriPrice + extra,
      weight: (2 + pseudoRandom(id, 30)) / 10,
      volume: 0.01,
      // Every 37th product is sold out, and so is about every ninth SKU of the others.
      actualStocks: id % 37 === 0 || pseudoRandom(seed, 9) === 0 ? 0 : 5 + pseudoRandom(seed, 400),
    }
  })
  return { skuTree, skuList }
}

/** States of the demo seller's additional goods, which fill several pages of every list in the console. */
const OWN_STATES: GoodsShelfStatus[] = [0, 2, 0, 3, 4, 0, 1, 2]
const OWN_GOODS = 40

function ownTerms(id: number, status: GoodsShelfStatus): GoodsTerms {
  const isFree = id % 3 === 0
  return {
    merchantServices: id % 2 ? '1,2' : '1,3,5',
    commissionRatio: 5,
    liveRatio: 3,
    freightConfig: isFree ? 1 : 2,
    ...(!isFree && { deliveryTemplateId: (id % 2) + 1 }),
    address: '文苑路66号',
    deliveryAddress: '浙江省杭州市西湖区文苑路66号',
    deliveryCompany: '西湖总仓',
    contactPerson: '林夏',
    contactNumber: '13800000001',
    provinceId: 330000,
    cityId: 330100,
    areaId: 330106,
    ...(status === 2 && { reason: '商品主图含有联系方式，请更换后重新提交' }),
    ...(status === 4 && { reason: '商品描述含有绝对化用语' }),
  }
}

export const products = table<Product>('products', ({ db, schedule }) => {
  const allCategories = db(categories).list()
  const brandIds = new Map(
    db(brands)
      .list()
      .map(({ id, brandName }) => [brandName, id]),
  )
  const goodsByCategory = goodsCategories.map(({ key }, top) => {
    const { brands, options, goods } = assortment[key]
    return Object.entries(goods).flatMap(([path, lines]) => {
      const [second, third] = path.split('/')
      const parent = allCategories.find((category) => category.parentId === (top + 1) * 10000 && category.categoryName === second)!
      const categoryId = allCategories.find((category) => category.parentId === parent.id && category.categoryName === third)!.id
      return lines.map((line) => {
        const [, number, name, price] = line.match(/^(\d+) (.+) (\d+)$/)!
        return { at: Number(number) - 1, name: name!, price: Number(price), categoryId, top, key, brands, options }
      })
    })
  })
  // Takes one product of each category in turn, so that unfiltered lists look mixed.
  const interleavedGoods = Array.from({ length: GOODS_PER_CATEGORY }, (_, at) =>
    goodsByCategory.map((shelf) => shelf.find((goods) => goods.at === at)!),
  ).flat()

  const own = interleavedGoods.filter((_, at) => at % 8 === 3).slice(0, OWN_GOODS)
  return [...interleavedGoods, ...own].map(({ at, name, price, categoryId, top, key, brands, options }, index) => {
    const id = index + 1
    const isOwn = index >= interleavedGoods.length
    const status = isOwn ? OWN_STATES[index % OWN_STATES.length]! : ON_SALE
    const brand = isOwn ? '林夏优选' : brands[at % 2]!
    const prodName = `${brand} ${name}`
    const pic = demoPictures.goods[key][at]!
    const view = demoPictures.goodsViews[key][at]!
    const colours = demoPictures.goodsInColours[key]?.[at] ?? []
    const video = at === 0 ? demoVideos[key] : undefined
    const oriPrice = Math.ceil(price * 1.25)
    const brandShop = shopIdAt(shopNames.findIndex((shop) => shop.startsWith(brand)))
    // The first two shops, the demo seller's and the platform's own, sell some of everything.
    const shopId = isOwn || id % 16 === 0 ? 1 : id % 7 === 0 ? 2 : brandShop || top + 3
    return {
      id,
      shopId,
      categoryId,
      brandId: brandIds.get(brand) ?? 0,
      prodName,
      pic,
      imgs: [...new Set([pic, video, view, ...colours])].filter(Boolean).join(','),
      content: `<ul>${video ? `<li type="video"><video src="${video}" poster="${pic}"></video></li>` : ''}${[view, pic].map((src) => `<li type="images"><img src="${src}"></li>`).join('')}</ul>`,
      price,
      oriPrice,
      soldNum: pseudoRandom(id, 5000),
      refPoints: id % 3 === 0 ? Math.ceil(price / 10) : 0,
      tag: ['', 'new', 'hot', 'sale'][id % 4]!,
      // Every fifth product has only one specification.
      ...makeSkus(id, options.slice(0, id % 5 === 0 ? 1 : options.length), colours.length ? colours : [pic, view], {
        storeId: shopId,
        prodName,
        price,
        oriPrice,
      }),
      status,
      ...(shopId === 1 && { terms: ownTerms(id, status) }),
      createdAt: schedule.now() - pseudoRandom(id, 200) * DAY,
    }
  })
})

export const favouriteProducts = table<FavouriteProduct>('favouriteProducts', ({ db, schedule }) =>
  [3, 8, 15, 37, 42].map((prodId, index) => {
    const priceThen = db(products).need(prodId, '').price + (index === 0 ? 50 : 0)
    return { userId: demoUser.buyer, prodId, priceThen, createdAt: schedule.now() - prodId * DAY }
  }),
)

/** A product in a user's browsing history, with the latest visit. */
export interface BrowsedProduct {
  id: number
  userId: number
  prodId: number
  visitedAt: number
}

/** The demo seller has browsed for some weeks. */
export const browsedProducts = table<BrowsedProduct>('browsedProducts', ({ db, schedule }) =>
  db(products)
    .list(({ id, status }) => id % 3 === 0 && status === ON_SALE)
    .slice(0, 64)
    .map(({ id }, at) => ({ userId: demoUser.seller, prodId: id, visitedAt: schedule.now() - (64 - at) * 7 * 3600_000 })),
)

const praise = [
  '质量很好，和图片一样，家里人都喜欢。',
  '物流很快，包装仔细，没有磕碰。',
  '第二次买了，价格实惠，会继续回购。',
  '做工细致，用了一周没有问题。',
  '客服回答很耐心，推荐购买。',
]
const doubts = ['整体还可以，颜色比图片稍微深一点。', '东西不错，就是快递慢了两天。']
const complaints = ['收到时外盒破了，联系客服已经补发。']
/** For food and drinks. */
const tastyPraise = [
  '很新鲜，味道也好，家里人都喜欢。',
  '物流很快，包装仔细，没有磕碰。',
  '第二次买了，价格实惠，会继续回购。',
  '日期很新，打开就吃了一半。',
  '客服回答很耐心，推荐购买。',
]
const tastyDoubts = ['味道还可以，分量比想象中少一点。', '东西不错，就是快递慢了两天。']
const isTasty = ({ pic }: Product) => /\/(?:snacks|drinks|fresh)-/.test(pic)

/** Declares a table with demo reviews for the products of another table. */
const reviewTable = (name: string, productTable: TableDefinition<Product>) =>
  table<Review>(name, ({ db, schedule }) => {
    const writers = db(users).list(isSimulatedAccount)
    return db(productTable)
      .list()
      .flatMap((product) =>
        Array.from({ length: pseudoRandom(product.id, 9) }, (_, at) => {
          const seed = product.id * 13 + at
          const evaluate = seed % 11 === 0 ? 2 : seed % 6 === 0 ? 1 : 0
          const texts = (isTasty(product) ? [tastyPraise, tastyDoubts, complaints] : [praise, doubts, complaints])[evaluate]!
          return {
            prodId: product.id,
            userId: writers[seed % writers.length]!.id,
            isAnonymous: seed % 5 === 0,
            skuName: product.skuList[at % product.skuList.length]!.skuName,
            content: texts[seed % texts.length]!,
            pics: seed % 3 === 0 ? product.imgs.replace(/[^,]+\.mp4,/, '') : '',
            video: '',
            posterUrl: '',
            evaluate,
            followContent: seed % 7 === 0 ? (isTasty(product) ? '又买了一次来追评，依然满意。' : '用了一个月来追评，依然满意。') : '',
            replyContent: seed % 4 === 0 ? '感谢您的支持，欢迎再次光临！' : '',
            likedBy: writers.slice(0, seed % 4).map(({ id }) => id),
            createdAt: schedule.now() - (pseudoRandom(seed, 90) + 1) * DAY,
          }
        }),
      )
  })

export const reviews = reviewTable('reviews', products)

/** A mall product at the price for agents. Agency goods have their own reviews. */
export function toAgencyGoods(product: Product): Product {
  const toPrice = (price: number) => Math.ceil(price * 85) / 100
  return {
    ...product,
    price: toPrice(product.price),
    oriPrice: product.price,
    skuList: product.skuList.map((sku) => ({ ...sku, price: toPrice(sku.price), oriPrice: sku.price })),
  }
}

export const agencyReviews = reviewTable('agencyReviews', products)

const warehouseCategories = ['care', 'snacks', 'drinks', 'fresh', 'kitchen'].map(
  (key) => (goodsCategories.findIndex((category) => category.key === key) + 1) * 10000,
)

/** Goods of the cloud warehouses. Their `shopId` is a warehouse store, and their ids differ from all mall products. */
export const warehouseProducts = table<Product>('warehouseProducts', ({ db }) => {
  /** Copies a mall product to a warehouse, with specification ids of the warehouse. */
  const copyTo = (storeId: number, id: number, { terms, ...product }: Product): Product => {
    const [specificationOffset, valueOffset] = [(storeId - product.shopId) * 1000, (storeId - product.shopId) * 1_000_000]
    const shiftIds = (properties: string) =>
      properties.replace(/(\d+):(\d+)/g, (_, spec, value) => `${Number(spec) + specificationOffset}:${Number(value) + valueOffset}`)
    return {
      ...product,
      id,
      shopId: storeId,
      skuTree: product.skuTree.map(({ id, name, children }) => ({
        id: Number(id) + specificationOffset,
        name,
        children: children.map((value) => ({ ...value, id: Number(value.id) + valueOffset })),
      })),
      skuList: product.skuList.map((sku, at) => ({
        ...sku,
        id: id * MAX_SKUS_PER_PRODUCT + at,
        prodId: id,
        storeId,
        properties: shiftIds(sku.properties),
      })),
      ...(terms?.reason && { terms: { reason: terms.reason } }),
    }
  }
  const isEveryday = ({ categoryId }: Product) => warehouseCategories.includes(Math.floor(categoryId / 10000) * 10000)
  /** Gives each store one in `every` of the goods. */
  const distribute = (goods: Product[], every: number) =>
    db(warehouseStores)
      .list()
      .flatMap((store) => goods.filter((_, at) => at % every === store.id % every).map((product) => ({ product, store })))
  const others = db(products).list((product) => !isEveryday(product))
  return [...distribute(db(products).list(isEveryday), 3), ...distribute(others, 7)].map(({ product, store }, at) =>
    copyTo(store.id, 100_001 + at, product),
  )
})

export const warehouseReviews = reviewTable('warehouseReviews', warehouseProducts)
