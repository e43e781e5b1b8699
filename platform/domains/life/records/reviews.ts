import { table } from '../../../records'
import type { ShopOffer } from '../../localShops/coupons'
import { reviewWriter } from '../../localShops/demoRecords'
import type { Review } from '../../localShops/reviews'
import { demoShops } from './catalogue'
import { lifeServices } from './services'

/** Texts of reviews, with the stars in front. "*" stands for the service. */
const texts = {
  door: [
    '5师傅准时上门，*做得很仔细，问什么都耐心解释。',
    '5第二次约*了，还是同一位师傅，放心。',
    '4*挺好的，就是比预约时间晚到了十分钟。',
    '5提前打了电话确认，要用的东西都自己带，*很专业。',
    '3*一般，没有想象中那么好。',
    '5价格透明，现场没有加价，*值得推荐。',
    '2*约了两次才排上，希望多安排点人手。',
  ],
  shop: [
    '5环境干净，*体验很好，不会一直推销办卡。',
    '5老板很耐心，*比预期的还要好。',
    '4*不错，周末人有点多，建议错峰去。',
    '5出示券码就能用，*很划算。',
    '3*中规中矩，停车不太方便。',
    '5朋友介绍来的，*很满意，会再来。',
    '2*等得太久了，希望能快一点。',
  ],
}

const DAY = 24 * 3600_000

export const lifeReviews = table<Review>('lifeReviews', (context) => {
  const write = reviewWriter(context, { thanks: '感谢您的评价，期待再次为您服务！', later: '过了几天来追评，还是很满意。' })
  return demoShops.flatMap(({ id: shopId }) => {
    // Services that were just published have no buyers yet.
    const services = context
      .db(lifeServices)
      .list((service) => service.shopId === shopId && service.status === 1 && service.createdAt < context.schedule.now() - DAY)
    // Each shop leaves out a different text, so that the scores vary.
    const written = texts.door.map((_, index) => index).filter((index) => index !== (shopId * 3) % texts.door.length)
    return written.map((index) => {
      const bought = services[(index * 3) % services.length]!
      return write(shopId, index, texts[bought.serviceType === 2 ? 'door' : 'shop'][index]!, bought)
    })
  })
})

/** Coupons of the platform, and of each shop. */
export const lifeOffers = table<ShopOffer>('lifeOffers', () => [
  { shopId: 0, name: '生活服务红包', value: 5, fullUsable: 50 },
  { shopId: 0, name: '大额服务红包', value: 20, fullUsable: 200 },
  ...demoShops.flatMap(({ id: shopId, businessName }) => [
    { shopId, name: `${businessName}新客券`, value: 6 + (shopId % 4), fullUsable: 60 },
    ...(shopId % 2 ? [{ shopId, name: `${businessName}满减券`, value: 25, fullUsable: 240 }] : []),
  ]),
])
