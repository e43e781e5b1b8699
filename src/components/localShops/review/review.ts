/** The review of an order: what is asked, what the buyer has answered, and the parts of it that every area sends alike. */
import type { LocalOrder, LocalOrderChild } from '@/api/localOrders'
import type { ApiResponse, Id } from '@/core/request'

export interface ReviewQuestions {
  title: string
  /** One score each; the first one is the overall one. */
  scores: readonly string[]
  /** They write themselves into the words about the shop. */
  tags: readonly string[]
  /** Stands before the stars of each of the goods. */
  goodsScore?: string
}

/** What tells the reviews of takeout and of the life services apart. */
export interface ReviewKind {
  getOrder: (id: Id) => Promise<ApiResponse<LocalOrder>>
  ask: (order: LocalOrder) => ReviewQuestions
  /** The stars that goods begin with; 0 leaves them unrated. */
  goodsStars: number
  send: (order: LocalOrder, form: ReviewForm) => Promise<ApiResponse>
  /** The page of the orders, where the buyer goes then. */
  orderList: string
  /** Asked before a review is lost. */
  leaveQuestion: string
}

export interface GoodsReview {
  line: LocalOrderChild
  score: number
  /** Absent before anything was written. */
  text?: string
  pictures: readonly string[]
}

export interface ReviewForm {
  isAnonymous: boolean
  scores: number[]
  text: string
  pictures: readonly string[]
  goods: GoodsReview[]
}

export const startReview = (order: LocalOrder, { ask, goodsStars }: Pick<ReviewKind, 'ask' | 'goodsStars'>): ReviewForm => ({
  isAnonymous: false,
  scores: ask(order).scores.map(() => 5),
  text: '',
  pictures: [],
  goods: order.orderChildList.map((line) => ({ line, score: goodsStars, pictures: [] })),
})

export const addTag = (text: string, tag: string) => (text ? `${text},${tag}` : tag)

export const toShopReview = (order: LocalOrder, { isAnonymous, text, pictures }: ReviewForm) => ({
  isAnonymous: isAnonymous ? (1 as const) : (0 as const),
  orderItemId: order.id,
  pics: pictures.join(','),
  content: text,
})

/** Goods about which nothing was said are left out. */
export const toGoodsReviews = ({ goods }: ReviewForm) =>
  goods
    .filter(({ score, text }) => score > 0 || text)
    .map(({ line, score, text, pictures }) => ({ childId: line.id, satisfiedScore: score, skuContent: text, skuPics: pictures.join(',') }))
