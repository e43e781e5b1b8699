/*
 * Serves the mall's goods to buyers and holds the search and card conversion that other goods
 * lists can reuse. A list request runs through `searchGoods`, which filters and sorts one table,
 * and then becomes cards without SKUs, content or terms. Details are looked up by id, with a
 * conversion that decides whether mall or agency goods are shown. Favourites store the price at
 * the time of adding, so that the favourites page can later find goods that became cheaper.
 */
import type { ProductCard, ProductCatalog, ProductCategory, ProductDetail } from '@/api/goods'
import type { Platform } from '../../../platform'
import type { TableDefinition } from '../../../records'
import { nestedPage, ok, refuse, rows } from '../../../replies'
import type { Call } from '../../../routes'
import { promotableGoods } from '../../live/windows/promotableGoods'
import {
  brands,
  categories,
  favouriteProducts,
  ON_SALE,
  products,
  shops,
  toAgencyGoods,
  toPublicGoods,
  type FavouriteProduct,
  type Product,
} from '../records/goods'

type Sortable = 'price' | 'soldNum' | 'refPoints'

/** Sorts by the first key whose order is "asc" or "desc". Without one, the list keeps its order. */
function sortBy(list: Product[], orders: [Sortable, string][]): Product[] {
  // The order of `orders` is the priority, and one key at most is used. With price "" and soldNum
  // "desc", the price entry is skipped and the list is sorted by sales. The fallback `[]` leaves
  // `key` undefined when no entry qualifies.
  const [key, order] = orders.find(([, order]) => order === 'asc' || order === 'desc') ?? []
  if (!key) return list
  const sign = order === 'asc' ? 1 : -1
  // Sorts a copy, so the caller's array keeps its order.
  return [...list].sort((a, b) => sign * (a[key] - b[key]))
}

const countStocks = ({ skuList }: Pick<Product, 'skuList'>) => skuList.reduce((sum, sku) => sum + sku.actualStocks, 0)

/** The ids of a category and of all categories below it. */
const categoryWithDescendants = (db: Platform['db'], id: number): number[] => [
  id,
  ...db(categories)
    .list({ parentId: id })
    .flatMap((child) => categoryWithDescendants(db, child.id)),
]

/** Gives each product's search text: its name and its categories' names, except the top level. So "运动鞋" finds running shoes. */
function cachedSearchTexts({ db }: Platform) {
  // Keyed by category, because products of one category share the same text. The map lives as long
  // as the returned function, which `searchGoods` creates per search, so a renamed category shows
  // up in the next one.
  const known = new Map<number, string>()
  const nameOf = (id: number): string => {
    const category = db(categories).get(id)
    // Climbs to the parent until it reaches a category whose `parentId` is 0, which adds nothing.
    // For A > B > C, a product in C gets "C B ". An unknown category also gives an empty text.
    return category?.parentId ? `${category.categoryName} ${nameOf(category.parentId)}` : ''
  }
  return ({ prodName, categoryId }: Product) => {
    if (!known.has(categoryId)) known.set(categoryId, nameOf(categoryId))
    return `${prodName} ${known.get(categoryId)}`.toLowerCase()
  }
}

/** The goods on sale that match the filters of a request, in the order it asks for. */
export function searchGoods(platform: Platform, goodsTable: TableDefinition<Product>, { text, number }: Call): Product[] {
  const { db } = platform
  const searchTextOf = cachedSearchTexts(platform)
  // Each word must occur somewhere in the search text, in any order. Splitting an empty text
  // yields one empty word, which `filter(Boolean)` removes.
  const words = text('keywords').toLowerCase().split(/\s+/).filter(Boolean)
  // "100,500" keeps prices from 100 to 500, both included. An empty text gives 0 and undefined,
  // which the checks below turn into 0 and no upper limit; "100," has no upper limit either, since
  // its second part becomes 0.
  const [lowest, highest] = text('priceRange').split(',').map(Number)
  // Collected once per search rather than per product, as a set for quick lookups. The recursion
  // needs a category tree without cycles.
  const inCategory = number('categoryId') ? new Set(categoryWithDescendants(db, number('categoryId'))) : undefined
  // A filter that is absent or 0 is left out here, so it can't exclude goods.
  const exactFilters = (['brandId', 'shopId'] as const).filter((key) => number(key))
  const found = db(goodsTable).list(
    (product) =>
      product.status === ON_SALE &&
      words.every((word) => searchTextOf(product).includes(word)) &&
      (!inCategory || inCategory.has(product.categoryId)) &&
      exactFilters.every((key) => product[key] === number(key)) &&
      (!text('tag') || product.tag === text('tag')) &&
      product.price >= (lowest || 0) &&
      product.price <= (highest || Infinity) &&
      product.refPoints >= number('pointNum'),
  )
  return sortBy(found, [
    ['price', text('price')],
    ['soldNum', text('soldNum')],
    ['refPoints', text('points')],
  ])
}

/**
 * The three fields taken out by name are missing from `...product`, which keeps cards small.
 * `skuList` is still needed for one number, the total stock.
 */
export const toCard = ({ skuTree: _, skuList, content: __, terms: ___, ...product }: Product): ProductCard => ({
  ...product,
  totalStocks: countStocks({ skuList }),
})

/** The mall's goods: lists, details, the catalogue and the favourites. */
export function serveMallGoods(platform: Platform) {
  const { api, db, schedule } = platform
  // Starts from parent 0, the top level, and ends at categories without children, which get an
  // empty `children` list.
  const categoryTree = (parentId = 0): ProductCategory[] =>
    db(categories)
      .list({ parentId })
      .map(({ id, ...category }) => ({ ...category, categoryId: id, children: categoryTree(id) }))

  // `follow` counts the favourites of all users for this product, not just the caller's.
  const toMallCard = (product: Product) => ({ ...toCard(product), follow: db(favouriteProducts).count({ prodId: product.id }) })

  api.post('/product/list/:pageNum/:pageSize', 'anyone', (call) => {
    // `filterAndSort` works on the whole search result before paging, so pages are cut from the
    // final list. What `describe` adds is sent only to signed-in users.
    const { filterAndSort, describe } = promotableGoods(platform, call)
    return nestedPage(filterAndSort(searchGoods(platform, products, call)), call, (product) => ({
      ...toMallCard(product),
      ...(call.user && describe(product)),
    }))
  })

  // All goods of one category in a shop, not paged.
  api.post('/product/getProd/shopCateId', 'anyone', ({ text, number }) => {
    const inCategory = categoryWithDescendants(db, number('cateId'))
    const found = db(products).list(
      ({ status, shopId, categoryId }) => status === ON_SALE && shopId === number('shopId') && inCategory.includes(categoryId),
    )
    const orders: [Sortable, string][] = [
      ['price', text('price')],
      ['soldNum', text('soldNum')],
    ]
    return ok(sortBy(found, orders).map(toMallCard))
  })

  api.get('/product/cache', 'anyone', () => ok<ProductCatalog>({ category: categoryTree(), brands: db(brands).list() }))

  // A product that isn't on sale is refused like a missing one. `toShown` runs before
  // `toPublicGoods`, while shop and favourite are looked up with the stored product. Visitors who
  // aren't signed in get `favorite` false, and a missing shop gives empty texts.
  const showDetail = ({ text, user }: Call, toShown = (product: Product) => product) => {
    const product = db(products).need(text('prodId'), '商品不存在或已下架', { status: ON_SALE })
    const shop = db(shops).get(product.shopId)
    return ok<ProductDetail>({
      ...toPublicGoods(toShown(product)),
      shopName: shop?.businessName ?? '',
      shopLogo: shop?.storeBannerId ?? '',
      favorite: !!user && !!db(favouriteProducts).find({ userId: user.id, prodId: product.id }),
    })
  }
  api.get('/product/:prodId', 'anyone', (call) => showDetail(call))
  api.get('/dealer/region/product/:prodId', 'anyone', (call) => showDetail(call, toAgencyGoods))

  api.post('/product/favourite', 'user', ({ user, text, list, number }) => {
    // Duplicates must go, because the product page toggles: [5, 5] would add product 5 and remove
    // it again at once.
    const ids = [...new Set(list('prodId').map(Number))]
    if (!ids.length) throw refuse('请选择商品')
    for (const prodId of ids) {
      const favourite = db(favouriteProducts).find({ userId: user.id, prodId })
      // The product page toggles (it sends `shopId`), the cart only adds (`ignore` 1), and the favourites page only removes.
      const canAdd = text('shopId') || number('ignore') === 1
      // With `ignore` 1 and an existing favourite neither branch runs, so adding from the cart
      // twice changes nothing.
      if (!favourite && canAdd) {
        // The product is looked up only when adding, so a favourite can still be removed after its
        // product is gone.
        const { price } = db(products).need(prodId, '商品不存在')
        db(favouriteProducts).add({ userId: user.id, prodId, priceThen: price, createdAt: schedule.now() })
      } else if (favourite && number('ignore') !== 1) db(favouriteProducts).remove(favourite.id)
    }
    return ok(null)
  })

  const DAY = 24 * 3600_000

  /** Filters of the favourites page by `status`: 2 cheaper than when added, 3 no longer on sale, 4 low stock. */
  const statusFilters: Record<string, (product: Product, favourite: FavouriteProduct) => boolean> = {
    2: (product, favourite) => product.price < favourite.priceThen,
    3: (product) => product.status !== ON_SALE,
    // Stock is summed over the SKUs: 4 + 5 = 9 is low, 10 is not.
    4: (product) => product.status === ON_SALE && countStocks(product) < 10,
  }

  api.post('/product/favourite/list/:pageNum/:pageSize', 'user', (call) => {
    const { user, text, number } = call
    const inCategory = number('categoryId') ? categoryWithDescendants(db, number('categoryId')) : undefined
    // `time` is a number of days: 7 keeps favourites added in the last 604,800,000 ms. Without it
    // the limit is 0, so age doesn't matter.
    const since = number('time') ? schedule.now() - number('time') * DAY : 0
    const found = db(favouriteProducts)
      .list(({ userId, createdAt }) => userId === user.id && createdAt >= since)
      .reverse()
      .filter((favourite) => {
        // Favourites of missing products are dropped here, which is why the lookup for each row
        // below can expect to find one.
        const product = db(products).get(favourite.prodId)
        return (
          product?.prodName.includes(text('prodName')) &&
          (!inCategory || inCategory.includes(product.categoryId)) &&
          (statusFilters[text('status')]?.(product, favourite) ?? true)
        )
      })
    return rows(found, call, ({ prodId }) => {
      const product = db(products).need(prodId, '商品不存在')
      // The favourites page shows `oriPrice` as the price.
      return { ...toMallCard(product), prodId, oriPrice: product.price, status: product.status === ON_SALE ? 1 : 3 }
    })
  })
}
