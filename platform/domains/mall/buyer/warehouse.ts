import type { ProductDetail } from '@/api/goods'
import type { WarehouseShop } from '@/api/warehouse'
import type { Platform } from '../../../platform'
import { nestedPage, ok } from '../../../replies'
import { distance, findAddress } from '../../places/map/regionsOnMap'
import { warehouseStores, type WarehouseStore } from '../records/stores'
import { searchGoods, toCard } from './goods'
import { warehouseProducts } from '../records/goods'

const KM_A_DEGREE = 111

/** A warehouse as its buyers see it. */
export function showWarehouse({ id, warehouseName, phone, picture, city, district, street }: WarehouseStore) {
  const position = findAddress(city + district, street)!
  const address = JSON.stringify({ province_name: '', city_name: city, area_name: district, street_name: street })
  return { id, shopId: id, businessName: warehouseName, storeBannerId: picture, phone, address, ...position }
}

/** The warehouses around a place, and their goods. */
export function warehouseShelves(platform: Platform) {
  const { api, db } = platform

  api.post('/warehouse/product/listV2/:pageNum/:pageSize', 'anyone', (call) => {
    const { text, number } = call
    const here = { longitude: number('longitude'), latitude: number('latitude') }
    const near = db(warehouseStores)
      .list()
      .map((store) => ({ shop: showWarehouse(store), goods: db(warehouseProducts).list({ shopId: store.id, isOnSale: true }) }))
      .filter(({ shop, goods }) => [shop.businessName, ...goods.map(({ prodName }) => prodName)].some((name) => name.includes(text('keywords'))))
      .map(({ shop, goods }) => ({ shop, goods, km: distance(here, shop) * KM_A_DEGREE }))
      .filter(({ km }) => km <= (number('dis') || Infinity))
      .sort((a, b) => a.km - b.km)
    return nestedPage(near, call, ({ shop, goods, km }): WarehouseShop => ({
      ...shop,
      dis: `${km.toFixed(1)}km`,
      time: `约${Math.ceil(km * 3) + 5}分钟`,
      products: goods.slice(0, 3).map(({ prodName, price, pic }) => ({ prodName, price, pic })),
    }))
  })

  api.post('/warehouse/product/list/:pageNum/:pageSize', 'anyone', (call) =>
    nestedPage(searchGoods(platform, warehouseProducts, call), call, toCard),
  )

  api.get('/warehouse/product/:prodId', 'anyone', ({ text }) => {
    const product = db(warehouseProducts).need(text('prodId'), '商品不存在或已下架', { isOnSale: true })
    const { businessName, storeBannerId } = showWarehouse(db(warehouseStores).need(product.shopId, '自云仓不存在'))
    return ok<ProductDetail>({ ...product, shopName: businessName, shopLogo: storeBannerId })
  })
}
