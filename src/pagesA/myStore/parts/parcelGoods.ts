import { getStoreServeOrder, getStoreServeOrderInfo } from '@/api/storeOrders'
import type { OrderGoodsInfo, OrderReceiverInfo } from '@/api/orders'
import { readConsoleOrder } from '@/components/mallConsole/orders/consoleOrder'
import { destinationsOf } from '@/components/mallConsole/orders/deliveries'
import { readGoods } from '@/components/orders/orderRecord'
import { isSameId, needData, type Id } from '@/core/request'
import { readLineIds } from './receiver'

interface Parcel {
  goods: OrderGoodsInfo[]
  receivers: Partial<OrderReceiverInfo>[]
}

/** The lines of an order that go into one parcel, and who gets them. */
export async function loadParcel(lineIds: string): Promise<Parcel> {
  const ids = readLineIds(lineIds)
  if (!ids.length) return { goods: [], receivers: [] }
  const { childOrderList } = readConsoleOrder(await needData(getStoreServeOrderInfo({ orderId: ids[0]! })))
  const lines = childOrderList.filter((line) => ids.some((id) => isSameId(id, line.id)))
  return {
    goods: lines.map(({ goodsInfo }) => goodsInfo),
    receivers: destinationsOf({ childOrderList: lines }).map(({ receiver }) => receiver),
  }
}

/** What the buyer wants in exchange; by default the same again. The page of the case says where it goes. */
export async function loadExchange(serveId: Id): Promise<Parcel> {
  const { replaceGoodsInfo, goodsInfo } = await needData(getStoreServeOrder(serveId))
  return { goods: [readGoods(replaceGoodsInfo || goodsInfo)], receivers: [] }
}
