/** The catalogue of a life-services shop: its categories and services. */
import { lifeStoreRequest, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { MerchantService, ProdProp, SellerSku } from './storeGoods'
import type { ProdDetailRow, SellerCategory, SellerCategoryChange } from './takeoutSellerGoods'
import { path, type Amount, type Code, type Paging } from './values'

export const listLifeStoreShopCategories = (filter: Paging & { status: number; sortType?: 'up' }) =>
  lifeStoreRequest<ApiRows<SellerCategory>>({ url: '/city-store/shopProdCategory/list', data: filter })

export const addLifeStoreShopCategory = (category: { shopCategoryName: string; sort: number }) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/shopProdCategory/add', method: 'POST', data: category })

/** Changes a category, or deletes it if `isDel` is set. */
export const updateLifeStoreShopCategory = (change: SellerCategoryChange) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/shopProdCategory/update', method: 'POST', data: change })

export const getLifeStoreShopCategory = (shopCategoryId: Id) =>
  lifeStoreRequest<ApiResponse<SellerCategory>>({ url: path`/city-store/shopProdCategory/${shopCategoryId}` })

/** The platform's categories. */
export const listLifeStoreProdCategories = (paging: Paging) =>
  lifeStoreRequest<ApiRows<{ categoryId: Id; categoryName: string }>>({ url: '/city-store/prodCategory/list', data: paging })

/** The single SKU of a service. For a new service, most of its fields are still empty. */
export type LifeStoreSku = { [Field in keyof SellerSku]?: SellerSku[Field] | null } & {
  prodId?: Id
  oriPrice?: Amount | null
  skuNum?: Amount | null
}

/** A service as the goods editor handles it. The editor adds further fields, and sends typed numbers as text. */
export interface LifeStoreProduct {
  /** Absent until the service is saved. */
  prodId?: Id
  prodName: string
  pic: string
  /** Picture URLs, separated by commas. */
  imgs: string
  categoryId: Id
  /** A single id, despite the name. */
  shopCategoryIds: Id
  serviceType: Code<1 | 2> | null
  price: Amount | null
  oriPrice?: Amount | null
  totalStocks: Amount | null
  /** Number of days for which a ticket is valid. */
  validDay: Amount | null
  storeAppointmentId: Id
  /** Number of employees that the service needs. */
  employeeNum: Amount
  /** Ids of the merchant services, separated by commas. */
  prodGuarantee: string
  /** HTML of the pictures. */
  brief: string
  /** 0 off the shelf, 1 on sale, 2 refused, 3 under review. */
  status: number
  /** Why the service was refused. */
  reason?: string
  createTime?: string
  skuList: LifeStoreSku[]
  qmProdDetailsDescriptionList: ProdDetailRow[]
  buyDescriptionDTOList: { title: string; description: string }[]
  /** The server writes this field and those below, for customers. `content` usually arrives as JSON text. */
  content?: string | { title: string; description: string }[]
  onlineReservation?: string | null
  availableUseTime?: string
  reservationRules?: string
  refundPolicy?: string
  suitableStores?: { businessName: string; address: string }[]
  merchantServices?: Pick<MerchantService, 'serveName' | 'remark'>[]
  [field: string]: unknown
}

/** `status` 0 also returns services under review. */
export const listLifeStoreProducts = (filter: Paging & { status: Id; shopCategoryIds?: Id; prodName?: string }) =>
  lifeStoreRequest<ApiRows<LifeStoreProduct>>({ url: '/city-store/prod/list', data: filter })

export const getLifeStoreProduct = (prodId: Id) =>
  lifeStoreRequest<ApiResponse<LifeStoreProduct>>({ url: path`/city-store/prod/${prodId}` })

export const addLifeStoreProduct = (service: LifeStoreProduct) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/prod', method: 'POST', data: service })

/** Saves a service, which then has to pass a review. With `status` 0, takes it off the shelf instead. */
export const updateLifeStoreProduct = (service: LifeStoreProduct) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/prod', method: 'PUT', data: service })

/** Services on sale can't be deleted. */
export const deleteLifeStoreProduct = (prodId: Id) =>
  lifeStoreRequest<ApiResponse>({ url: path`/city-store/prod/${prodId}`, method: 'POST' })

/** The service promises that a merchant can choose from. */
export const listLifeStoreMerchantServices = () =>
  lifeStoreRequest<ApiResponse<MerchantService[]>>({ url: '/city-store/business/merchantServices' })

export const listLifeStoreProdProps = () => lifeStoreRequest<ApiRows<ProdProp>>({ url: '/city-store/prodProp/list' })

export const addLifeStoreProdProp = (prop: Pick<ProdProp, 'propName' | 'shopId' | 'isColor' | 'remarkName' | 'prodPropValueList'>) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/prodProp', method: 'POST', data: prop })

export const listLifeStoreProdDetailsDescriptions = (service: { prodId: Id }) =>
  lifeStoreRequest<ApiRows<ProdDetailRow>>({ url: '/city-store/ProdDetailsDescription/list', data: service })

/** Saves only the description rows of a service. */
export const saveLifeStoreProdDetailsDescriptions = (details: { list: ProdDetailRow[] }) =>
  lifeStoreRequest<ApiResponse>({ url: '/city-store/ProdDetailsDescription/addOrUpdate', method: 'POST', data: details })
