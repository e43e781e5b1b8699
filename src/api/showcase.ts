/** Shop windows: goods that a user or a live room recommends for a commission. */
import { request, type ApiResponse, type ApiRows, type Id, type NestedPage } from '@/core/request'
import type { ProductDetail, ProductFilter } from './goods'
import { path, type Amount, type SortOrder } from './values'

/** A product in a shop window. */
export interface ShowcaseEntry {
  id: Id
  prodId: Id
  prodName: string
  pic: string
  price: Amount
  /** The commission in percent, and in yuan per order. */
  distribution: Amount
  earn: Amount
  monthSalesCount?: number
  positiveRating?: Amount
  soldNum?: number
  businessId: Id
  storeName?: string
  businessName?: string
  /** The owner of the window. */
  userId?: Id
}

export interface ShowcaseFilter {
  prodName?: string
  priceSort?: SortOrder
  soldNumSort?: SortOrder
  /** Only for the window of a live room. */
  isShowcase?: '1'
  liveId?: Id
  userId?: Id
}

/** Adds goods to the user's own window, or with a `liveId` to that of the live room. */
export interface ShowcaseAddition {
  data: { businessId: Id; prodId: Id }[]
  liveId?: Id
}

export interface ShowcaseBusiness {
  storePic: string
  storeName: string
  /** Scores: overall, goods, delivery and service. */
  exp: Amount
  prodExp: Amount
  transExp: Amount
  servExp: Amount
  monthSaleNum: number
  /** Promotion figures of the last 30 days. */
  corCount: number
  saleNum: number
  ratio: Amount
}

/** Totals, and one value per day. */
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

/** An order line that was sold through the user's window. */
export interface ShowcaseEarning {
  id: Id
  storePic: string
  storeName: string
  /** JSON text of the order's goods. */
  goodsInfo: string
  /** Time of the order. */
  createTime: string
  earn: Amount
}

export interface ShowcaseEarningFilter {
  /** Dates such as "2024-03-05"; empty for no limit. */
  startTime: string
  endTime: string
  /** 1 pending, 3 earned, 4 lost. */
  status: '1' | '3' | '4'
}

/** A product in somebody's window, as visitors see it. */
export interface UserShowcaseGoods extends Pick<ShowcaseGoods, 'id' | 'prodName' | 'pic' | 'price' | 'liveRatio' | 'shopId'> {
  prodId: Id
  /** The owner of the window. */
  userId: Id
  soldNum: number
  totalStocks: number
}

export interface UserShowcaseFilter {
  userId: Id
  /** The product to put first. */
  prodId?: Id
  price?: SortOrder
  soldNum?: SortOrder
  keywords?: string
  /** Only for the window of a live room. */
  isShowcase?: 1
  liveId?: Id
}

/** A product's details for promoters. */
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
  /** Index of the selected tab. */
  categoryIndex?: number
  /** 1 leaves out goods without a commission. */
  isShowcase?: 0 | 1 | '0' | '1' | ''
  /** "desc" starts with the goods that have the most positive reviews. */
  positiveCount?: Id
  /** "desc" starts with the highest commission; a number is the minimum commission. */
  ratio?: Id
  recent?: Id
  liveId?: Id
  /** JSON text of an array of ids, to load selected goods again. */
  prodId?: string
}

/** A product that can be added to a window. */
export interface ShowcaseGoods {
  id: Id
  prodName: string
  pic: string
  price: Amount
  /** The commission in percent: in a live room, and in a user's window. */
  liveRatio?: Amount
  distribution?: Amount
  monthSalesCount?: number
  positiveRating?: Amount
  shopId?: Id
  shopName?: string
  businessId?: Id
  storeName?: string
  /** Whether the product is already in the window. */
  showcase: boolean
}

/** The mall's goods list, with the filters and fields that shop windows need. */
export const listSelectableProducts = (filter: SelectableProductFilter, pageNum: number, pageSize: number) =>
  request<ApiResponse<NestedPage<ShowcaseGoods>>>({
    url: path`/product/list/${pageNum}/${pageSize}`,
    method: 'POST',
    data: filter,
  })

/** With a `liveId`, `showcase` refers to the window of that live room. */
export const getShowcaseGoodsDetail = (prodId: Id, window?: { liveId?: Id }) =>
  request<ApiResponse<ShowcaseGoodsDetail>>({ url: path`/product/showcase/detail/${prodId}`, method: 'POST', data: window })

export const getShowcaseBusinessDetail = (shopId: Id) =>
  request<ApiResponse<ShowcaseBusiness>>({ url: path`/product/showcase/business/detail/${shopId}`, method: 'POST' })

/** Number of past days. 3650 stands for the whole history. */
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
