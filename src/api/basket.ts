/** The mall's basket, and the basket records that all shops share. */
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
  /** Absent once the goods have lost it. */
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

/** The new count, and the new specification where it changes. */
export interface BasketChange {
  basketId: Id
  basketCount: number
  skuId: Id
}

export interface BasketRows {
  ids: Id[]
}

/** What is bought in a checkout. */
export interface BuyItem {
  skuId: Id
  num: number
}

/** The totals of an order before or after it is created. */
export interface OrderTotals {
  orderNumber: string
  actualPay: Amount
}

/** All rows when empty. */
export interface BasketFilter {
  keywords?: string
  shopId?: Id
}

export const listBasket = (filter: BasketFilter = {}, call: Pick<RequestOptions, 'signal' | 'isQuiet'> = {}) =>
  request<ApiResponse<BasketGroup[]>>({ url: '/product/basket/list', method: 'POST', data: filter, ...call })

/**
 * `showcaseId` is the shop window from which the buyer came, or the user whose short video it was;
 * `liveId` is the live room.
 */
export const addBasketItem = (item: BasketAddition & { showcaseId?: Id; liveId?: Id }) =>
  request<ApiResponse>({ url: '/product/basket/add', method: 'POST', data: item })

export const updateBasketItem = (change: BasketChange) =>
  request<ApiResponse>({ url: '/product/basket/update', method: 'POST', data: change })

export const delBasketItems = (rows: BasketRows) => request<ApiResponse>({ url: '/product/basket/del', method: 'POST', data: rows })

export const checkBasketItems = (rows: BasketRows) => request<ApiResponse>({ url: '/product/basket/check', method: 'POST', data: rows })

export const uncheckBasketItems = (rows: BasketRows) => request<ApiResponse>({ url: '/product/basket/unCheck', method: 'POST', data: rows })
