import type { LocalOrder } from '@/api/localOrders'
import { addTakeoutProductComment, getTakeoutOrderDetail, type TakeoutReview } from '@/api/takeoutOrders'
import { toGoodsReviews, toShopReview, type ReviewForm, type ReviewKind, type ReviewQuestions } from '@/components/localShops/review/review'
import { ORDER_LIST } from './orderPages'

export interface RiderReview {
  /** 1 satisfied, 0 not satisfied. A string once the buyer has answered. */
  score: NonNullable<TakeoutReview['rider']>['riderScore']
  text: string
}

const title = '商家/菜品评分'
const food: ReviewQuestions = {
  title,
  scores: ['总体评分', '口味评分', '包装评分'],
  tags: ['份量十足', '味道可口', '包装完整', '食材新鲜'],
  goodsScore: '口味评分',
}
const medicine: ReviewQuestions = {
  title,
  scores: ['总体评分', '药品真实性', '配送时效'],
  tags: ['正品保障', '包装完好', '效果好'],
  goodsScore: '药效评分',
}

const isPharmacy = ({ businessType }: LocalOrder) => Number(businessType) === 2

/** Only the platform's own riders are rated. */
export const hasRider = ({ qmOrderInfo }: LocalOrder) => Number(qmOrderInfo?.transType) === 1

function toTakeoutReview(order: LocalOrder, form: ReviewForm, rider: RiderReview): TakeoutReview {
  const [totalScore = 5, second, third] = form.scores
  return {
    business: {
      ...toShopReview(order, form),
      totalScore,
      ...(isPharmacy(order) ? { medicinalVeracity: second, deliveryValidity: third } : { flavorScore: second, packageScore: third }),
    },
    list: toGoodsReviews(form),
    ...(hasRider(order) && { rider: { riderScore: rider.score, riderContent: rider.text } }),
  }
}

export const takeoutReview = (rider: RiderReview): ReviewKind => ({
  getOrder: getTakeoutOrderDetail,
  ask: (order) => (isPharmacy(order) ? medicine : food),
  goodsStars: 0,
  send: (order, form) => addTakeoutProductComment(toTakeoutReview(order, form, rider)),
  orderList: ORDER_LIST,
  leaveQuestion: '确认要离开吗？',
})
