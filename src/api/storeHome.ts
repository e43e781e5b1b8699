/** Data for the home pages of the seller consoles. */
import { storeRequest, type ApiResponse, type Id } from '@/core/request'
import type { ShopRecord } from './shops'
import type { Amount } from './values'

export type StoreInfo = Pick<ShopRecord, 'id' | 'businessName' | 'storeBannerId' | 'storeType'>

export const getStoreInfo = () => storeRequest<ApiResponse<StoreInfo>>({ url: '/store/user/user/getInfo' })

/** The store's figures. A visitor counts once per day. */
export interface StoreFigures {
  /** Number of product views. */
  todayViews: number
  todayVisitors: number
  yesterdayVisitors: number
  todayFavourites: number
  /** Number of paid orders, and yesterday's sales in yuan. */
  todayOrders: number
  yesterdaySales: Amount
}

export interface StoreHomepage {
  /** Number of orders by the next step they are waiting for. */
  storeRemindVO: {
    pendingPayment: number
    awaitingShipment: number
    awaitingReceipt: number
    awaitingEvaluation: number
    /** Number of open after-sales cases. */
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

/** Number of orders by status: 1 to be paid, 2 to be prepared, 3 to be picked up, 4 in after-sales, 7 complete, 8 cancelled. */
export const getWarehouseStoreOrderStatistics = () =>
  storeRequest<ApiResponse<Partial<Record<'1' | '2' | '3' | '4' | '7' | '8', number>>>>({
    url: '/warehousestore/order/order/appOrderStatistics',
  })
