/** The review of an order: the questions, the buyer's answers, and the fields that all areas send in the same way. */
import type { LocalOrder, LocalOrderChild } from '@/api/localOrders'
import type { ApiResponse, Id } from '@/core/request'

export interface ReviewQuestions {
  title: string
  /** The labels of the scores. The first one is the overall score. */
  scores: readonly string[]
  /** Phrases that a tap adds to the text about the shop. */
  tags: readonly string[]
  /** The label before the stars of each item. */
  goodsScore?: string
}

/** What differs between the reviews of takeout and of life services. */
export interface ReviewKind {
  getOrder: (id: Id) => Promise<ApiResponse<LocalOrder>>
  ask: (order: LocalOrder) => ReviewQuestions
  /** The stars that goods start with. 0 leaves them unrated. */
  goodsStars: number
  send: (order: LocalOrder, form: ReviewForm) => Promise<ApiResponse>
  /** The page with the orders, which opens after the review. */
  orderList: string
  /** Asked before an unfinished review is discarded. */
  leaveQuestion: string
}

export interface GoodsReview {
  line: LocalOrderChild
  score: number
  /** Undefined until something is written. */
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

/** Leaves out goods that have neither a score nor a text nor pictures. */
export const toGoodsReviews = ({ goods }: ReviewForm) =>
  goods
    .filter(({ score, text, pictures }) => score > 0 || text || pictures.length)
    .map(({ line, score, text, pictures }) => ({ childId: line.id, satisfiedScore: score, skuContent: text, skuPics: pictures.join(',') }))
