import type { PromoteStats, ShowcaseBusiness } from '@/api/showcase'
import type { ShowcaseShop } from '@/api/shops'
import type { Platform } from '../../../platform'
import { ok, rows } from '../../../replies'
import { startOfDay } from '../../../times'
import { browsedProducts, categories, ON_SALE, products, shops, type Product, type Shop } from '../../mall/records/goods'
import { orders } from '../../mall/records/orders'
import { sumOf } from '../../money/cents'
import { commissionRateOf, commissions, earlierPromotions, windowGoods } from '../records/windows'
import { monthSales, countRatings } from './promotableGoods'

const DAY = 24 * 3600_000
const MONTH = 30 * DAY

const average = (numbers: number[]) => (numbers.length ? sumOf(numbers, (number) => number) / numbers.length : 0)

/** The average rating of a shop's goods, from 0 to 100. */
export function scoreOf(platform: Platform, shopId: number): number {
  const goods = new Set(
    platform
      .db(products)
      .list({ shopId })
      .map(({ id }) => id),
  )
  const ratings = [...countRatings(platform, (prodId) => goods.has(prodId)).values()]
  const count = sumOf(ratings, ({ good, medium, bad }) => good + medium + bad)
  return count && Math.round(sumOf(ratings, ({ good, medium, bad }) => good * 100 + medium * 60 + bad * 20) / count)
}

/** Shops and goods as promoters see them: the commissions they pay, and how much others have sold. */
export function serveWindowShops(platform: Platform) {
  const { api, db, schedule } = platform

  const goodsOf = ({ id }: Shop) => db(products).list({ shopId: id, status: ON_SALE })
  const promotersOf = (goods: Product[]) => {
    const ids = new Set(goods.map(({ id }) => id))
    return new Set(
      db(windowGoods)
        .list(({ prodId }) => ids.has(prodId))
        .map(({ userId }) => userId),
    ).size
  }

  /** Order lines since the given time that bring somebody a commission. */
  const listPromotedSales = (since: number) =>
    db(commissions)
      .list()
      .flatMap((commission) => {
        const order = db(orders).get(commission.orderId)
        const line = order?.lines.find(({ id }) => id === commission.id)
        return order && line && (order.paidAt ?? 0) >= since ? [{ order, line, promoter: commission.userId }] : []
      })

  const piecesOf = (sales: ReturnType<typeof listPromotedSales>) => sumOf(sales, ({ line }) => line.goods.skuNum)

  const earlierOn = (start: number, prodId: number, field: 'sold' | 'view' | 'order') => {
    const earlier = db(earlierPromotions).get(prodId)
    return earlier?.[field][Math.round((earlier.yesterday - start) / DAY)] ?? 0
  }

  /** Pieces of these goods that promoters sold in the last 30 days. */
  const promotedPieces = (goods: Product[]) => {
    const ids = new Set(goods.map(({ id }) => id))
    const today = startOfDay(schedule.now())
    const earlier = sumOf(ids, (id) => sumOf(Array(30).keys(), (day) => earlierOn(today - day * DAY, id, 'sold')))
    return earlier + piecesOf(listPromotedSales(schedule.now() - MONTH).filter(({ line }) => ids.has(Number(line.goods.prodId))))
  }

  api.post('/product/showcase/business/detail/:shopId', 'user', ({ text }) => {
    const shop = db(shops).need(text('shopId'), '店铺不存在', { isAuditing: 2 })
    const goods = goodsOf(shop)
    const exp = scoreOf(platform, shop.id)
    const sent = db(orders)
      .list({ storeId: shop.id, kind: 'mall' })
      .flatMap(({ paidAt = 0, lines }) =>
        lines.flatMap(({ shippedAt, serves }) => (shippedAt ? [{ wait: shippedAt - paidAt, serves }] : [])),
      )
    /** A score out of 5, from the share of deliveries that went well. Without any delivery, the rating of the goods counts. */
    const outOfFive = (wentWell: (one: (typeof sent)[number]) => boolean) =>
      ((sent.length ? sent.filter(wentWell).length / sent.length : exp / 100) * 5).toFixed(1)
    return ok<ShowcaseBusiness>({
      storePic: shop.storeBannerId,
      storeName: shop.businessName,
      exp,
      prodExp: (exp / 20).toFixed(1),
      transExp: outOfFive(({ wait }) => wait <= 2 * DAY),
      servExp: outOfFive(({ serves }) => serves.every(({ step }) => step !== 'refused')),
      monthSaleNum: sumOf(goods, monthSales(platform)),
      corCount: promotersOf(goods),
      saleNum: promotedPieces(goods),
      ratio: Math.round(average(goods.map(commissionRateOf)) * 10) / 10,
    })
  })

  api.post('/product/showcase/promote', 'user', ({ number }) => {
    const prodId = number('prodId')
    const days = Math.min(Math.max(1, number('time')), 60)
    const today = startOfDay(schedule.now())
    const starts = Array.from({ length: days }, (_, at) => today - (days - 1 - at) * DAY)
    const sales = listPromotedSales(starts[0]!).filter(({ line }) => Number(line.goods.prodId) === prodId)
    const views = db(browsedProducts).list({ prodId })
    const figures = starts.map((start) => {
      const isOnDay = (time: number) => time >= start && time < start + DAY
      const ofDay = sales.filter(({ order }) => isOnDay(order.paidAt!))
      const earlier = (field: 'sold' | 'view' | 'order') => earlierOn(start, prodId, field)
      return {
        sold: earlier('sold') + piecesOf(ofDay),
        view: earlier('view') + views.filter(({ visitedAt }) => isOnDay(visitedAt)).length,
        order: earlier('order') + new Set(ofDay.map(({ promoter }) => promoter)).size,
      }
    })
    const [sold, view, order] = (['sold', 'view', 'order'] as const).map((field) => figures.map((ofDay) => ofDay[field])) as [
      number[],
      number[],
      number[],
    ]
    const total = (list: number[]) => sumOf(list, (count) => count)
    return ok<PromoteStats>({ soldCount: total(sold), viewCount: total(view), orderCount: Math.max(...order), sold, view, order })
  })

  api.post('/business/list/:pageNum/:pageSize', 'user', ({ text, number, list, ...page }) => {
    const salesOf = monthSales(platform)
    const topOf = (id: number): number => {
      const parentId = db(categories).get(id)?.parentId
      return parentId ? topOf(parentId) : id
    }
    const found = db(shops)
      .list(({ businessName, isAuditing }) => Number(isAuditing) === 2 && businessName.includes(text('name')))
      .map((shop) => ({ shop, goods: goodsOf(shop).filter((product) => commissionRateOf(product) > 0), exp: scoreOf(platform, shop.id) }))
      .filter(({ goods }) => (number('typeId') ? goods.some(({ categoryId }) => topOf(categoryId) === number('typeId')) : goods.length))
    /** 1 low prices, 2 many positive reviews, 3 a good score, 5 a high commission. */
    const ranks: Record<string, (one: (typeof found)[number]) => number> = {
      1: ({ goods }) => -average(goods.map(({ price }) => price)),
      2: ({ goods }) => sumOf(countRatings(platform, (prodId) => goods.some(({ id }) => id === prodId)).values(), ({ good }) => good),
      3: ({ exp }) => exp,
      5: ({ goods }) => average(goods.map(commissionRateOf)),
    }
    const rankings = list('sort').flatMap((code) => {
      const rank = ranks[code]
      return rank ? [new Map(found.map((one) => [one, rank(one)]))] : []
    })
    found.sort((a, b) => rankings.reduce((order, rank) => order || rank.get(b)! - rank.get(a)!, 0))
    return rows(found, page, ({ shop, goods, exp }): ShowcaseShop => ({
      id: shop.id,
      pic: shop.storeBannerId,
      name: shop.businessName,
      exp,
      monthSalesCount: sumOf(goods, salesOf),
      corCount: promotersOf(goods),
    }))
  })
}
