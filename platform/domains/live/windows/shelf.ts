import type { ShowcaseGoods } from '@/api/showcase'
import type { Platform } from '../../../platform'
import type { Call } from '../../../routes'
import { reviews, shops, type Product } from '../../mall/records/goods'
import { orders } from '../../mall/records/orders'
import { commissionOf, windowGoods } from '../records/windows'

const DAY = 24 * 3600_000
const MONTH = 30 * DAY
/** Sales from before the records began are taken as spread over so many months. */
const EARLIER_MONTHS = 24

/** "undefined" comes from pages that pass on an absent id. */
export const readLiveId = ({ number }: Pick<Call, 'number'>) => number('liveId')

/** Per cent, of whole numbers. */
const shareOf = (part: number, whole: number) => (whole ? Math.round((part / whole) * 100) : 0)

export interface Opinion {
  good: number
  medium: number
  bad: number
}

export function opinionsOf({ db }: Platform, isMeant: (prodId: number) => boolean): Map<number, Opinion> {
  const opinions = new Map<number, Opinion>()
  for (const { prodId, evaluate } of db(reviews).list(({ prodId }) => isMeant(prodId))) {
    const opinion = opinions.get(prodId) ?? { good: 0, medium: 0, bad: 0 }
    opinion[evaluate === 2 ? 'bad' : evaluate === 1 ? 'medium' : 'good'] += 1
    opinions.set(prodId, opinion)
  }
  return opinions
}

/** How many pieces of each goods were sold in the last 30 days. */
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

const once = <T>(make: () => T) => {
  let made: T | undefined
  return () => (made ??= make())
}

/** The mall's goods as people choose them for a window: with their commission, and whether they are in it. */
export function windowShelf(platform: Platform, call: Pick<Call, 'user' | 'text' | 'number'>) {
  const { db } = platform
  const { user, text, number } = call
  const liveId = readLiveId(call)
  const shown = once(
    () =>
      new Set(
        user &&
          db(windowGoods)
            .list({ userId: user.id, liveId })
            .map(({ prodId }) => prodId),
      ),
  )
  const opinions = once(() => opinionsOf(platform, () => true))
  const salesOf = once(() => monthSales(platform))

  const readIds = (): number[] | undefined => {
    if (!text('prodId')) return undefined
    try {
      return [JSON.parse(text('prodId'))].flat().map(Number)
    } catch {
      return []
    }
  }

  /** Filters that only windows have, and their orders: the most commission, the most praise, the newest. */
  function choose(list: Product[]): Product[] {
    const ids = readIds()
    const found = list.filter(
      (product) =>
        (!ids || ids.includes(product.id)) &&
        (number('isShowcase') !== 1 || commissionOf(product) > 0) &&
        commissionOf(product) >= number('ratio'),
    )
    if (ids) return found.sort((a, b) => ids.indexOf(a.id) - ids.indexOf(b.id))
    const ranks = {
      ratio: commissionOf,
      positiveCount: ({ id }: Product) => opinions().get(id)?.good ?? 0,
      recent: ({ createdAt }: Product) => createdAt,
    }
    const orders = Object.entries(ranks).filter(([field]) => text(field) === 'desc')
    if (!orders.length) return found
    return found.sort((a, b) => orders.reduce((order, [, rank]) => order || rank(b) - rank(a), 0))
  }

  function describe(product: Product) {
    const { good = 0, medium = 0, bad = 0 } = opinions().get(product.id) ?? {}
    return {
      liveRatio: commissionOf(product),
      monthSalesCount: salesOf()(product),
      positiveRating: shareOf(good, good + medium + bad),
      shopName: db(shops).get(product.shopId)?.businessName ?? '',
      showcase: shown().has(product.id),
    } satisfies Partial<ShowcaseGoods>
  }

  return { choose, describe }
}
