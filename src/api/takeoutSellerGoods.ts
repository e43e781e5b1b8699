/** The catalogue of a takeout shop: its categories, goods and specifications. */
import { takeoutSellerRequest, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { ProdProp, SellerSku } from './storeGoods'
import { joinIds, path, type Amount, type Flag, type Paging } from './values'

/** A category of the shop's menu, or a request to change one. */
export interface SellerCategory {
  shopCategoryId: Id
  storeId: Id
  parentId: Id
  shopCategoryName: string
  sort: number
  /** 1 under review, 3 refused, 4 in use. */
  status: number
  oldShopCategoryName?: string
  newShopCategoryName?: string
  /** Why the request was refused. */
  reason?: string
}

/** Renames or reorders a category, or deletes it. */
export type SellerCategoryChange =
  | (Pick<SellerCategory, 'shopCategoryId' | 'storeId' | 'parentId' | 'sort' | 'status'> & {
      newShopCategoryName: string
      oldShopCategoryName: string
    })
  | { shopCategoryId: Id; parentId: Id; isDel: 1 }

export const listTakeoutSellerCategories = (filter: Paging & { status: number; sortType?: 'up' }) =>
  takeoutSellerRequest<ApiRows<SellerCategory>>({ url: '/wmstore/takeout/shopProdCategory/list', data: filter })

export const addTakeoutSellerCategory = (category: { sort: number; shopCategoryName: string }) =>
  takeoutSellerRequest<ApiResponse>({ url: '/wmstore/takeout/shopProdCategory/add', method: 'POST', data: category })

export const updateTakeoutSellerCategory = (change: SellerCategoryChange) =>
  takeoutSellerRequest<ApiResponse>({ url: '/wmstore/takeout/shopProdCategory/update', method: 'POST', data: change })

export const getTakeoutSellerCategory = (shopCategoryId: Id) =>
  takeoutSellerRequest<ApiResponse<SellerCategory>>({
    url: path`/wmstore/takeout/shopProdCategory/${shopCategoryId}`,
  })

/** The platform's categories. */
export const listTakeoutSellerPlatformCategories = (paging: Paging) =>
  takeoutSellerRequest<ApiRows<{ categoryId: Id; categoryName: string }>>({
    url: '/wmstore/takeout/prodCategory/list',
    data: paging,
  })

/** A row of the description. */
export interface ProdDetailRow {
  title: string
  description: string
  prodId?: Id
  [field: string]: unknown
}

/** A product as the goods editor handles it. The editor adds further fields, and sends typed numbers as text. */
export interface TakeoutSellerProd {
  prodId?: Id
  prodName?: string
  /** A single id, despite the name. */
  shopCategoryIds: Id
  pic?: string
  /** Picture URLs, separated by commas. */
  imgs?: string
  price?: Amount | null
  totalStocks?: Amount | null
  packFee?: Amount
  offlineVerification?: Flag
  /** Id of the delivery fee template. */
  storeDeliveryId?: Id
  /** 0 off the shelf, 1 on sale, 2 refused, 3 under review. */
  status: number
  /** Why the product was refused. */
  reason?: string
  isDel?: 1
  createTime?: string
  /** "1" prescription medicine, "2" other medicine; absent for food. */
  medicineType?: string
  /** JSON text of the rows of a medicine's package insert. */
  content?: string
  skuList: Omit<SellerSku, 'livePrice' | 'changeNum'>[]
  qmProdDetailsDescriptionList?: ProdDetailRow[]
  [field: string]: unknown
}

/** `status` 0 also returns goods under review. */
export const listTakeoutSellerProds = (filter: Paging & { status?: Id; shopCategoryIds?: Id; prodName?: string }) =>
  takeoutSellerRequest<ApiRows<TakeoutSellerProd>>({ url: '/wmstore/takeout/prod/list', data: filter })

export const addTakeoutSellerProd = (goods: TakeoutSellerProd) =>
  takeoutSellerRequest<ApiResponse>({ url: '/wmstore/takeout/prod', method: 'POST', data: goods })

export const updateTakeoutSellerProd = (goods: TakeoutSellerProd) =>
  takeoutSellerRequest<ApiResponse>({ url: '/wmstore/takeout/prod', method: 'PUT', data: goods })

export const getTakeoutSellerProd = (prodId: Id) =>
  takeoutSellerRequest<ApiResponse<TakeoutSellerProd>>({ url: path`/wmstore/takeout/prod/${prodId}` })

export const listTakeoutSellerProdDetails = (goods: { prodId: Id }) =>
  takeoutSellerRequest<ApiRows<ProdDetailRow>>({ url: '/wmstore/takeout/ProdDetailsDescription/list', data: goods })

export const saveTakeoutSellerProdDetails = (details: { list: ProdDetailRow[] }) =>
  takeoutSellerRequest<ApiResponse>({
    url: '/wmstore/takeout/ProdDetailsDescription/addOrUpdate',
    method: 'POST',
    data: details,
  })

/** Specifications belong to the shop and are shared by all of its goods. */
export const listTakeoutSellerProdProps = (paging: Paging) =>
  takeoutSellerRequest<ApiRows<ProdProp>>({ url: '/wmstore/takeout/prodProp/list', data: paging })

export const getTakeoutSellerProdProp = (propId: Id) =>
  takeoutSellerRequest<ApiResponse<ProdProp>>({ url: path`/wmstore/takeout/prodProp/${propId}` })

export const addTakeoutSellerProdProp = (prop: Omit<ProdProp, 'propId'>) =>
  takeoutSellerRequest<ApiResponse>({ url: '/wmstore/takeout/prodProp', method: 'POST', data: prop })

/** Saves a specification, such as the size, with all of its values. */
export const updateTakeoutSellerProdProp = (prop: ProdProp) =>
  takeoutSellerRequest<ApiResponse>({ url: '/wmstore/takeout/prodProp', method: 'PUT', data: prop })

export const deleteTakeoutSellerProdProps = (ids: Id | readonly Id[]) =>
  takeoutSellerRequest<ApiResponse>({ url: path`/wmstore/takeout/prodProp/${joinIds(ids)}`, method: 'DELETE' })

export const deleteTakeoutSellerProdPropValue = (valueId: Id) =>
  takeoutSellerRequest<ApiResponse>({ url: path`/wmstore/takeout/prodPropValue/${valueId}`, method: 'DELETE' })
