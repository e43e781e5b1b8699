/** What differs between the three kinds of orders: their endpoints, how these name an order, and their pages. */
import { listServeOrders, type ServeOrder } from '@/api/afterSales'
import * as dealer from '@/api/dealer'
import * as mall from '@/api/orders'
import type { PayData, PayType } from '@/api/pay'
import type { Paging } from '@/api/values'
import * as warehouse from '@/api/warehouse'
import type { ApiResponse, ApiRows } from '@/core/request'
import type { OrderKind, OrderRecord } from './orderRecord'

export interface KindOfOrder {
  title: string
  /** The name under which a search page leaves the words for the results. */
  searchTarget: string
  payType: PayType
  payDataOf: (order: OrderRecord) => PayData
  list: (paging: Paging, orderStatus: mall.OrderFilter['orderStatus'], words?: string) => Promise<ApiRows<mall.MallOrder>>
  listServed: (paging: Paging, words?: string) => Promise<ApiResponse<ServeOrder[]>>
  cancel: (order: OrderRecord) => Promise<ApiResponse>
  remove: (order: OrderRecord) => Promise<ApiResponse>
  receive: (lines: mall.OrderLines) => Promise<ApiResponse>
  /** The receipt page's name for the kind. */
  receiptType?: string
  applicationPage: string
  /** The key under which that page takes the goods lines. */
  applicationLines: 'childIds' | 'childId'
  reviewPage: string
}

/** As an address names it; those of the mall need no name. */
export const readOrderKind = (text = ''): OrderKind => (text === 'warehouse' || text === 'dealer' ? text : 'mall')

export const orderKinds: Record<OrderKind, KindOfOrder> = {
  mall: {
    title: '普通订单',
    searchTarget: 'orderList',
    payType: 'normal',
    payDataOf: ({ id }) => ({ orderId: id }),
    list: (paging, orderStatus, goodsName) => mall.listOrders(paging, { orderStatus, goodsName }),
    listServed: (paging, goodsName) => listServeOrders({ ...paging, goodsName }),
    cancel: ({ id }) => mall.cancelOrder({ orderId: id }),
    remove: ({ id }) => mall.delOrder(id),
    receive: mall.confirmOrderReceipt,
    applicationPage: '/pagesA/orderAfterSales/index',
    applicationLines: 'childIds',
    reviewPage: '/pagesA/orderComment/index',
  },
  warehouse: {
    title: '自云仓订单',
    searchTarget: 'warehouseOrderList',
    payType: 'warehouse',
    payDataOf: ({ orderNumber }) => ({ orderNumber }),
    list: (paging, orderStatus, goodsName) => warehouse.listWarehouseOrders({ ...paging, orderStatus, goodsName }),
    listServed: (paging) => warehouse.listWarehouseServeOrders(paging),
    cancel: ({ id }) => warehouse.cancelWarehouseOrder({ orderId: id }),
    remove: ({ id }) => warehouse.delWarehouseOrder(id),
    receive: warehouse.confirmWarehouseOrderReceipt,
    receiptType: 'warehouse',
    applicationPage: '/pagesA/orderAfterSales/wareHouseAfter',
    applicationLines: 'childId',
    reviewPage: '/pagesA/orderComment/warehouseOrderComment',
  },
  dealer: {
    title: '产品代理',
    searchTarget: 'agentOrderList',
    payType: 'dealer',
    payDataOf: ({ orderNumber }) => ({ orderNumber }),
    list: (paging, orderStatus, prodName) => dealer.listDealerOrders({ ...paging, orderStatus, prodName }),
    listServed: (paging) => dealer.listDealerServeOrders(paging),
    cancel: ({ orderNumber }) => dealer.cancelDealerOrder({ orderNumber }),
    remove: ({ orderNumber }) => dealer.delDealerOrder(orderNumber),
    receive: dealer.confirmDealerOrderReceipt,
    receiptType: 'dealer',
    applicationPage: '/pagesA/agent/agentAfter',
    applicationLines: 'childId',
    reviewPage: '/pagesA/orderComment/index?type=agent',
  },
}
