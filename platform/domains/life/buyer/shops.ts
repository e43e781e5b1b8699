import type { CityProduct } from '@/api/lifeServices'
import type { Platform } from '../../../platform'
import { largePicturePath } from '../../../demoPictures'
import { table } from '../../../records'
import { ok, refuse } from '../../../replies'
import { kilometres, readPlace, readKeywords, showDistance, sortShops, travelTimes } from '../../localShops/nearby'
import { scoresOf } from '../../localShops/reviews'
import { ensureTown } from '../../localShops/towns'
import { isFollowing, rememberPlace, toHeading } from '../../localShops/visits'
import { demoUser } from '../../people/records'
import { addressOf } from '../lifecycle/shopAddress'
import { hoursText, serviceTexts } from '../lifecycle/serviceTexts'
import { showDays, showSlots } from '../lifecycle/slots'
import { life } from '../family'
import { menuOf, platformCategories } from '../records/catalogue'
import { lifeCategories, lifeServices, type LifeService } from '../records/services'
import { lifeShops, type LifeShop } from '../records/shops'

const SHOWN_SERVICES = 3

interface ServiceVisit {
  id: number
  userId: number
  serviceId: number
  visitedAt: number
}

const serviceVisits = table<ServiceVisit>('serviceVisits', ({ db, schedule }) =>
  [5, 9, 2].map((shopId, index) => ({
    userId: demoUser.buyer,
    serviceId: db(lifeServices).find({ shopId, status: 1 })!.id,
    visitedAt: schedule.now() - (3 - index) * 20 * 3600_000,
  })),
)

const toListed = ({ id, prodName, pic, price, oriPrice, soldNum, serviceType, skuList }: LifeService): CityProduct => ({
  id,
  prodName,
  pic,
  price,
  oriPrice,
  soldNum,
  serviceType: `${serviceType}`,
  skuList: skuList.map((sku) => ({ ...sku, pic: sku.pic || pic, prodId: id, prodName })),
})

/** How buyers find shops and services. */
export function serveLifeShops(platform: Platform) {
  const { api, db, schedule } = platform
  const needShop = (id: string) => db(lifeShops).need(id, '店铺不存在', { isAuditing: 2 })
  const listOnSale = (shopId: number) => db(lifeServices).list({ shopId, status: 1 })

  api.get('/city/product/category/:parentId', 'anyone', ({ number }) =>
    ok(
      number('parentId')
        ? []
        : platformCategories.map(({ id, name, kinds }) => ({
            id,
            categoryId: id,
            categoryName: name,
            image: id === 1 ? '/static/demo/life/all.png' : menuOf(kinds[0]!)[0]!.picture,
          })),
    ),
  )

  api.post('/city/products/:pageNum/:pageSize', 'anyone', (call) => {
    const { text, number, pageNum, pageSize } = call
    const place = readPlace(call)
    const { matches } = readKeywords(call)
    const category = number('categoryId')
    const radius = parseFloat(text('dis')) || 5
    if (place) ensureTown(platform, life, place)

    const found = db(lifeShops)
      .list({ isAuditing: 2 })
      .flatMap((shop) => {
        const km = place ? kilometres(shop, place) : 0
        const services = km > radius ? [] : listOnSale(shop.id).filter(({ categoryId }) => category <= 1 || categoryId === category)
        const matching = matches(shop.businessName) ? services : services.filter(({ prodName }) => matches(prodName))
        if (!matching.length) return []
        const best = [...matching].sort((a, b) => b.soldNum - a.soldNum).slice(0, SHOWN_SERVICES)
        const shown = life.showShop(platform, shop, place) as { score: number; monthSalesCount: number }
        const price = Math.min(...best.map((service) => service.price))
        return [{ km, shown, price, soldNum: shown.monthSalesCount, prods: best.map(toListed) }]
      })

    type Found = (typeof found)[number]
    const byDefault = (a: Found, b: Found) => a.km - a.shown.score - (b.km - b.shown.score)
    return ok(
      sortShops(found, call, byDefault)
        .slice((pageNum - 1) * pageSize, pageNum * pageSize)
        .map(({ shown, prods }) => ({ ...shown, prods })),
    )
  })

  api.post('/city/business', 'anyone', (call) => {
    const shop = needShop(call.text('id'))
    const place = readPlace(call)
    if (call.user && place) rememberPlace(platform, life, call.user.id, shop.id, place)
    const km = place ? kilometres(shop, place) : 0
    return ok({
      id: shop.id,
      ...life.showShop(platform, shop, place),
      ...scoresOf(platform, life, shop.id),
      longitude: shop.longitude,
      latitude: shop.latitude,
      dis: place ? showDistance(km) : '',
      background: shop.background,
      // The pages show `street` and `address` together, and `address` is complete here.
      street: '',
      address: addressOf(shop).whole,
      phone: shop.phone,
      workTime: hoursText(platform, shop.id),
      cert: shop.cert?.split(',')[0],
      favor: isFollowing(platform, life, call.user?.id, shop.id),
      ...travelTimes(km),
    })
  })

  api.post('/city/product/list', 'anyone', ({ text }) => {
    const shop = needShop(text('shopId'))
    const typed = text('keywords').toLowerCase()
    const services = listOnSale(shop.id).filter(({ prodName }) => prodName.toLowerCase().includes(typed))
    const categories = db(lifeCategories).list({ shopId: shop.id, status: 4 })
    return ok(
      categories
        .sort((a, b) => a.sort - b.sort)
        .map(({ id, name }) => ({ id, name, data: services.filter(({ shopCategoryIds }) => shopCategoryIds === id).map(toListed) })),
    )
  })

  api.post('/city/search/bp/hot/:shopId', 'anyone', ({ number }) => {
    const best = listOnSale(number('shopId'))
      .sort((a, b) => b.soldNum - a.soldNum)
      .slice(0, 8)
    return ok(best.map(({ id, prodName }) => ({ id, keywords: prodName })))
  })

  const needService = (id: string) => db(lifeServices).need(id, '服务不存在或已下架', { status: 1 })

  api.get('/city/product/:prodId', 'anyone', ({ text }) => {
    const service = needService(text('prodId'))
    const { pic, shopId, validDay, brief, notes } = service
    const texts = serviceTexts(platform, service)
    return ok({ ...toListed(service), pic: largePicturePath(pic), shopId, validDay, brief, buyDescriptionDTOList: notes, ...texts })
  })

  // Slots. A service that is off sale can still be booked by customers who have bought it.

  const needBookable = (id: string) => db(lifeServices).need(id, '服务不存在')
  api.post('/city/osa/list', 'anyone', ({ text }) => ok(showDays(platform, needBookable(text('prodId')))))
  api.post('/city/osa/list/v2', 'anyone', ({ text }) => ok(showSlots(platform, needBookable(text('prodId')), text('date'))))

  // Browsing history.

  api.post('/city/prod/log/add', 'user', ({ user, text }) => {
    const { id: serviceId } = needService(text('prodId'))
    db(serviceVisits).removeAll({ userId: user.id, serviceId })
    db(serviceVisits).add({ userId: user.id, serviceId, visitedAt: schedule.now() })
    return ok(null)
  })

  api.post('/city/prod/log/list', 'user', ({ user, pageNum, pageSize }) => {
    const visits = db(serviceVisits).list({ userId: user.id }).reverse()
    return ok(
      visits.slice((pageNum - 1) * pageSize, pageNum * pageSize).flatMap(({ id, serviceId, visitedAt }) => {
        const service = db(lifeServices).get(serviceId)
        const shop = service && db(lifeShops).get(service.shopId)
        if (!service || !shop) return []
        const { prodName, pic, price, soldNum, serviceType } = service
        return [
          {
            logId: id,
            id: serviceId,
            timeString: toHeading(visitedAt, schedule.now()),
            prodName,
            pic,
            price,
            serviceType: `${serviceType}`,
            monthSalesCount: soldNum,
            shopId: shop.id,
            shopName: shop.businessName,
            favor: isFollowing(platform, life, user.id, shop.id),
          },
        ]
      }),
    )
  })
}

/** Returns the shop; refuses if it has not been approved. */
export function needApprovedShop({ db }: Platform, shopId: number): LifeShop {
  const shop = db(lifeShops).get(shopId)
  if (shop?.isAuditing !== 2) throw refuse('店铺不存在')
  return shop
}
