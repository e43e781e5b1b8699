/*
 * Answers buyers' requests about warehouses near a point, the goods in them, and the supplies sold
 * by the platform's own shop. Handlers read the tables through `db` on each request and shape the
 * rows for the reply. Warehouse goods and supplies come from separate tables, `warehouseProducts`
 * and `products`, so an id from one must not be looked up in the other.
 */
import type { ProductDetail } from '@/api/goods'
import type { WarehouseShop } from '@/api/warehouse'
import type { Platform } from '../../../platform'
import { nestedPage, ok, rows } from '../../../replies'
import { distance } from '../../places/map/regionsOnMap'
import { showWarehouse, warehouseStores } from '../records/stores'
import { searchGoods, toCard } from './goods'
import { categories, ON_SALE, products, toPublicGoods, warehouseProducts } from '../records/goods'

/**
 * A `distance` result of 0.1 becomes 11.1 km, which the list shows as 11.1km and 39 minutes (34 +
 * 5).
 */
const KM_A_DEGREE = 111
/** In km. Beyond this, distance and travel time are left out. */
const FARTHEST = 500
/** The platform's own shop. */
const OWN_SHOP = 2
/** 个护清洁, 食品零食, 酒水茶饮, 生鲜水果, 母婴玩具. */
const supplyCategories = [90000, 100000, 110000, 120000, 130000]

/** The warehouses near a place, their goods, and the strategic supplies. */
export function serveWarehouseGoods(platform: Platform) {
  const { api, db } = platform

  api.post('/warehouse/product/listV2/:pageNum/:pageSize', 'anyone', (call) => {
    const { text, number } = call
    const here = { longitude: number('longitude'), latitude: number('latitude') }
    // A warehouse stays when its own name or one of its goods on sale contains the keywords, and
    // it then keeps all its goods, not just the matching ones. Empty keywords match every name. A
    // `dis` of 0 means no limit, because it falls back to Infinity.
    const near = db(warehouseStores)
      .list()
      .map((store) => ({ shop: showWarehouse(store), goods: db(warehouseProducts).list({ shopId: store.id, status: ON_SALE }) }))
      .filter(({ shop, goods }) =>
        [shop.businessName, ...goods.map(({ prodName }) => prodName)].some((name) => name.includes(text('keywords'))),
      )
      .map(({ shop, goods }) => ({ shop, goods, km: distance(here, shop) * KM_A_DEGREE }))
      // A search by name ignores the distance.
      .filter(({ km }) => text('keywords') || km <= (number('dis') || Infinity))
      .sort((a, b) => a.km - b.km)
    // Destructuring takes the phone number out, so it never reaches this public reply.
    return nestedPage(near, call, ({ shop: { phone: _, ...shop }, goods, km }): WarehouseShop => ({
      ...shop,
      dis: km < FARTHEST ? `${km.toFixed(1)}km` : '',
      time: km < FARTHEST ? `约${Math.ceil(km * 3) + 5}分钟` : '',
      products: goods.slice(0, 3).map(({ prodName, price, pic }) => ({ prodName, price, pic })),
    }))
  })

  api.post('/warehouse/product/list/:pageNum/:pageSize', 'anyone', (call) =>
    nestedPage(searchGoods(platform, warehouseProducts, call), call, toCard),
  )

  // Strategic supplies are the goods of the platform's own shop.
  const supplies = () => db(products).list({ shopId: OWN_SHOP, status: ON_SALE })
  // Rounds down to the top category: 110203 gives 110000, and 110000 stays itself.
  const topOf = (categoryId: number) => Math.floor(categoryId / 10000) * 10000
  // Categories without goods on sale are left out; `businessId` has no influence.
  api.get('/warehouse/business/supplies/category/:businessId', 'anyone', () => {
    const tops = new Set(supplies().map(({ categoryId }) => topOf(categoryId)))
    return ok(
      db(categories)
        .list(({ id }) => supplyCategories.includes(id) && tops.has(id))
        .map(({ id, categoryName }) => ({ id, categoryName })),
    )
  })
  api.post('/warehouse/supplies', 'anyone', (call) =>
    rows(
      supplies().filter(({ categoryId }) => topOf(categoryId) === call.number('categoryId')),
      call,
      toCard,
    ),
  )
  // The `shopId` condition keeps other shops' goods from being found by id here.
  api.get('/warehouse/supplies/sku/:id', 'anyone', ({ text }) =>
    ok(db(products).need(text('id'), '物资不存在', { shopId: OWN_SHOP }).skuList),
  )

  api.get('/warehouse/product/:prodId', 'anyone', ({ text }) => {
    const product = db(warehouseProducts).need(text('prodId'), '商品不存在或已下架', { status: ON_SALE })
    const { businessName, storeBannerId } = showWarehouse(db(warehouseStores).need(product.shopId, '自云仓不存在'))
    // The shop fields come after the spread so that they win over any of the same name.
    return ok<ProductDetail>({ ...toPublicGoods(product), shopName: businessName, shopLogo: storeBannerId })
  })
}
