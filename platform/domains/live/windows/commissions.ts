import type { Platform } from '../../../platform'
import { products } from '../../mall/records/goods'
import { orders, type Order, type OrderLine } from '../../mall/records/orders'
import type { Cents } from '../../money/cents'
import { commissionInfo, adjustBalance } from '../../money/wallet'
import { liveRooms } from '../records/liveRooms'
import { videos } from '../records/videos'
import { announceOrder } from '../rooms/orders'
import { commissionRateOf, commissions, payableFrom, commissionFor, windowGoods, type Commission } from '../records/windows'

/** The user who recommended the goods. The buyer's app sends their id, so the recommendation is verified. */
function findPromoter({ db }: Platform, { showcaseId, liveId, goods }: OrderLine): number | undefined {
  const prodId = Number(goods.prodId)
  const userId = Number(showcaseId) || db(liveRooms).get(liveId)?.userId
  if (!userId) return undefined
  const recommends = db(windowGoods).find({ userId, prodId }) ?? db(videos).find({ userId, prodId, status: 1 })
  return recommends && userId
}

/** Records the commissions for a paid order. Users earn nothing from their own purchases. */
export function recordCommissions(platform: Platform, order: Order) {
  const { id: orderId, kind, userId: buyer, lines } = order
  if (kind !== 'mall') return
  announceOrder(platform, order)
  const { db } = platform
  for (const line of lines) {
    if (!line.showcaseId && !line.liveId) continue
    const userId = findPromoter(platform, line)
    const product = db(products).get(Number(line.goods.prodId))
    if (userId && product && userId !== buyer) db(commissions).add({ id: line.id, orderId, userId, ratio: commissionRateOf(product) })
  }
}

export interface Earning {
  commission: Commission
  order: Order
  line: OrderLine
  amount: Cents
  /** 3 earned, 1 still open, 4 lost because the goods were cancelled or refunded. */
  state: 1 | 3 | 4
}

/** A user's earnings, the latest order first. */
export function earningsOf({ db }: Platform, userId: number): Earning[] {
  return db(commissions)
    .list({ userId })
    .flatMap((commission): Earning[] => {
      const order = db(orders).get(commission.orderId)
      const line = order?.lines.find(({ id }) => id === commission.id)
      if (!order || !line) return []
      const { ratio, paidOut } = commission
      if (paidOut !== undefined) return [{ commission, order, line, amount: paidOut, state: 3 }]
      if ([4, 5, 7].includes(line.status))
        return [{ commission, order, line, amount: commissionFor({ ...line, refunded: 0 }, ratio), state: 4 }]
      return [{ commission, order, line, amount: commissionFor(line, ratio), state: 1 }]
    })
    .sort((a, b) => b.order.createdAt - a.order.createdAt)
}

/** Pays out commissions that can no longer be lost. */
export function settleCommissions(platform: Platform) {
  const { db, schedule } = platform
  const owners = new Set(
    db(commissions)
      .list(({ settledAt }) => !settledAt)
      .map(({ userId }) => userId),
  )
  for (const userId of owners)
    for (const { commission, order, line, amount, state } of earningsOf(platform, userId)) {
      const payableAt = payableFrom(line)
      if (state !== 1 || !payableAt || payableAt > schedule.now()) continue
      Object.assign(commission, { settledAt: schedule.now(), paidOut: amount })
      adjustBalance(platform, userId, amount, 1, commissionInfo(order.orderNumber))
    }
}
