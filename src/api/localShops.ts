/** Records that takeout and the life services share: shops that sell on the spot, and what their customers say. */
import type { Id } from '@/core/request'
import type { UserAddress } from './addresses'
import type { Coupon } from './coupons'
import type { Amount, SortOrder } from './values'

/** "1" a restaurant, "2" a pharmacy, whose orders need prescription data. */
export type TakeoutBusinessType = '1' | '2'

export type ShopDiscount = Pick<Coupon, 'fullUsable' | 'value'>

/** Where the customer is, and what the nearby shops are sorted and filtered by. */
export interface NearbyFilter {
  longitude: Amount
  latitude: Amount
  address?: string
  /** The radius: "5km". */
  dis: string
  keywords?: string
  /** One sort at a time. */
  priceSort?: SortOrder
  soldNum?: SortOrder
  disSort?: SortOrder
  /** The lowest and the highest average spend. */
  avg?: number[] | string
  /** The kinds of delivery; at most one is 1. */
  trans1?: 0 | 1
  trans2?: 0 | 1
  trans3?: 0 | 1
  categoryId?: Id
}

export interface NearbyGoods {
  id: Id
  prodName: string
  pic: string
  price: Amount
  oriPrice?: Amount
  soldNum?: number
  /** "1" needs a prescription. */
  medicineType?: string
}

export interface NearbyShop {
  businessId: Id
  businessName: string
  businessPic: string
  businessScore: number
  monthSalesCount: number
  /** As it is shown. */
  distance: string
  prods: NearbyGoods[]
}

export interface MenuCategory<Goods> {
  id: Id
  name: string
  data: Goods[]
}

/** A shop that sells on the spot, of takeout or of the life services. */
export interface LocalShop {
  id: Id
  businessName: string
  businessPic: string
  background?: string
  businessType: TakeoutBusinessType
  score: number
  flavorScore: number
  packageScore: number
  monthSalesCount: number
  dis: string | number
  address: string
  longitude: Amount
  latitude: Amount
  phone: string
  workTime: string
  /** Pictures of the licence, the front and the inside. */
  cert?: string
  imgFront?: string
  imgLobby?: string
  /** Whether the user follows the shop. */
  favor: boolean | number
}

/** A shop that the user has looked at. Visits with one `timeString` stand under one heading. */
export interface ShopVisit {
  /** The visit itself; `id` is the shop. */
  logId: Id
  timeString: string
  favor: boolean | number
}

export interface LocalCommentStats {
  count: number
  isPicNum: number
}

/** The user's addresses inside and outside the shops' range. */
export interface RangeAddresses {
  Y: UserAddress[]
  N: UserAddress[]
}

export interface ShopPlace {
  id: Id
  longitude?: Amount
  latitude?: Amount
}

export interface CommentReport {
  reason: string
  /** The `prodCommId` of the comment. */
  commId: Id
  intro: string
}

export interface ShopReport {
  businessId: Id
  reason: string
  /** Whether the reporter has bought from the shop. */
  orderStatus?: 0 | 1
  phone: string
  intro: string
  /** Addresses joined with ",". */
  pic: string
}

/** What a customer says about one of the goods of an order. */
export interface NewGoodsReview {
  /** The line of the order. */
  childId: Id
  /** Stars; 0 where only a text was given. */
  satisfiedScore: number
  skuContent?: string
  /** Addresses joined with ",". */
  skuPics: string
}

/** What a customer adds to a review. */
export interface NewFollowUp {
  prodCommId: Id
  content: string
  /** Addresses joined with ",". */
  pics: string
  isAnonymous: 0 | 1
}

export interface HelpTopic {
  id: Id
  name: string
  pic: string
}

export interface HelpQuestion {
  id: Id
  name: string
  /** The first holds the answer. */
  qmConsultQuestionInfos?: { id: Id; info: string }[]
}

export interface FaqVerdict {
  questionId: Id
  /** 1 solved, 2 not solved. */
  comm: 1 | 2
}

export interface HelpFeedback {
  feedbackId: Id
  feedbackTypeId: Id
  phone: string
  info: string
  /** Addresses joined with ",". */
  pic: string
}
