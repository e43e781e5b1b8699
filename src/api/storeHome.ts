/** What the first pages of the seller consoles show. */
import { storeRequest, type ApiResponse, type Id } from '@/core/request'
import type { ShopRecord } from './shops'
import type { Amount } from './values'

export type StoreInfo = Pick<ShopRecord, 'id' | 'businessName' | 'storeBannerId' | 'storeType'>

export const getStoreInfo = () => storeRequest<ApiResponse<StoreInfo>>({ url: '/store/user/user/getInfo' })

/** How the store does. Visitors count once a day. */
export interface StoreFigures {
  /** Goods that were looked at. */
  todayViews: number
  todayVisitors: number
  yesterdayVisitors: number
  todayFavourites: number
  /** Paid orders, and their sum in yuan. */
  todayOrders: number
  yesterdaySales: Amount
}

export interface StoreHomepage {
  /** Orders by what they wait for. */
  storeRemindVO: {
    pendingPayment: number
    awaitingShipment: number
    awaitingReceipt: number
    awaitingEvaluation: number
    /** After-sales cases that are still open. */
    inAfterSales?: number
  }
  todayDataVO?: Partial<StoreFigures>
}

export const getStoreHomepage = () => storeRequest<ApiResponse<StoreHomepage>>({ url: '/store/store/business/homepage' })

export interface WarehouseStoreInfo {
  id: Id
  businessName: string
  storeBannerId: string
}

export const getWarehouseStoreInfo = () => storeRequest<ApiResponse<WarehouseStoreInfo>>({ url: '/warehousestore/user/user/getInfo' })

/** Counts: 1 to be paid, 2 to be prepared, 3 to be picked up, 4 in after-sales, 7 complete, 8 cancelled. */
export const getWarehouseStoreOrderStatistics = () =>
  storeRequest<ApiResponse<Partial<Record<'1' | '2' | '3' | '4' | '7' | '8', number>>>>({
    url: '/warehousestore/order/order/appOrderStatistics',
  })
