/** Shop windows: goods that a user or a live room recommends for a commission. */
import { request, type ApiResponse, type ApiRows, type Id, type NestedPage } from '@/core/request'
import type { ProductFilter } from './goods'
import { path, type Amount, type SortOrder } from './values'

/** Goods in a window. */
export interface ShowcaseEntry {
  id: Id
  prodId: Id
  prodName: string
  pic: string
  price: Amount
  /** The commission in per cent, and in yuan an order. */
  distribution: Amount
  earn: Amount
  monthSalesCount?: number
  positiveRating?: Amount
  soldNum?: number
  businessId: Id
  storeName?: string
  businessName?: string
  /** Whose window it is. */
  userId?: Id
}

export interface ShowcaseFilter {
  prodName?: string
  priceSort?: SortOrder
  soldNumSort?: SortOrder
  /** For the window of a live room. */
  isShowcase?: '1'
  liveId?: Id
  userId?: Id
}

/** The window of the user, or with a `liveId` of this live room. */
export interface ShowcaseAddition {
  data: { businessId: Id; prodId: Id }[]
  liveId?: Id
}

export interface ShowcaseBusiness {
  storePic: string
  storeName: string
  /** Scores: in all, and of the goods, the delivery and the service. */
  exp: Amount
  prodExp: Amount
  transExp: Amount
  servExp: Amount
  monthSaleNum: number
  /** The last 30 days of promotion. */
  corCount: number
  saleNum: number
  ratio: Amount
}

/** Totals, and one value a day. */
export interface PromoteStats {
  soldCount: number
  viewCount: number
  orderCount: number
  sold: Amount[]
  view: Amount[]
  order: Amount[]
}

export interface ShowcaseBalance {
  total: Amount
  unsettled: Amount
  expired: Amount
}

export const listMyShowcaseProducts = (filter: ShowcaseFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<ShowcaseEntry>>({
    url: path`/product/showcase/mine/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

export const addShowcaseProducts = (addition: ShowcaseAddition) =>
  request<ApiResponse>({ url: '/product/showcase/addV0', method: 'POST', data: addition })

export const delShowcaseProducts = (entries: { id: number[] }) =>
  request<ApiResponse>({ url: '/product/showcase/del', method: 'POST', data: entries })

export interface SelectableProductFilter extends Omit<ProductFilter, 'soldNum'> {
  soldNum?: Id
  /** The tab. */
  categoryIndex?: number
  isShowcase?: 0 | 1 | '0' | '1'
  positiveCount?: Id
  ratio?: Id
  recent?: Id
  liveId?: Id
  /** JSON text of a list of ids, to load chosen goods again. */
  prodId?: string
}

/** Goods that can go into a window. */
export interface ShowcaseGoods {
  id: Id
  prodName: string
  pic: string
  price: Amount
  /** The commission in per cent: of a live room, and of a user's window. */
  liveRatio?: Amount
  distribution?: Amount
  monthSalesCount?: number
  positiveRating?: Amount
  shopId?: Id
  shopName?: string
  businessId?: Id
  storeName?: string
  /** Whether the goods are in the window already. */
  showcase: boolean
}

/** The mall's goods list, with filters and rows for windows. */
export const listSelectableProducts = (filter: SelectableProductFilter, pageNum: number, pageSize: number) =>
  request<ApiResponse<NestedPage<ShowcaseGoods>>>({
    url: path`/product/list/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

export const getShowcaseBusinessDetail = (shopId: Id) =>
  request<ApiResponse<ShowcaseBusiness>>({ url: path`/product/showcase/business/detail/${shopId}`, method: 'POST' })

/** `time` is a number of days. */
export const getShowcasePromoteStats = (period: { time: '7' | '30' | '60'; prodId: Id }) =>
  request<ApiResponse<PromoteStats>>({ url: '/product/showcase/promote', method: 'POST', data: period })

export const getShowcaseBalance = () =>
  request<ApiResponse<ShowcaseBalance>>({ url: '/order/showcase/balance', method: 'POST', data: {} })
