/** What differs between the three kinds of orders: endpoints, how they identify an order, and pages. */
import { listServeOrders, type ServeOrder } from '@/api/afterSales'
import * as dealer from '@/api/dealer'
import * as mall from '@/api/orders'
import type { PayData, PayType } from '@/api/pay'
import type { Paging } from '@/api/values'
import * as warehouse from '@/api/warehouse'
import type { ApiResponse, ApiRows } from '@/core/request'
import type { OrderKind, OrderRecord } from './orderRecord'

export interface OrderKindConfig {
  title: string
  /** The key under which a search page passes its keywords to the results. */
  searchTarget: string
  payType: PayType
  toPayData: (order: OrderRecord) => PayData
  list: (paging: Paging, orderStatus: mall.OrderFilter['orderStatus'], keywords?: string) => Promise<ApiRows<mall.MallOrder>>
  listAfterSales: (paging: Paging, keywords?: string) => Promise<ApiResponse<ServeOrder[]>>
  cancel: (order: OrderRecord) => Promise<ApiResponse>
  remove: (order: OrderRecord) => Promise<ApiResponse>
  receive: (lines: mall.OrderLineIds) => Promise<ApiResponse>
  /** The `type` of the page that is shown after a confirmed receipt. */
  receiptType?: string
  applicationPage: string
  /** The query parameter of `applicationPage` that takes the goods lines. */
  linesParameter: 'childIds' | 'childId'
  reviewPage: string
}

/** Reads the kind from a page's query. Mall orders don't need one. */
export const readOrderKind = (text = ''): OrderKind => (text === 'warehouse' || text === 'dealer' ? text : 'mall')

export const orderKinds: Record<OrderKind, OrderKindConfig> = {
  mall: {
    title: '普通订单',
    searchTarget: 'orderList',
    payType: 'normal',
    toPayData: ({ id }) => ({ orderId: id }),
    list: (paging, orderStatus, goodsName) => mall.listOrders(paging, { orderStatus, goodsName }),
    listAfterSales: (paging, goodsName) => listServeOrders({ ...paging, goodsName }),
    cancel: ({ id }) => mall.cancelOrder({ orderId: id }),
    remove: ({ id }) => mall.delOrder(id),
    receive: mall.confirmOrderReceipt,
    applicationPage: '/pagesA/orderAfterSales/index',
    linesParameter: 'childIds',
    reviewPage: '/pagesA/orderComment/index',
  },
  warehouse: {
    title: '自云仓订单',
    searchTarget: 'warehouseOrderList',
    payType: 'warehouse',
    toPayData: ({ orderNumber }) => ({ orderNumber }),
    list: (paging, orderStatus, goodsName) => warehouse.listWarehouseOrders({ ...paging, orderStatus, goodsName }),
    listAfterSales: (paging) => warehouse.listWarehouseServeOrders(paging),
    cancel: ({ id }) => warehouse.cancelWarehouseOrder({ orderId: id }),
    remove: ({ id }) => warehouse.delWarehouseOrder(id),
    receive: warehouse.confirmWarehouseOrderReceipt,
    receiptType: 'warehouse',
    applicationPage: '/pagesA/orderAfterSales/wareHouseAfter',
    linesParameter: 'childId',
    reviewPage: '/pagesA/orderComment/warehouseOrderComment',
  },
  dealer: {
    title: '产品代理',
    searchTarget: 'agentOrderList',
    payType: 'dealer',
    toPayData: ({ orderNumber }) => ({ orderNumber }),
    list: (paging, orderStatus, prodName) => dealer.listDealerOrders({ ...paging, orderStatus, prodName }),
    listAfterSales: (paging) => dealer.listDealerServeOrders(paging),
    cancel: ({ orderNumber }) => dealer.cancelDealerOrder({ orderNumber }),
    remove: ({ orderNumber }) => dealer.delDealerOrder(orderNumber),
    receive: dealer.confirmDealerOrderReceipt,
    receiptType: 'dealer',
    applicationPage: '/pagesA/agent/agentAfter',
    linesParameter: 'childId',
    reviewPage: '/pagesA/orderComment/index?type=agent',
  },
}
