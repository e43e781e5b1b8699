/** Goods management for sellers. Mall stores and cloud-warehouse stores have separate endpoints and tokens. */
import { storeRequest, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { joinIds, path, type Amount, type Code, type Flag, type Paging } from './values'

/** 0 off the shelf, 1 on sale, 2 refused by the review, 3 in review, 4 taken down for a violation. */
export type GoodsShelfStatus = 0 | 1 | 2 | 3 | 4

/** A SKU as the seller edits it. Typed numbers may be sent and received as text. */
export interface SellerSku {
  /** Empty until the goods are saved. */
  skuId: Id
  /** One "specification id:value id;" per specification, in ascending order of their ids. */
  properties: string
  skuName: string
  prodName?: string
  price: Amount
  livePrice?: Amount
  livePriceDistribute?: Amount
  /** The stock, and the stock before the seller changed it. */
  actualStocks: Amount
  stocks: Amount
  changeNum?: Amount
  earlyWarningNum: Amount
  weight?: Amount
  volume?: Amount
  partyCode?: string
  pic?: string
  sort?: number
}

/** A product as the seller edits it. It is always sent back in full. */
export interface SellerGoods {
  /** Absent until the product is saved. */
  prodId?: Id
  prodName: string
  categoryId: Id
  /** The category's path from the top level down, joined with ">". */
  categoryName: string
  pic: string
  /** Picture and video URLs, separated by commas. */
  imgs: string
  /** HTML. */
  content: string
  skuList: SellerSku[]
  skuIndexList?: SellerSku[]
  /** The address from which the goods are sent. */
  address?: string
  deliveryAddress?: string
  storeName?: string
  deliveryCompany?: string
  contactPerson?: string
  contactNumber?: string
  provinceId?: Id
  cityId?: Id
  areaId?: Id
  lon?: Amount
  lat?: Amount
  price: Amount
  oriPrice?: Amount
  totalStocks: Amount
  /** Percent. */
  commissionRatio?: Amount | null
  liveRatio?: Amount | null
  /** Ids of service promises, separated by commas. */
  merchantServices?: string
  /** 1 the seller pays the freight, 2 the buyer pays according to the template. */
  freightConfig?: Code<1 | 2>
  deliveryTemplateId?: Id
  shopName?: string
  status: GoodsShelfStatus
  /** Why the review refused the product. */
  reason?: string
  isInvoice?: number
  isRecommend?: number
  /** 1 for goods of a mall store, 2 for goods of a warehouse store. */
  prodType?: number
  publishType?: number
  stockConfig?: number
  /** Stock of each SKU when the product was loaded, so that units sold during the edit stay deducted. */
  stocksWhenRead?: Record<string, number>
}

export interface SellerGoodsRow extends Pick<SellerGoods, 'prodName' | 'pic' | 'price' | 'status'> {
  id: Id
  prodId: Id
  totalStocks: number
  createTime: string
}

export interface SellerGoodsFilter extends Paging {
  prodName?: string
  /** 1 on sale, 2 off the shelf, 4 refused. */
  prodStatus: '1' | '2' | '4'
}

export interface SellerCategory {
  categoryId: Id
  categoryName: string
  parentId: Id
}

/**
 * A category that the store often uses. `categoryIds` and `categoryNames` hold its path from the top level down, joined with ">".
 */
export interface CommonCategory {
  id: Id
  categoryIds: string
  categoryNames: string
}

export interface ProdPropValue {
  /** Absent until the value is saved. */
  valueId?: Id
  propValue: string
  pic: string
  sort: Amount
}

/** A specification in the store's catalogue. */
export interface ProdProp {
  propId: Id
  propName: string
  sort: Amount
  propType: number
  /** 1 for colours. */
  isColor: Flag
  rule?: Id | null
  shopId: Id
  remarkName: string
  parentCategoryId: string
  prodCategoryIds: string
  prodPropValueList: ProdPropValue[]
  /** The values as one text. */
  propValues?: string
}

export interface MerchantService {
  id: Id
  serveName: string
  /** Description of the service. */
  remark: string
}

type Store = '/store' | '/warehousestore'

const prods = (store: Store) => (filter: SellerGoodsFilter) =>
  storeRequest<ApiResponse & { list: SellerGoodsRow[]; total: number }>({ url: store + '/goods/prod/list', params: filter })

const prod = (store: Store) => (prodId: Id) => storeRequest<ApiResponse<SellerGoods>>({ url: store + path`/goods/prod/${prodId}` })

const addProd = (store: Store) => (goods: SellerGoods) =>
  storeRequest<ApiResponse>({ url: store + '/goods/prod', method: 'POST', data: goods })

const updateProd = (store: Store) => (goods: SellerGoods) =>
  storeRequest<ApiResponse>({ url: store + '/goods/prod', method: 'PUT', data: goods })

const updateProdStatus = (store: Store) => (prodId: Id, params: { status: 0 | 3 }) =>
  storeRequest<ApiResponse>({ url: store + path`/goods/prod/updateStatus/${prodId}`, method: 'PUT', params })

const delProd = (store: Store) => (prodId: Id) => storeRequest<ApiResponse>({ url: store + path`/goods/prod/${prodId}`, method: 'POST' })

const categories = (store: Store) => () => storeRequest<ApiRows<SellerCategory>>({ url: store + '/goods/category/categoryList' })

const childCategories = (store: Store) => (parentId: Id) =>
  storeRequest<ApiRows<SellerCategory>>({ url: store + '/goods/category/childCategoryList', params: { parentId } })

const commonCategories = (store: Store) => (storeId: Id) =>
  storeRequest<ApiRows<CommonCategory>>({ url: store + '/store/storeCategory/list', params: { storeId } })

const merchantServices = (store: Store) => () => storeRequest<ApiRows<MerchantService>>({ url: store + '/store/merchantServices/list' })

const props = (store: Store) => () => storeRequest<ApiRows<ProdProp>>({ url: store + '/goods/prodProp/list' })

const prop = (store: Store) => (propId: Id) => storeRequest<ApiResponse<ProdProp>>({ url: store + path`/goods/prodProp/${propId}` })

const addProp = (store: Store) => (prop: Omit<ProdProp, 'propId'>) =>
  storeRequest<ApiResponse>({ url: store + '/goods/prodProp', method: 'POST', data: prop })

const updateProp = (store: Store) => (prop: ProdProp) =>
  storeRequest<ApiResponse>({ url: store + '/goods/prodProp', method: 'PUT', data: prop })

const delProps = (store: Store) => (propIds: Id | readonly Id[]) =>
  storeRequest<ApiResponse>({ url: store + path`/goods/prodProp/${joinIds(propIds)}`, method: 'POST' })

const delPropValue = (store: Store) => (valueId: Id) =>
  storeRequest<ApiResponse>({ url: store + path`/goods/prodPropValue/${valueId}`, method: 'POST' })

export const listStoreProds = prods('/store')
export const getStoreProd = prod('/store')
export const addStoreProd = addProd('/store')
export const updateStoreProd = updateProd('/store')
/** `status` 0 takes goods off the shelf or out of review, 3 submits them for review. */
export const updateStoreProdStatus = updateProdStatus('/store')
export const delStoreProd = delProd('/store')
export const listStoreCategories = categories('/store')
export const listStoreChildCategories = childCategories('/store')
export const listStoreCommonCategories = commonCategories('/store')
export const listStoreMerchantServices = merchantServices('/store')
export const listStoreProdProps = props('/store')
export const getStoreProdProp = prop('/store')
export const addStoreProdProp = addProp('/store')
export const updateStoreProdProp = updateProp('/store')
export const delStoreProdProps = delProps('/store')
export const delStoreProdPropValue = delPropValue('/store')

/** The highest commission that a category allows, in percent. */
export const getStoreMaxCommission = (params: { categoryId: Id }) =>
  storeRequest<ApiResponse<number>>({ url: '/store/goods/prod/maxCommission', params })

export const listWarehouseStoreProds = prods('/warehousestore')
export const getWarehouseStoreProd = prod('/warehousestore')
export const addWarehouseStoreProd = addProd('/warehousestore')
export const updateWarehouseStoreProd = updateProd('/warehousestore')
export const updateWarehouseStoreProdStatus = updateProdStatus('/warehousestore')
export const delWarehouseStoreProd = delProd('/warehousestore')
export const listWarehouseStoreCategories = categories('/warehousestore')
export const listWarehouseStoreChildCategories = childCategories('/warehousestore')
export const listWarehouseStoreCommonCategories = commonCategories('/warehousestore')
export const listWarehouseStoreMerchantServices = merchantServices('/warehousestore')
export const listWarehouseStoreProdProps = props('/warehousestore')
export const getWarehouseStoreProdProp = prop('/warehousestore')
export const addWarehouseStoreProdProp = addProp('/warehousestore')
export const updateWarehouseStoreProdProp = updateProp('/warehousestore')
export const delWarehouseStoreProdProps = delProps('/warehousestore')
export const delWarehouseStoreProdPropValue = delPropValue('/warehousestore')
