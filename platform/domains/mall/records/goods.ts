import type { Sku as SkuRecord, SkuSpecification } from '@/api/goods'
import type { AuditState, ShopRecord } from '@/api/shops'
import { demoPictures, demoVideos, goodsCategories } from '../../../demoPictures'
import { table, type TableOf } from '../../../records'
import { demoUser, users } from '../../people/records'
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
  /** 1 is a person's shop, any other a company's. */
  businessTypeId: number
  /** Followers beside those in `followedShops`. */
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
  /** Only goods on sale are listed. */
  isOnSale: boolean
  createdAt: number
}

export interface FavouriteProduct {
  id: number
  userId: number
  prodId: number
  /** The goods' price at that time: a lower one is worth telling. */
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
  /** What the buyer added later; empty when nothing. */
  followContent: string
  replyContent: string
  likedBy: number[]
  createdAt: number
}

const DAY = 24 * 3600_000
const GOODS_A_CATEGORY = 16

/** A small number that looks accidental and is the same every time. */
const mixed = (seed: number, below: number) => ((seed * 2654435761) >>> 8) % below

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

/** The first two, then one a category, then those of some second brands. */
const shopNames = [
  '林夏的生活馆', 'Orvane自营旗舰店', '星野数码旗舰店', '极境电脑专营店', '暖屋家电旗舰店', '木槿集女装店', '北陌男装旗舰店', '步云鞋业专营店', '远途箱包旗舰店', '花间美妆专营店',
  '净白日化旗舰店', '嘴馋屋零食铺', '山岚茶酒专营店', '田野里生鲜店', '小芽母婴旗舰店', '栖木家居专营店', '灶台边厨具店', '野径户外旗舰店', '拾光珠宝专营店', '一页书局旗舰店',
  '毛球星宠物店', '驰安汽车用品店', '云汐小家电专营店', '浅夏服饰店', '苍耳运动专营店', '澄芷护肤旗舰店', '麦小田食品专营店', '鲜到家果园店', '小院布艺店', '青瓷坊茶具店',
] // prettier-ignore

/** The last one has the id under which the home tab features it. */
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
      businessTypeId: index === 0 ? 1 : 2,
      earlierFans: 200 + mixed(index + 1, 9000),
      carouselPic: [0, 1, 2].map((at) => picture(demoPictures.banners[(index + at) % 5]!, (at === 0 && first?.id) || '')).join('^^^'),
      hotPic: others.slice(0, 4).map(({ pic, id }) => picture(pic, id)).join('^^^'),
      licenseImageId: demoPictures.licences[0]!,
    }
  }),
)

export const followedShops = table<FollowedShop>('followedShops', ({ schedule }) => [
  { userId: demoUser.buyer, shopId: 1, isSpecial: false, createdAt: schedule.now() - 3 * DAY },
  { userId: demoUser.buyer, shopId: 3, isSpecial: true, createdAt: schedule.now() - 9 * DAY },
])

/** "高配版 +300" is the value "高配版", which costs 300 more. */
const readOption = (text: string) => {
  const [, name = text, extra = '0'] = text.match(/^(.+?)(?: \+(\d+))?$/) ?? []
  return { name, extra: Number(extra) }
}

/** Every combination of the options, as one list of value positions each. */
const combine = (sizes: number[]): number[][] =>
  sizes.reduce<number[][]>((rows, size) => rows.flatMap((row) => Array.from({ length: size }, (_, at) => [...row, at])), [[]])

function makeSkus(id: number, options: string[][], pictures: [string, string], goods: Pick<Sku, 'storeId' | 'prodName' | 'price' | 'oriPrice'>) {
  const values = options.map(([, ...names]) => names.map(readOption))
  const skuTree = options.map(([name = ''], at) => ({
    id: id * 10 + at,
    name,
    children: values[at]!.map((value, valueAt) => ({ id: id * 100 + at * 10 + valueAt, name: value.name })),
  }))
  const skuList = combine(values.map((list) => list.length)).map((choice, at): Sku => {
    const extra = choice.reduce((sum, valueAt, specAt) => sum + values[specAt]![valueAt]!.extra, 0)
    const seed = id * 31 + at
    return {
      ...goods,
      id: id * 100 + at,
      prodId: id,
      properties: choice.map((valueAt, specAt) => `${skuTree[specAt]!.id}:${skuTree[specAt]!.children[valueAt]!.id};`).join(''),
      pic: pictures[choice[0]! % 2]!,
      skuName: choice.map((valueAt, specAt) => values[specAt]![valueAt]!.name).join(' '),
      price: goods.price + extra,
      oriPrice: goods.oriPrice + extra,
      // Every 37th product is sold out, and so is about every ninth unit of the others.
      actualStocks: id % 37 === 0 || mixed(seed, 9) === 0 ? 0 : 5 + mixed(seed, 400),
    }
  })
  return { skuTree, skuList }
}

export const products = table<Product>('products', ({ db, schedule }) => {
  const leaves = db(categories).list()
  const brandIds = new Map(db(brands).list().map(({ id, brandName }) => [brandName, id]))
  const shelves = goodsCategories.map(({ key }, top) => {
    const { brands, options, goods } = assortment[key]
    return Object.entries(goods).flatMap(([path, lines]) => {
      const [second, third] = path.split('/')
      const parent = leaves.find((category) => category.parentId === (top + 1) * 10000 && category.categoryName === second)!
      const categoryId = leaves.find((category) => category.parentId === parent.id && category.categoryName === third)!.id
      return lines.map((line) => {
        const [, number, name, price] = line.match(/^(\d+) (.+) (\d+)$/)!
        return { at: Number(number) - 1, name: name!, price: Number(price), categoryId, top, key, brands, options }
      })
    })
  })
  // Neighbours come from different categories, so that the mixed lists look mixed.
  const mixedGoods = Array.from({ length: GOODS_A_CATEGORY }, (_, at) => shelves.map((shelf) => shelf.find((goods) => goods.at === at)!)).flat()

  return mixedGoods.map(({ at, name, price, categoryId, top, key, brands, options }, index) => {
    const id = index + 1
    const brand = brands[at % 2]!
    const prodName = `${brand} ${name}`
    const pic = demoPictures.goods[key][at]!
    const view = demoPictures.goodsViews[key][at]!
    const video = at === 0 ? demoVideos[key] : undefined
    const oriPrice = Math.ceil(price * 1.25)
    const brandShop = shopIdAt(shopNames.findIndex((shop) => shop.startsWith(brand)))
    // The first two shops, the demo seller's and the platform's own, sell some of everything.
    const shopId = id % 16 === 0 ? 1 : id % 7 === 0 ? 2 : brandShop || top + 3
    return {
      id,
      shopId,
      categoryId,
      brandId: brandIds.get(brand)!,
      prodName,
      pic,
      imgs: [pic, video, view].filter(Boolean).join(','),
      content: `<ul>${video ? `<li type="video"><video src="${video}" poster="${pic}"></video></li>` : ''}${[view, pic].map((src) => `<li type="images"><img src="${src}"></li>`).join('')}</ul>`,
      price,
      oriPrice,
      soldNum: mixed(id, 5000),
      refPoints: id % 3 === 0 ? Math.ceil(price / 10) : 0,
      tag: ['', 'new', 'hot', 'sale'][id % 4]!,
      // Goods differ in how many specifications they ask for.
      ...makeSkus(id, options.slice(0, id % 5 === 0 ? 1 : options.length), [pic, view], { storeId: shopId, prodName, price, oriPrice }),
      isOnSale: true,
      createdAt: schedule.now() - mixed(id, 200) * DAY,
    }
  })
})

export const favouriteProducts = table<FavouriteProduct>('favouriteProducts', ({ db, schedule }) =>
  [3, 8, 15, 37, 42].map((prodId, index) => {
    const priceThen = db(products).need(prodId, '').price + (index === 0 ? 50 : 0)
    return { userId: demoUser.buyer, prodId, priceThen, createdAt: schedule.now() - prodId * DAY }
  }),
)

/** A product that a user has looked at, with the last time. */
export interface BrowsedProduct {
  id: number
  userId: number
  prodId: number
  visitedAt: number
}

export const browsedProducts = table<BrowsedProduct>('browsedProducts')

const praise = ['质量很好，和图片一样，家里人都喜欢。', '物流很快，包装仔细，没有磕碰。', '第二次买了，价格实惠，会继续回购。', '做工细致，用了一周没有问题。', '客服回答很耐心，推荐购买。']
const doubts = ['整体还可以，颜色比图片稍微深一点。', '东西不错，就是快递慢了两天。']
const complaints = ['收到时外盒破了，联系客服已经补发。']

/** What buyers have written about the goods of a shelf. */
const reviewsOf = (name: string, shelf: TableOf<Product>) =>
  table<Review>(name, ({ db, schedule }) => {
    const writers = db(users).list((user) => user.id > demoUser.newcomer)
    return db(shelf)
      .list()
      .flatMap((product) =>
        Array.from({ length: mixed(product.id, 9) }, (_, at) => {
          const seed = product.id * 13 + at
          const evaluate = seed % 11 === 0 ? 2 : seed % 6 === 0 ? 1 : 0
          const texts = [praise, doubts, complaints][evaluate]!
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
            followContent: seed % 7 === 0 ? '用了一个月来追评，依然满意。' : '',
            replyContent: seed % 4 === 0 ? '感谢您的支持，欢迎再次光临！' : '',
            likedBy: writers.slice(0, seed % 4).map(({ id }) => id),
            createdAt: schedule.now() - (mixed(seed, 90) + 1) * DAY,
          }
        }),
      )
  })

export const reviews = reviewsOf('reviews', products)

/** Approved agents buy the mall's goods at lower prices, and review them among themselves. */
export function toAgencyGoods(product: Product): Product {
  const toPrice = (price: number) => Math.ceil(price * 85) / 100
  return {
    ...product,
    price: toPrice(product.price),
    oriPrice: product.price,
    skuList: product.skuList.map((sku) => ({ ...sku, price: toPrice(sku.price), oriPrice: sku.price })),
  }
}

export const agencyReviews = reviewsOf('agencyReviews', products)

const warehouseCategories = ['care', 'snacks', 'drinks', 'fresh', 'kitchen'].map(
  (key) => (goodsCategories.findIndex((category) => category.key === key) + 1) * 10000,
)

/** The goods of the cloud warehouses, whose `shopId` is a warehouse store. Their ids are none of the mall's. */
export const warehouseProducts = table<Product>('warehouseProducts', ({ db }) => {
  const everyday = db(products).list(({ categoryId }) => warehouseCategories.includes(Math.floor(categoryId / 10000) * 10000))
  return db(warehouseStores)
    .list()
    .flatMap((store) => everyday.filter((_, at) => at % 3 === store.id % 3).map((product) => ({ product, store })))
    .map(({ product, store }, at) => {
      const id = 100_001 + at
      const skuList = product.skuList.map((sku, skuAt) => ({ ...sku, id: id * 100 + skuAt, prodId: id, storeId: store.id }))
      return { ...product, id, shopId: store.id, skuList }
    })
})

export const warehouseReviews = reviewsOf('warehouseReviews', warehouseProducts)
