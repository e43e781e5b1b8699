/** Shop windows: goods that a user or a live room recommends for a commission. */
import { request, type ApiResponse, type ApiRows, type Id, type NestedPage } from '@/core/request'
import type { ProductDetail, ProductFilter } from './goods'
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

/** One line of an order that came through the user's window. */
export interface ShowcaseEarning {
  id: Id
  storePic: string
  storeName: string
  /** JSON text of the order's goods. */
  goodsInfo: string
  /** When it was ordered. */
  createTime: string
  earn: Amount
}

export interface ShowcaseEarningFilter {
  /** Days, "2024-03-05"; empty for no bound. */
  startTime: string
  endTime: string
  /** 3 earned, 1 still open, 4 lost. */
  status: '1' | '3' | '4'
}

/** Goods in somebody's window, as visitors see them. */
export interface UserShowcaseGoods extends Pick<ShowcaseGoods, 'id' | 'prodName' | 'pic' | 'price' | 'liveRatio' | 'shopId'> {
  prodId: Id
  /** Whose window it is. */
  userId: Id
  soldNum: number
  totalStocks: number
}

export interface UserShowcaseFilter {
  userId: Id
  /** Goods that come first. */
  prodId?: Id
  price?: SortOrder
  soldNum?: SortOrder
  keywords?: string
  /** For the window of a live room. */
  isShowcase?: 1
  liveId?: Id
}

/** Goods as promoters look at them. */
export interface ShowcaseGoodsDetail extends ProductDetail {
  liveRatio: Amount
  /** The shop's score, 0 to 100. */
  exp: number
  showcase: boolean
}

export const listMyShowcaseProducts = (filter: ShowcaseFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<ShowcaseEntry>>({
    url: path`/product/showcase/mine/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

export const listUserShowcaseProducts = (filter: UserShowcaseFilter, pageNum: number, pageSize: number) =>
  request<ApiResponse<NestedPage<UserShowcaseGoods>>>({
    url: path`/product/showcase/list/${pageNum}/${pageSize}`,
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
  /** 1 leaves out goods without a commission. */
  isShowcase?: 0 | 1 | '0' | '1' | ''
  /** "desc" puts the most praised goods first. */
  positiveCount?: Id
  /** "desc" puts the highest commission first; a number is the lowest commission. */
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

/** With a `liveId`, `showcase` tells of this live's window. */
export const getShowcaseGoodsDetail = (prodId: Id, window?: { liveId?: Id }) =>
  request<ApiResponse<ShowcaseGoodsDetail>>({ url: path`/product/showcase/detail/${prodId}`, method: 'POST', data: window })

export const getShowcaseBusinessDetail = (shopId: Id) =>
  request<ApiResponse<ShowcaseBusiness>>({ url: path`/product/showcase/business/detail/${shopId}`, method: 'POST' })

/** A number of days; the longest stands for all that is known. */
export type PromotePeriod = '7' | '30' | '60' | '3650'

export const getShowcasePromoteStats = (period: { time: PromotePeriod; prodId: Id }) =>
  request<ApiResponse<PromoteStats>>({ url: '/product/showcase/promote', method: 'POST', data: period })

export const getShowcaseBalance = () => request<ApiResponse<ShowcaseBalance>>({ url: '/order/showcase/balance', method: 'POST', data: {} })

export const listShowcaseEarnings = (filter: ShowcaseEarningFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<ShowcaseEarning>>({
    url: path`/order/showcase/balance/list/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })
