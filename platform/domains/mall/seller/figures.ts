/*
 * Computes a mall store's key figures from visits, favourites and paid orders. Each record is
 * sorted into today or yesterday by comparing its time with two local midnights, both derived from
 * the platform's clock.
 */
import type { StoreFigures } from '@/api/storeHome'
import type { Platform } from '../../../platform'
import { sumOf, toYuan } from '../../money/cents'
import { totalDue } from '../lifecycle/orderLife'
import { browsedProducts, favouriteProducts, products } from '../records/goods'
import { orders } from '../records/orders'

const startOfDay = (at: number, daysAgo = 0) => {
  const day = new Date(at)
  // Going back by calendar date also works across months and clock changes: on 1 May, day 1 - 1 =
  // 0 gives 30 April.
  return new Date(day.getFullYear(), day.getMonth(), day.getDate() - daysAgo).getTime()
}

/** The key figures of a mall store. Repeated visits of a user to a product count once, because only the last one is stored. */
export function figuresOf({ db, schedule }: Platform, shopId: number): StoreFigures {
  const today = startOfDay(schedule.now())
  const yesterday = startOfDay(schedule.now(), 1)
  // A product that no longer exists yields undefined and so belongs to no shop.
  const isOwn = ({ prodId }: { prodId: number }) => db(products).get(prodId)?.shopId === shopId
  const isYesterday = (at: number) => at >= yesterday && at < today

  const visits = db(browsedProducts).list(isOwn)
  // The set counts users, not visits: somebody who saw two products today adds 2 to the views but
  // 1 to the visitors.
  const countVisitors = (isCounted: (at: number) => boolean) =>
    new Set(visits.filter(({ visitedAt }) => isCounted(visitedAt)).map(({ userId }) => userId)).size
  // Unpaid orders are dropped here, which is what the later `paidAt!` relies on.
  const paid = db(orders).list(({ kind, storeId, paidAt }) => kind === 'mall' && storeId === shopId && !!paidAt)
  return {
    todayViews: visits.filter(({ visitedAt }) => visitedAt >= today).length,
    todayVisitors: countVisitors((at) => at >= today),
    yesterdayVisitors: countVisitors(isYesterday),
    todayFavourites: db(favouriteProducts).list((favourite) => favourite.createdAt >= today && isOwn(favourite)).length,
    todayOrders: paid.filter(({ paidAt }) => paidAt! >= today).length,
    yesterdaySales: toYuan(
      sumOf(
        paid.filter(({ paidAt }) => isYesterday(paidAt!)),
        totalDue,
      ),
    ),
  }
}
