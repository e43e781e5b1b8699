import { getStoreOrderDetail, getStoreServeOrder, getStoreServeOrderInfo } from '@/api/storeOrders'
import type { OrderGoodsInfo, OrderParcel, OrderReceiverInfo } from '@/api/orders'
import { readConsoleOrder } from '@/components/mallConsole/orders/consoleOrder'
import { destinationsOf } from '@/components/mallConsole/orders/deliveries'
import { readGoods } from '@/components/orders/orderRecord'
import { isRefusal, isSameId, needData, type Id } from '@/core/request'
import { readLineIds } from './receiver'

interface Parcel {
  goods: OrderGoodsInfo[]
  receivers: Partial<OrderReceiverInfo>[]
  /** The parcels in which each of these lines has left already. */
  parcels: OrderParcel[][]
}

/** The lines of an order that go into one parcel, and who gets them: nobody where the server does not tell. */
export async function loadParcel(lineIds: string, orderId: Id | undefined): Promise<Parcel> {
  const ids = readLineIds(lineIds)
  if (!ids.length) return { goods: [], receivers: [], parcels: [] }
  // After a reload only the lines are known. Not every server finds their order.
  const asked = orderId ? getStoreOrderDetail(orderId) : getStoreServeOrderInfo({ orderId: ids[0]! })
  const order = await needData(asked).catch((reason: unknown) => {
    if (!isRefusal(reason)) throw reason
  })
  const lines = order ? readConsoleOrder(order).childOrderList.filter((line) => ids.some((id) => isSameId(id, line.id))) : []
  return {
    goods: lines.map(({ goodsInfo }) => goodsInfo),
    receivers: destinationsOf({ childOrderList: lines }).map(({ receiver }) => receiver),
    parcels: lines.map(({ orderTransList }) => orderTransList ?? []),
  }
}

/** What the buyer wants in exchange; by default the same again. The page of the case says where it goes. */
export async function loadExchange(serveId: Id): Promise<Parcel> {
  const { replaceGoodsInfo, goodsInfo } = await needData(getStoreServeOrder(serveId))
  return { goods: [readGoods(replaceGoodsInfo || goodsInfo)], receivers: [], parcels: [] }
}
