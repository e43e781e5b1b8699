/** The reviews of an order while they are being written. */
import type { NewComments } from '@/api/reviews'
import type { OrderLine } from '@/components/orders/orderRecord'

export interface ReviewDraft {
  line: OrderLine
  /** 1 to 5 stars, or 0 before they are chosen. */
  describeScore: number
  logisticsScore: number
  businessScore: number
  content: string
  /** The URLs of uploaded pictures. */
  imageList: readonly string[]
  video: string
}

export const startReview = (line: OrderLine): ReviewDraft => ({
  line,
  describeScore: 0,
  logisticsScore: 0,
  businessScore: 0,
  content: '',
  imageList: [],
  video: '',
})

/** Leaves out returned goods and those with a review, because the server takes all reviews of an order or none. */
export const canReview = ({ orderStatus, isComment }: OrderLine) =>
  Number(isComment) !== 1 && ![1, 2, 4, 5, 6, 7].includes(Number(orderStatus))

export const isRated = ({ describeScore, logisticsScore, businessScore }: ReviewDraft) =>
  describeScore > 0 && logisticsScore > 0 && businessScore > 0

export const toComments = (drafts: readonly ReviewDraft[], isAnonymous: boolean): NewComments => ({
  isAnonymous: isAnonymous ? 1 : 0,
  list: drafts.map(({ line, content, imageList, video, describeScore, logisticsScore, businessScore }) => ({
    orderItemId: line.id,
    content: content.trim() || undefined,
    describeScore,
    logisticsScore,
    businessScore,
    pics: imageList.join(','),
    video: video || undefined,
  })),
})
