import type { Platform } from '../../platform'
import { kilometres, showDistance } from '../localShops/nearby'
import type { Family } from '../localShops/records'
import { scoresOf } from '../localShops/reviews'
import { sumOf, toYuan } from '../money/cents'
import { deliveryFee, deliveryTemplates, parcelTo, deliveryRadiusOf } from './records/deliveries'
import { shopCategories, takeoutGoods, type TakeoutGoods } from './records/goods'
import { takeoutOffers, takeoutReviews } from './records/reviews'
import { takeoutShops, type TakeoutShop } from './records/shops'

const salesFigures = ({ db }: Platform, shopId: number) => {
  const goods = db(takeoutGoods).list({ shopId, status: 1 })
  const price = goods.length ? sumOf(goods, (one) => Number(one.price)) / goods.length : 0
  return { monthSalesCount: sumOf(goods, ({ soldNum }) => soldNum), avg: Math.round(price * 1.2) }
}

export const takeout: Family = {
  name: 'takeout',
  prefix: '/takeout',
  shops: takeoutShops,
  goods: takeoutGoods,
  categories: shopCategories,
  reviews: takeoutReviews,
  offers: takeoutOffers,
  serviceRadiusOf: (platform, shop) => deliveryRadiusOf(platform, shop as TakeoutShop),
  showShop(platform, shop, place) {
    const takeoutShop = shop as TakeoutShop
    const distance = place ? showDistance(kilometres(shop, place)) : ''
    const { score } = scoresOf(platform, takeout, shop.id)
    return {
      businessId: shop.id,
      businessName: shop.businessName,
      businessPic: shop.logoPic,
      businessType: shop.businessType,
      businessScore: score,
      score,
      moq: takeoutShop.moq,
      deliveryFee: Number(toYuan(deliveryFee(platform, takeoutShop, parcelTo(shop, place)))),
      dis: distance,
      distance,
      ...salesFigures(platform, shop.id),
      coupons: platform
        .db(takeoutOffers)
        .list({ shopId: shop.id })
        .map(({ fullUsable, value }) => ({ fullUsable, value })),
    }
  },
  showBasketGoods: (goods) => ({ medicineType: (goods as TakeoutGoods).medicineType }),
  copyFamilyRecords(db, modelId, shopId) {
    const { id, ...template } = db(deliveryTemplates).find({ shopId: modelId, isUse: 1 })!
    db(takeoutShops).get(shopId)!.delivertyId = db(deliveryTemplates).add({ ...template, shopId }).id
  },
}
