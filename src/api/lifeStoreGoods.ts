/** The catalogue of a life-services shop: its categories and services. */
import { lifeStoreRequest, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { MerchantService, ProdProp, SellerSku } from './storeGoods'
import type { ProdDetailRow, SellerCategory, SellerCategoryChange } from './takeoutSellerGoods'
import { path, type Amount, type Code, type Paging } from './values'

export const listLifeStoreShopCategories = (filter: Paging & { status: number; sortType?: 'up' }) =>
  lifeStoreRequest<ApiRows<SellerCategory>>({ url: '/city-store/shopProdCategory/list', data: filter })

export const addLifeStoreShopCategory = (category: { shopCategoryName: string; sort: number }) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/shopProdCategory/add', method: 'POST', data: category })

/** Changes a category, or with `isDel` deletes it. */
export const updateLifeStoreShopCategory = (change: SellerCategoryChange) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/shopProdCategory/update', method: 'POST', data: change })

export const getLifeStoreShopCategory = (shopCategoryId: Id) =>
  lifeStoreRequest<ApiResponse<SellerCategory>>({ url: path`/city-store/shopProdCategory/${shopCategoryId}` })

/** The platform's categories. */
export const listLifeStoreProdCategories = (paging: Paging) =>
  lifeStoreRequest<ApiRows<{ categoryId: Id; categoryName: string }>>({ url: '/city-store/prodCategory/list', data: paging })

/** The one unit of a service. In new ones it is empty until they are saved. */
export type LifeStoreSku = { [Field in keyof SellerSku]?: SellerSku[Field] | null } & {
  prodId?: Id
  oriPrice?: Amount | null
  skuNum?: Amount | null
}

/** The goods editor fills in the other fields; what was typed travels as a text. */
export interface LifeStoreProduct {
  /** Absent until it is saved. */
  prodId?: Id
  prodName: string
  pic: string
  /** Addresses joined with ",". */
  imgs: string
  categoryId: Id
  /** One id, in spite of the name. */
  shopCategoryIds: Id
  serviceType: Code<1 | 2> | null
  price: Amount | null
  oriPrice?: Amount | null
  totalStocks: Amount | null
  /** How many days a ticket holds. */
  validDay: Amount | null
  storeAppointmentId: Id
  /** How many people come. */
  employeeNum: Amount
  /** Ids of the merchant services, joined with ",". */
  prodGuarantee: string
  /** HTML of the pictures. */
  brief: string
  /** 0 in the warehouse, 1 on sale, 2 refused, 3 under review. */
  status: number
  /** Why it was refused. */
  reason?: string
  createTime?: string
  skuList: LifeStoreSku[]
  qmProdDetailsDescriptionList: ProdDetailRow[]
  buyDescriptionDTOList: { title: string; description: string }[]
  /** What customers read: the server writes these. Rows of titles and explanations, mostly as JSON text. */
  content?: string | { title: string; description: string }[]
  onlineReservation?: string | null
  availableUseTime?: string
  reservationRules?: string
  refundPolicy?: string
  suitableStores?: { businessName: string; address: string }[]
  merchantServices?: Pick<MerchantService, 'serveName' | 'remark'>[]
  [field: string]: unknown
}

/** `status` 0 also brings what is under review. */
export const listLifeStoreProducts = (filter: Paging & { status: Id; shopCategoryIds?: Id; prodName?: string }) =>
  lifeStoreRequest<ApiRows<LifeStoreProduct>>({ url: '/city-store/prod/list', data: filter })

export const getLifeStoreProduct = (prodId: Id) =>
  lifeStoreRequest<ApiResponse<LifeStoreProduct>>({ url: path`/city-store/prod/${prodId}` })

export const addLifeStoreProduct = (service: LifeStoreProduct) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/prod', method: 'POST', data: service })

/** Every save is reviewed. With `status` 0 it takes a service off the shelf instead. */
export const updateLifeStoreProduct = (service: LifeStoreProduct) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/prod', method: 'PUT', data: service })

/** What is on sale cannot be deleted. */
export const deleteLifeStoreProduct = (prodId: Id) =>
  lifeStoreRequest<ApiResponse>({ url: path`/city-store/prod/${prodId}`, method: 'POST' })

/** The promises that services may carry. */
export const listLifeStoreMerchantServices = () =>
  lifeStoreRequest<ApiResponse<MerchantService[]>>({ url: '/city-store/business/merchantServices' })

export const listLifeStoreProdProps = () => lifeStoreRequest<ApiRows<ProdProp>>({ url: '/city-store/prodProp/list' })

export const addLifeStoreProdProp = (prop: Pick<ProdProp, 'propName' | 'shopId' | 'isColor' | 'remarkName' | 'prodPropValueList'>) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/prodProp', method: 'POST', data: prop })

export const listLifeStoreProdDetailsDescriptions = (service: { prodId: Id }) =>
  lifeStoreRequest<ApiRows<ProdDetailRow>>({ url: '/city-store/ProdDetailsDescription/list', data: service })

/** Saves the rows of a service at once, apart from its other fields. */
export const saveLifeStoreProdDetailsDescriptions = (details: { list: ProdDetailRow[] }) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/ProdDetailsDescription/addOrUpdate', method: 'POST', data: details })
