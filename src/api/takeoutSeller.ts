/** The console of takeout merchants: categories, goods, delivery fees and reviews. */
import { takeoutSellerRequest, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { Sku } from './goods'
import type { AuditState } from './shops'
import { path, type Amount, type Paging } from './values'

export interface TakeoutSellerCategory {
  shopCategoryId: Id
  storeId: Id
  parentId: Id
  shopCategoryName: string
  sort: number
  status: number
}

/** Renames and sorts a category, or deletes it. */
export type TakeoutSellerCategoryChange =
  | (Omit<TakeoutSellerCategory, 'shopCategoryName'> & { newShopCategoryName: string; oldShopCategoryName: string })
  | { shopCategoryId: Id; parentId: Id; isDel: 1 }

/** The fee for a band of distances (metres) and weights. */
export interface DeliveryRule {
  storeDeliveryId?: Id
  distanceMin: Amount
  distanceMax: Amount
  weightMin: Amount
  weightMax: Amount
  deliveryFee: Amount
  /** 1 deletes the rule when the template is saved. */
  isDel?: 1
}

export interface DeliveryTemplate {
  /** Absent in a new template. */
  id?: Id
  name: string
  /** Kilometres. */
  distanceMax: Amount
  storeDeliveryRulesList: DeliveryRule[]
  /** 1 deletes the template. */
  isDel?: 1
}

/** The goods editors fill in the other fields. */
export interface TakeoutSellerProd {
  prodId?: Id
  shopCategoryIds: string
  storeDeliveryId?: Id
  status: number
  isDel?: 1
  skuList: (Partial<Sku> & { skuId?: Id })[]
  /** The rows of the description, in replies. */
  qmProdDetailsDescriptionList?: unknown[]
  [field: string]: unknown
}

/** A user's application for a takeout or life-services store, and the store that came of it. */
export interface StoreRecord {
  id: Id
  isAuditing: AuditState
  businessName: string
  businessType?: string
  logoPic?: string
  /** Why the application was refused. */
  reason?: string
  [field: string]: unknown
}

/** A customer's review with its follow-up. */
export interface TakeoutSellerComment {
  prodCommId: Id
  [field: string]: unknown
}

export const listTakeoutSellerCategories = (filter: Paging & { status: number; sortType?: 'up' }) =>
  takeoutSellerRequest<ApiRows<TakeoutSellerCategory>>({
    url: '/wmstore/takeout/shopProdCategory/list',
    data: filter,
  })

export const updateTakeoutSellerCategory = (change: TakeoutSellerCategoryChange) =>
  takeoutSellerRequest<ApiResponse>({
    url: '/wmstore/takeout/shopProdCategory/update',
    method: 'POST',
    data: change,
  })

export const getTakeoutSellerCategory = (shopCategoryIds: Id) =>
  takeoutSellerRequest<ApiResponse<TakeoutSellerCategory>>({
    url: path`/wmstore/takeout/shopProdCategory/${shopCategoryIds}`,
  })

/** Saves the whole template. */
export const saveTakeoutSellerDeliveryTemplate = (template: DeliveryTemplate) =>
  takeoutSellerRequest<ApiResponse>({
    url: '/wmstore/takeout/storeDelivery/addOrUpdate',
    method: 'POST',
    data: template,
  })

/** The reply is the bare template. */
export const getTakeoutSellerDeliveryTemplate = (id: Id) =>
  takeoutSellerRequest<DeliveryTemplate>({ url: path`/wmstore/takeout/storeDelivery/${id}` })

export const listTakeoutSellerProds = (filter: Paging & { status?: Id; shopCategoryIds?: Id }) =>
  takeoutSellerRequest<ApiRows<TakeoutSellerProd>>({ url: '/wmstore/takeout/prod/list', data: filter })

export const addTakeoutSellerProd = (goods: TakeoutSellerProd) =>
  takeoutSellerRequest<ApiResponse>({ url: '/wmstore/takeout/prod', method: 'POST', data: goods })

export const updateTakeoutSellerProd = (goods: TakeoutSellerProd) =>
  takeoutSellerRequest<ApiResponse>({ url: '/wmstore/takeout/prod', method: 'PUT', data: goods })

export const getTakeoutSellerProd = (prodId: Id) =>
  takeoutSellerRequest<ApiResponse<TakeoutSellerProd>>({ url: path`/wmstore/takeout/prod/${prodId}` })

export interface TakeoutSellerCommentFilter extends Paging {
  type: Id
  isNew: '1'
}

export const listTakeoutSellerComments = (filter: TakeoutSellerCommentFilter) =>
  takeoutSellerRequest<ApiRows<TakeoutSellerComment>>({ url: '/wmstore/takeout/comm/list', params: filter })

/** Reviews with a follow-up, type 2. */
export const listTakeoutSellerAppendComments = (filter: TakeoutSellerCommentFilter) =>
  takeoutSellerRequest<ApiRows<TakeoutSellerComment>>({ url: '/wmstore/takeout/comm/appendList', params: filter })

/** The last row is the current one. */
export const listMyTakeoutStores = (owner: { userId: Id }) =>
  takeoutSellerRequest<ApiRows<StoreRecord>>({ url: '/wmstore/takeout/business/list', data: owner })

/** What a seller console gets for the user's token. */
export interface ConsoleLogin {
  access_token: string
  QmBusiness: StoreRecord
}

export const loginTakeoutSeller = (login: { token: string }) =>
  takeoutSellerRequest<ApiResponse<ConsoleLogin>>({ url: '/wmstore/takeout/login', method: 'POST', data: login })
