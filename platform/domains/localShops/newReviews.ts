import type { Platform } from '../../platform'
import type { TableDefinition } from '../../records'
import { ok, refuse } from '../../replies'
import type { Family, LocalOrderRecord } from './records'
import { readPictures } from './reviews'

interface ReviewOptions<Order extends LocalOrderRecord> {
  orders: TableDefinition<Order>
  /** Refuses orders that cannot be reviewed yet. */
  check: (order: Order) => void
}

const textOf = (sent: unknown, field: string) => String((Object(sent) as Record<string, unknown>)[field] ?? '').trim()

/** The stars of the first field that has any. */
const starsOf = (sent: unknown, ...fields: string[]) => {
  const stars = fields.map((field) => Number(textOf(sent, field))).find(Boolean) ?? 0
  return Math.min(5, Math.max(0, Math.round(stars)))
}

/** Accepts reviews of orders, and of the single goods that the customer has rated. */
export function acceptReviews<Order extends LocalOrderRecord>(
  { api, db, schedule }: Platform,
  { prefix, reviews }: Family,
  { orders, check }: ReviewOptions<Order>,
) {
  api.post(`${prefix}/product/comm/add`, 'user', ({ user, body }) => {
    const { business, list, rider } = Object(body) as Record<'business' | 'list' | 'rider', unknown>
    const order = db(orders).get(textOf(business, 'orderItemId'))
    if (order?.userId !== user.id) throw refuse('订单不存在')
    if (order.isReviewed) throw refuse('订单已经评价过了')
    check(order)

    // Pharmacies are rated on other points than restaurants, and services only have one score.
    const totalScore = starsOf(business, 'totalScore', 'score') || 5
    const review = db(reviews).add({
      userId: user.id,
      shopId: order.shopId,
      orderId: order.id,
      isAnonymous: textOf(business, 'isAnonymous') === '1',
      totalScore,
      flavorScore: starsOf(business, 'flavorScore', 'medicinalVeracity') || totalScore,
      packageScore: starsOf(business, 'packageScore', 'deliveryValidity') || totalScore,
      content: textOf(business, 'content'),
      pics: readPictures(textOf(business, 'pics')),
      ...(rider ? { riderScore: textOf(rider, 'riderScore') === '0' ? 0 : 1 } : {}),
      skuName: order.lines.map(({ prodName }) => prodName).join('、'),
      goods: [],
      reply: '',
      likedBy: [],
      createdAt: schedule.now(),
    })
    const sent: unknown[] = Array.isArray(list) ? list : []
    review.goods = order.lines.flatMap(({ id, goodsId }, index) => {
      const entry = sent.find((one) => Number(textOf(one, 'childId')) === id)
      if (!entry) return []
      return [
        {
          id: review.id * 100 + index,
          goodsId,
          score: starsOf(entry, 'satisfiedScore'),
          content: textOf(entry, 'skuContent'),
          pics: readPictures(textOf(entry, 'skuPics')),
          likedBy: [],
        },
      ]
    })
    order.isReviewed = true
    return ok(null, '评价成功')
  })
}
