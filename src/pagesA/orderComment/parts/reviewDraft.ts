/** The reviews of an order while they are being written. */
import type { NewComments } from '@/api/reviews'
import type { OrderLine } from '@/components/orders/orderRecord'

export interface ReviewDraft {
  line: OrderLine
  /** Stars from 1 to 5; 0 until they are given. */
  describeScore: number
  logisticsScore: number
  businessScore: number
  content: string
  /** Addresses of what has been uploaded. */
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

/** Goods that were sent back, or that have a review already, are left out: the server takes all reviews of an order or none. */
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
