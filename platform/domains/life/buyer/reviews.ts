import type { Platform } from '../../../platform'
import { refuse, rows } from '../../../replies'
import { acceptReviews } from '../../localShops/newReviews'
import { submitReport } from '../../localShops/reports'
import { serveReviews } from '../../localShops/reviews'
import { life } from '../family'
import { lifeOrders } from '../records/orders'
import { lifeServices } from '../records/services'
import { awaitsReview } from './orders'

/** Reviews of services, and orders that still have to be reviewed. */
export function serveLifeReviews(platform: Platform) {
  const { api, db } = platform
  const { listReviews, countReviews } = serveReviews(platform, life)
  api.post('/city/product/comm/store/:pageNum/:pageSize', 'anyone', listReviews)
  api.post('/city/product/comm/num/prod', 'anyone', countReviews)
  api.post('/city/product/comm/report', 'user', (call) => submitReport(platform, life, 'review', call))

  api.post('/city/product/comm/user/notComm/:pageNum/:pageSize', 'user', (call) => {
    const open = db(lifeOrders).list((order) => order.userId === call.user.id && awaitsReview(order))
    return rows(
      open.sort((a, b) => b.createdAt - a.createdAt),
      call,
      ({ id, lines }) => {
        const [line] = lines
        return {
          orderId: id,
          prodPic: line!.pic,
          prodName: lines.map(({ prodName }) => prodName).join('、'),
          serviceType: `${db(lifeServices).get(line!.goodsId)?.serviceType ?? 1}`,
        }
      },
    )
  })

  acceptReviews(platform, life, {
    orders: lifeOrders,
    check(order) {
      if (!awaitsReview(order)) throw refuse('服务完成后才能评价')
    },
  })
}
