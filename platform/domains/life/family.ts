import { kilometres, showDistance } from '../localShops/nearby'
import type { Family } from '../localShops/records'
import { scoresOf } from '../localShops/reviews'
import { sumOf } from '../money/cents'
import { addressOf } from './lifecycle/shopAddress'
import { openingHours } from './records/hours'
import { lifeOffers, lifeReviews } from './records/reviews'
import { lifeCategories, lifeServices, type LifeService } from './records/services'
import { lifeShops, type LifeShop } from './records/shops'

export const life: Family = {
  name: 'life',
  prefix: '/city',
  shops: lifeShops,
  goods: lifeServices,
  categories: lifeCategories,
  reviews: lifeReviews,
  offers: lifeOffers,
  serviceRadiusOf: () => 10,
  showShop(platform, shop, place) {
    const { names } = addressOf(shop as LifeShop)
    const km = place ? kilometres(shop, place) : 0
    const { score } = scoresOf(platform, life, shop.id)
    return {
      businessId: shop.id,
      businessName: shop.businessName,
      businessPic: shop.logoPic,
      businessType: shop.businessType,
      businessScore: score,
      score,
      serviceType: (shop as LifeShop).serviceType,
      ...names,
      // The lists add the unit to `dis` themselves.
      dis: Math.round(km * 10) / 10,
      distance: place ? showDistance(km) : '',
      monthSalesCount: sumOf(platform.db(lifeServices).list({ shopId: shop.id, status: 1 }), ({ soldNum }) => soldNum),
    }
  },
  showBasketGoods: (goods) => ({ serviceType: String((goods as LifeService).serviceType) }),
  copyFamilyRecords(db, modelId, shopId) {
    db(openingHours).add({ ...db(openingHours).get(modelId)!, id: shopId })
  },
}
