import { getStoreServeOrder, getStoreServeOrderInfo } from '@/api/storeOrders'
import type { OrderGoodsInfo } from '@/api/orders'
import { readConsoleOrder } from '@/components/mallConsole/orders/consoleOrder'
import { readGoods } from '@/components/orders/orderRecord'
import { isSameId, needData, type Id } from '@/core/request'
import { readLineIds } from './receiver'

/** The goods lines of an order that go into one parcel. */
export async function listParcelGoods(lineIds: string): Promise<OrderGoodsInfo[]> {
  const ids = readLineIds(lineIds)
  if (!ids.length) return []
  const { childOrderList } = readConsoleOrder(await needData(getStoreServeOrderInfo({ orderId: ids[0]! })))
  return childOrderList.filter((line) => ids.some((id) => isSameId(id, line.id))).map(({ goodsInfo }) => goodsInfo)
}

/** What the buyer wants in exchange; by default the same again. */
export async function listExchangeGoods(serveId: Id): Promise<OrderGoodsInfo[]> {
  const { replaceGoodsInfo, goodsInfo } = await needData(getStoreServeOrder(serveId))
  return [readGoods(replaceGoodsInfo || goodsInfo)]
}
