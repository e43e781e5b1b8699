import type { ShowcaseGoods } from '@/api/showcase'
import type { Platform } from '../../../platform'
import type { Call } from '../../../routes'
import { reviews, shops, type Product } from '../../mall/records/goods'
import { orders } from '../../mall/records/orders'
import { commissionRateOf, windowGoods } from '../records/windows'

const DAY = 24 * 3600_000
const MONTH = 30 * DAY
/** Sales from before the platform started are spread evenly over this many months. */
const EARLIER_MONTHS = 24

/** Some pages send "undefined" when there is no live stream, which reads as 0. */
export const readLiveId = ({ number }: Pick<Call, 'number'>) => number('liveId')

/** In per cent, rounded. */
const percentageOf = (part: number, whole: number) => (whole ? Math.round((part / whole) * 100) : 0)

export interface RatingCounts {
  good: number
  medium: number
  bad: number
}

export function countRatings({ db }: Platform, matches: (prodId: number) => boolean): Map<number, RatingCounts> {
  const ratings = new Map<number, RatingCounts>()
  for (const { prodId, evaluate } of db(reviews).list(({ prodId }) => matches(prodId))) {
    const counts = ratings.get(prodId) ?? { good: 0, medium: 0, bad: 0 }
    counts[evaluate === 2 ? 'bad' : evaluate === 1 ? 'medium' : 'good'] += 1
    ratings.set(prodId, counts)
  }
  return ratings
}

/** Returns a function that counts the pieces sold of a product in the last 30 days. */
export function monthSales({ db, schedule }: Platform): (product: Product) => number {
  const since = schedule.now() - MONTH
  const sold = new Map<number, { all: number; recent: number }>()
  for (const { kind, paidAt, lines } of db(orders).list()) {
    if (kind !== 'mall' || paidAt === undefined) continue
    for (const { goods } of lines) {
      const count = sold.get(Number(goods.prodId)) ?? { all: 0, recent: 0 }
      count.all += goods.skuNum
      if (paidAt >= since) count.recent += goods.skuNum
      sold.set(Number(goods.prodId), count)
    }
  }
  return ({ id, soldNum }) => {
    const { all, recent } = sold.get(id) ?? { all: 0, recent: 0 }
    return recent + Math.round(Math.max(0, soldNum - all) / EARLIER_MONTHS)
  }
}

const lazy = <T>(make: () => T) => {
  let made: T | undefined
  return () => (made ??= make())
}

/** The mall's goods as promoters choose them for a shop window: with the commission, and whether they are already in it. */
export function promotableGoods(platform: Platform, call: Pick<Call, 'user' | 'text' | 'number'>) {
  const { db } = platform
  const { user, text, number } = call
  const liveId = readLiveId(call)
  const shown = lazy(
    () =>
      new Set(
        user &&
          db(windowGoods)
            .list({ userId: user.id, liveId })
            .map(({ prodId }) => prodId),
      ),
  )
  const ratings = lazy(() => countRatings(platform, () => true))
  const salesOf = lazy(() => monthSales(platform))

  const readIds = (): number[] | undefined => {
    if (!text('prodId')) return undefined
    try {
      return [JSON.parse(text('prodId'))].flat().map(Number)
    } catch {
      return []
    }
  }

  /** Filters that only shop windows have, and sorting by highest commission, most positive reviews or newest. */
  function filterAndSort(list: Product[]): Product[] {
    const ids = readIds()
    const found = list.filter(
      (product) =>
        (!ids || ids.includes(product.id)) &&
        (number('isShowcase') !== 1 || commissionRateOf(product) > 0) &&
        commissionRateOf(product) >= number('ratio'),
    )
    if (ids) return found.sort((a, b) => ids.indexOf(a.id) - ids.indexOf(b.id))
    const ranks = {
      ratio: commissionRateOf,
      positiveCount: ({ id }: Product) => ratings().get(id)?.good ?? 0,
      recent: ({ createdAt }: Product) => createdAt,
    }
    const requestedRanks = Object.entries(ranks).filter(([field]) => text(field) === 'desc')
    if (!requestedRanks.length) return found
    return found.sort((a, b) => requestedRanks.reduce((order, [, rank]) => order || rank(b) - rank(a), 0))
  }

  function describe(product: Product) {
    const { good = 0, medium = 0, bad = 0 } = ratings().get(product.id) ?? {}
    return {
      liveRatio: commissionRateOf(product),
      monthSalesCount: salesOf()(product),
      positiveRating: percentageOf(good, good + medium + bad),
      shopName: db(shops).get(product.shopId)?.businessName ?? '',
      showcase: shown().has(product.id),
    } satisfies Partial<ShowcaseGoods>
  }

  return { filterAndSort, describe }
}
