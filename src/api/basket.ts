/** The mall's basket, and the basket types that all kinds of shops share. */
import { request, type ApiResponse, type Id, type RequestOptions } from '@/core/request'
import type { Sku } from './goods'
import type { Amount, Flag } from './values'

export interface BasketItem {
  basketId: Id
  prodId: Id
  prodName?: string
  shopId?: Id
  skuId: Id
  basketCount: number
  /** 1 while the row is selected. */
  checked?: Flag
  /** Absent once the product no longer has this SKU. */
  sku?: Sku | null
}

export interface BasketShop {
  id: Id
  businessName: string
  storeBannerId?: string
}

/** The rows of one shop. */
export interface BasketGroup<Item = BasketItem, Shop = BasketShop> {
  shop: Shop
  baskets: Item[]
}

export interface BasketAddition {
  skuId: Id
  shopId: Id
  prodId: Id
  basketCount: number
}

/** The new count and SKU. `skuId` stays the same if only the count changes. */
export interface BasketChange {
  basketId: Id
  basketCount: number
  skuId: Id
}

export interface BasketRowIds {
  ids: Id[]
}

/** One item of a checkout. */
export interface BuyItem {
  skuId: Id
  num: number
}

/** The totals of an order before or after it is created. */
export interface OrderTotals {
  orderNumber: string
  actualPay: Amount
}

/** An empty filter returns all rows. */
export interface BasketFilter {
  keywords?: string
  shopId?: Id
}

export const listBasket = (filter: BasketFilter = {}, call: Pick<RequestOptions, 'signal' | 'isQuiet'> = {}) =>
  request<ApiResponse<BasketGroup[]>>({ url: '/product/basket/list', method: 'POST', data: filter, ...call })

/** Where the buyer came from: `showcaseId` is the user whose shop window or short video it was, `liveId` the live room. */
export const addBasketItem = (item: BasketAddition & { showcaseId?: Id; liveId?: Id }) =>
  request<ApiResponse>({ url: '/product/basket/add', method: 'POST', data: item })

export const updateBasketItem = (change: BasketChange) =>
  request<ApiResponse>({ url: '/product/basket/update', method: 'POST', data: change })

export const delBasketItems = (rows: BasketRowIds) => request<ApiResponse>({ url: '/product/basket/del', method: 'POST', data: rows })

export const checkBasketItems = (rows: BasketRowIds) => request<ApiResponse>({ url: '/product/basket/check', method: 'POST', data: rows })

export const uncheckBasketItems = (rows: BasketRowIds) =>
  request<ApiResponse>({ url: '/product/basket/unCheck', method: 'POST', data: rows })
