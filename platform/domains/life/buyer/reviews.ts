import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import { keepReport } from '../../localShops/reports'
import { readPictures, serveReviews } from '../../localShops/reviews'
import { life } from '../family'
import { lifeOrders } from '../records/orders'
import { lifeReviews } from '../records/reviews'
import { lifeServices } from '../records/services'
import { isToBeReviewed } from './orders'

type Fields = Record<string, unknown>

/** What customers say, and what they have still to say. */
export function lifeReviewsDesk(platform: Platform) {
  const { api, db, schedule } = platform
  const { listReviews, countReviews } = serveReviews(platform, life)
  api.post('/city/product/comm/store/:pageNum/:pageSize', 'anyone', listReviews)
  api.post('/city/product/comm/num/prod', 'anyone', countReviews)
  api.post('/city/product/comm/report', 'user', (call) => keepReport(platform, life, 'review', call))

  api.post('/city/product/comm/user/notComm/:pageNum/:pageSize', 'user', (call) => {
    const open = db(lifeOrders).list((order) => order.userId === call.user.id && isToBeReviewed(order))
    return rows(open.sort((a, b) => b.createdAt - a.createdAt), call, ({ id, lines }) => {
      const [line] = lines
      return { orderId: id, prodPic: line!.pic, prodName: lines.map(({ prodName }) => prodName).join('、'), serviceType: `${db(lifeServices).get(line!.goodsId)?.serviceType ?? 1}` }
    })
  })

  api.post('/city/product/comm/add', 'user', ({ user, body }) => {
    const { business, list } = Object(body) as { business?: unknown; list?: unknown }
    const text = (record: unknown, field: string) => String((Object(record) as Fields)[field] ?? '').trim()
    const stars = (record: unknown, field: string) => Math.min(5, Math.max(1, Math.round(Number(text(record, field))) || 5))
    const order = db(lifeOrders).need(text(business, 'orderItemId'), '订单不存在', { userId: user.id })
    if (order.isReviewed) throw refuse('订单已经评价过了')
    if (!isToBeReviewed(order)) throw refuse('服务完成后才能评价')

    const score = stars(business, 'score')
    const review = db(lifeReviews).add({
      userId: user.id,
      shopId: order.shopId,
      orderId: order.id,
      isAnonymous: text(business, 'isAnonymous') === '1',
      totalScore: score,
      flavorScore: score,
      packageScore: score,
      content: text(business, 'content'),
      pics: readPictures(text(business, 'pics')),
      skuName: order.lines.map(({ prodName }) => prodName).join('、'),
      goods: [],
      reply: '',
      likedBy: [],
      createdAt: schedule.now(),
    })
    const sent: unknown[] = Array.isArray(list) ? list : []
    review.goods = order.lines.map((line, index) => {
      const entry = sent.find((one) => Number(text(one, 'childId')) === line.id)
      return { id: review.id * 100 + index, goodsId: line.goodsId, score: entry ? stars(entry, 'satisfiedScore') : score, content: text(entry, 'skuContent'), pics: readPictures(text(entry, 'skuPics')), likedBy: [] }
    })
    order.isReviewed = true
    return ok(null, '评价成功')
  })
}
