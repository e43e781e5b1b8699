/** Types that takeout and the life services share: local shops, their reviews and help. */
import type { Id } from '@/core/request'
import type { UserAddress } from './addresses'
import type { Coupon } from './coupons'
import type { Amount, SortOrder } from './values'

/** "1" a restaurant, "2" a pharmacy, whose orders need prescription data. */
export type TakeoutBusinessType = '1' | '2'

export type ShopDiscount = Pick<Coupon, 'fullUsable' | 'value'>

/** The customer's position, and the sort order and filters for nearby shops. */
export interface NearbyFilter {
  longitude: Amount
  latitude: Amount
  address?: string
  /** Maximum distance: "5km". */
  dis: string
  keywords?: string
  /** Only one sort order at a time. */
  priceSort?: SortOrder
  soldNum?: SortOrder
  disSort?: SortOrder
  /** Minimum and maximum average spend. */
  avg?: number[] | string
  /** Types of delivery. At most one is 1. */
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
  /** "1" for prescription medicine. */
  medicineType?: string
}

export interface NearbyShop {
  businessId: Id
  businessName: string
  businessPic: string
  businessScore: number
  monthSalesCount: number
  /** Display text. */
  distance: string
  prods: NearbyGoods[]
}

export interface MenuCategory<Goods> {
  id: Id
  name: string
  data: Goods[]
}

/** A takeout or life-services shop. */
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
  /** Pictures of the licence, the shop front and the interior. */
  cert?: string
  imgFront?: string
  imgLobby?: string
  /** Whether the user follows the shop. */
  favor: boolean | number
}

/** A shop that the user has visited in the app. Visits with the same `timeString` share one heading. */
export interface ShopVisit {
  /** Id of the visit, whereas `id` is the shop's. */
  logId: Id
  timeString: string
  favor: boolean | number
}

export interface LocalCommentStats {
  count: number
  isPicNum: number
}

/** The user's addresses inside (`Y`) and outside (`N`) the shops' delivery range. */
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
  /** Picture URLs, separated by commas. */
  pic: string
}

/** A customer's review of one product of an order. */
export interface NewGoodsReview {
  /** Id of the order line. */
  childId: Id
  /** Stars; 0 if the customer only wrote a text. */
  satisfiedScore: number
  skuContent?: string
  /** Picture URLs, separated by commas. */
  skuPics: string
}

/** A customer's follow-up to a review. */
export interface NewFollowUp {
  prodCommId: Id
  content: string
  /** Picture URLs, separated by commas. */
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
  /** The first entry holds the answer. */
  qmConsultQuestionInfos?: { id: Id; info: string }[]
}

export interface FaqRating {
  questionId: Id
  /** 1 solved, 2 not solved. */
  comm: 1 | 2
}

export interface HelpFeedback {
  feedbackId: Id
  feedbackTypeId: Id
  phone: string
  info: string
  /** Picture URLs, separated by commas. */
  pic: string
}
