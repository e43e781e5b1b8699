/** The orders of a store, parsed for its seller's pages. */
import type { OrderGoodsInfo, OrderReceiverInfo } from '@/api/orders'
import type { StoreOrder, StoreOrderChild, StoreServeOrder } from '@/api/storeOrders'
import { readGoods } from '@/components/orders/orderRecord'
import { readJsonText } from '@/core/jsonText'

/** A goods line with its JSON fields parsed. */
export interface ConsoleLine extends Omit<StoreOrderChild, 'goodsInfo' | 'receiverInfo'> {
  goodsInfo: OrderGoodsInfo
  /** If the seller has entered the receiver, the region is part of the address and has no fields of its own. */
  receiverInfo: Partial<OrderReceiverInfo>
}

export interface ConsoleOrder extends Omit<StoreOrder, 'childOrderList'> {
  childOrderList: ConsoleLine[]
}

export interface AfterSalesRecord extends Omit<StoreServeOrder, 'goodsInfo'> {
  goodsInfo: OrderGoodsInfo
}

export const readConsoleOrder = (order: StoreOrder): ConsoleOrder => ({
  ...order,
  childOrderList: (order.childOrderList ?? []).map((line) => ({
    ...line,
    goodsInfo: readGoods(line.goodsInfo),
    receiverInfo: readJsonText<OrderReceiverInfo>(line.receiverInfo) ?? {},
  })),
})

export const readAfterSalesRecord = (record: StoreServeOrder): AfterSalesRecord => ({ ...record, goodsInfo: readGoods(record.goodsInfo) })
