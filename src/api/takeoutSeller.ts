/** The console of takeout merchants: application and login, the shop's settings, delivery fees and reviews. */
import { takeoutSellerRequest, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { bearer, getToken } from '@/core/tokens'
import type { AuditState, OwnerPapers } from './shops'
import { path, type Amount, type Flag, type Paging } from './values'

/** A user's application for a takeout or life-services store. Once approved, the store itself. */
export interface StoreRecord extends Partial<OwnerPapers> {
  id: Id
  isAuditing: AuditState
  businessName: string
  businessType?: string
  logoPic?: string
  /** Why the application was refused. */
  reason?: string
  [field: string]: unknown
}

/** Fields with pictures hold their URLs, separated by commas. */
export interface TakeoutStoreApplication extends OwnerPapers {
  businessName: string
  /** 1 for food, 2 for a pharmacy. */
  businessType: number | string
  /** The region. */
  licenseCAddress: string
  address: string
  latitude: Amount
  longitude: Amount
  licenseImageId: string
  foodLicense: string
  licenseBusinessScope: string
  userId?: Id
}

export interface TakeoutStore extends StoreRecord {
  licenseCAddress?: string
  address?: string
  latitude?: Amount
  longitude?: Amount
  /** Minimum order value. */
  moq?: Amount
  /** Id of the delivery fee template. */
  delivertyId?: Id
  background?: string
  /** Picture URLs, separated by commas. */
  licenseImageId?: string
  foodLicense?: string
}

/** Applicants have no seller token yet, so these requests carry the user's own token. */
const asApplicant = () => ({ headers: { isToken: false }, header: bearer(getToken()) })

/** The last row is the current store. */
export const listMyTakeoutStores = (owner: { userId: Id }) =>
  takeoutSellerRequest<ApiRows<TakeoutStore>>({ url: '/wmstore/takeout/business/list', data: owner, ...asApplicant() })

export const submitTakeoutStoreApplication = (application: TakeoutStoreApplication) =>
  takeoutSellerRequest<ApiResponse>({ url: '/wmstore/takeout/business', method: 'POST', data: application, ...asApplicant() })

/** A seller console's reply to a login with the user's token. */
export interface ConsoleLogin {
  access_token: string
  QmBusiness: StoreRecord
}

export const loginTakeoutSeller = (login: { token: string }) =>
  takeoutSellerRequest<ApiResponse<ConsoleLogin>>({ url: '/wmstore/takeout/login', method: 'POST', data: login })

export const getTakeoutSellerStore = (id: Id) =>
  takeoutSellerRequest<ApiResponse<TakeoutStore>>({ url: path`/wmstore/takeout/business/${id}` })

/** Saves the whole record. */
export const updateTakeoutSellerStore = (store: TakeoutStore) =>
  takeoutSellerRequest<ApiResponse>({ url: '/wmstore/takeout/business', method: 'PUT', data: store })

// Delivery fees.

/** The delivery fee for a range of distances (metres) and weights (kilogrammes). */
export interface DeliveryRule {
  /** Absent for a new rule. */
  id?: Id
  storeDeliveryId?: Id | null
  distanceMin: Amount | null
  distanceMax: Amount | null
  weightMin: Amount | null
  weightMax: Amount | null
  deliveryFee: Amount | null
  /** 1 deletes the rule when the template is saved. */
  isDel?: 1
}

export interface DeliveryTemplate {
  /** Absent for a new template. */
  id?: Id
  name: string
  /** Maximum delivery distance in kilometres. */
  distanceMax: Amount
  /** 1 for the default template. */
  isUse?: Flag
  storeDeliveryRulesList: DeliveryRule[]
  /** 1 deletes the template. */
  isDel?: 1
}

export const listTakeoutSellerDeliveryTemplates = (paging: Paging) =>
  takeoutSellerRequest<ApiRows<DeliveryTemplate>>({ url: '/wmstore/takeout/storeDelivery/list', data: paging })

/** The reply is the template itself, without a `code`. */
export const getTakeoutSellerDeliveryTemplate = (id: Id) =>
  takeoutSellerRequest<DeliveryTemplate>({ url: path`/wmstore/takeout/storeDelivery/${id}` })

/** Saves the whole template. */
export const saveTakeoutSellerDeliveryTemplate = (template: DeliveryTemplate) =>
  takeoutSellerRequest<ApiResponse>({ url: '/wmstore/takeout/storeDelivery/addOrUpdate', method: 'POST', data: template })

export const setTakeoutSellerDeliveryTemplateUse = (template: { id: Id; isUse: 0 | 1 }) =>
  takeoutSellerRequest<ApiResponse>({ url: '/wmstore/takeout/storeDelivery/isUse', method: 'POST', data: template })

// Reviews.

/** A customer's review with its follow-up. */
export interface TakeoutSellerComment {
  prodCommId: Id
  /** Absent if the review is anonymous. */
  userIndex?: { avatar: string; userName: string }
  isAnonymous?: Flag
  totalScore: number
  createTime: string
  content: string
  /** Picture URLs, separated by commas. */
  pics?: string
  /** A separate text about the goods. */
  skuContent?: string
  skuPics?: string | string[]
  replyContent?: string
  /** Only the first entry is used. */
  prodCommAppendList?: { id: Id; createTime: string; content: string; pics?: string; replyContent?: string }[]
}

/** `type`: 0 all, 1 with pictures, 2 with a follow-up, 3 good, 4 medium, 5 bad. */
export interface TakeoutSellerCommentFilter extends Paging {
  type: Id
  isNew: '1'
}

/** Number of reviews for each `type` from 1 to 5. */
export interface TakeoutSellerCommentStats {
  pic: number
  appendComm: number
  niceComm: number
  comm: number
  badComm: number
}

export const listTakeoutSellerComments = (filter: TakeoutSellerCommentFilter) =>
  takeoutSellerRequest<ApiRows<TakeoutSellerComment>>({ url: '/wmstore/takeout/comm/list', params: filter })

/** Reviews with a follow-up, type 2. */
export const listTakeoutSellerAppendComments = (filter: TakeoutSellerCommentFilter) =>
  takeoutSellerRequest<ApiRows<TakeoutSellerComment>>({ url: '/wmstore/takeout/comm/appendList', params: filter })

export const getTakeoutSellerCommentStats = () =>
  takeoutSellerRequest<ApiResponse<TakeoutSellerCommentStats>>({ url: '/wmstore/takeout/comm/commStatistics' })

export const replyTakeoutSellerComment = (reply: { prodCommId: Id; replyContent: string }) =>
  takeoutSellerRequest<ApiResponse>({ url: '/wmstore/takeout/comm/reply', method: 'POST', data: reply })

/** `id` is the follow-up's id. */
export const replyTakeoutSellerAppendComment = (reply: { id: Id; prodCommId: Id; replyContent: string }) =>
  takeoutSellerRequest<ApiResponse>({ url: '/wmstore/takeout/comm/appendReply', method: 'POST', data: reply })
