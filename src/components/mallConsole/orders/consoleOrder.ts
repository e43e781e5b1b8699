/** The orders of a store, as its seller's pages read them. */
import type { OrderGoodsInfo, OrderReceiverInfo } from '@/api/orders'
import type { StoreOrder, StoreOrderChild, StoreServeOrder } from '@/api/storeOrders'
import { readGoods } from '@/components/orders/orderRecord'
import { readJsonText } from '@/core/jsonText'

/** A goods line whose JSON texts have been read. */
export interface ConsoleLine extends Omit<StoreOrderChild, 'goodsInfo' | 'receiverInfo'> {
  goodsInfo: OrderGoodsInfo
  /** One that the seller has entered has no names of its region: they stand in the address. */
  receiverInfo: Partial<OrderReceiverInfo>
}

export interface ConsoleOrder extends Omit<StoreOrder, 'childOrderList'> {
  childOrderList: ConsoleLine[]
}

export interface ConsoleServe extends Omit<StoreServeOrder, 'goodsInfo'> {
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

export const readConsoleServe = (record: StoreServeOrder): ConsoleServe => ({ ...record, goodsInfo: readGoods(record.goodsInfo) })
