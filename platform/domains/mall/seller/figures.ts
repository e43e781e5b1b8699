import type { StoreFigures } from '@/api/storeHome'
import type { Platform } from '../../../platform'
import { sumOf, toYuan } from '../../money/cents'
import { toPay } from '../course/orderLife'
import { browsedProducts, favouriteProducts, products } from '../records/goods'
import { orders } from '../records/orders'

const startOfDay = (at: number, daysAgo = 0) => {
  const day = new Date(at)
  return new Date(day.getFullYear(), day.getMonth(), day.getDate() - daysAgo).getTime()
}

/** How a mall store does. Of each person's visits to a product the last one is known. */
export function figuresOf({ db, schedule }: Platform, shopId: number): StoreFigures {
  const today = startOfDay(schedule.now())
  const yesterday = startOfDay(schedule.now(), 1)
  const isOwn = ({ prodId }: { prodId: number }) => db(products).get(prodId)?.shopId === shopId
  const isYesterday = (at: number) => at >= yesterday && at < today

  const looks = db(browsedProducts).list(isOwn)
  const countVisitors = (isCounted: (at: number) => boolean) =>
    new Set(looks.filter(({ visitedAt }) => isCounted(visitedAt)).map(({ userId }) => userId)).size
  const paid = db(orders).list(({ kind, storeId, paidAt }) => kind === 'mall' && storeId === shopId && !!paidAt)
  return {
    todayViews: looks.filter(({ visitedAt }) => visitedAt >= today).length,
    todayVisitors: countVisitors((at) => at >= today),
    yesterdayVisitors: countVisitors(isYesterday),
    todayFavourites: db(favouriteProducts).list((mark) => mark.createdAt >= today && isOwn(mark)).length,
    todayOrders: paid.filter(({ paidAt }) => paidAt! >= today).length,
    yesterdaySales: toYuan(
      sumOf(
        paid.filter(({ paidAt }) => isYesterday(paidAt!)),
        toPay,
      ),
    ),
  }
}
