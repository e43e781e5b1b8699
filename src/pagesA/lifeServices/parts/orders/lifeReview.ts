import { addCityComment, getCityOrderDetail, type CityReview } from '@/api/lifeServicesOrders'
import type { LocalOrder } from '@/api/localOrders'
import { toGoodsReviews, toShopReview, type ReviewForm, type ReviewKind, type ReviewQuestions } from '@/components/localShops/review/review'

const questions: ReviewQuestions = {
  title: '商家/服务评分',
  scores: ['总体评分'],
  tags: ['服务超赞', '体验极佳', '态度亲和', '效率很高', '细节到位'],
}

const toReview = (order: LocalOrder, form: ReviewForm): CityReview => ({
  business: { ...toShopReview(order, form), score: form.scores[0]! },
  list: toGoodsReviews(form),
})

export const lifeReview: ReviewKind = {
  getOrder: getCityOrderDetail,
  ask: () => questions,
  goodsStars: 5,
  send: (order, form) => addCityComment(toReview(order, form)),
  orderList: '/pagesA/lifeServices/order/index',
  leaveQuestion: '确认要离开吗?',
}
