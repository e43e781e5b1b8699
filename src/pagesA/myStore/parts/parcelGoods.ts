import { getStoreOrderDetail, getStoreServeOrder, getStoreServeOrderInfo } from '@/api/storeOrders'
import type { OrderGoodsInfo, OrderParcel, OrderReceiverInfo } from '@/api/orders'
import { readConsoleOrder } from '@/components/mallConsole/orders/consoleOrder'
import { destinationsOf } from '@/components/mallConsole/orders/deliveries'
import { readGoods } from '@/components/orders/orderRecord'
import { isRefusal, isSameId, needData, type Id } from '@/core/request'
import { readLineIds } from './receiver'

export type Waybill = Pick<OrderParcel, 'deliveryCode' | 'logisticsNo'>

interface Parcel {
  goods: OrderGoodsInfo[]
  receivers: Partial<OrderReceiverInfo>[]
  /** For each line, the parcels that have already been sent. */
  parcels: Waybill[][]
}

/** The order lines that go into one parcel, and their receivers. All but the ids are empty if the server doesn't find the order. */
export async function loadParcel(lineIds: string, orderId: Id | undefined): Promise<Parcel & { lineIds: string }> {
  const ids = readLineIds(lineIds)
  if (!ids.length) return { lineIds, goods: [], receivers: [], parcels: [] }
  // After a reload only the lines are known, and some servers can't find their order.
  const request = orderId ? getStoreOrderDetail(orderId) : getStoreServeOrderInfo({ orderId: ids[0]! })
  const order = await needData(request).catch((reason: unknown) => {
    if (!isRefusal(reason)) throw reason
  })
  const found = order ? readConsoleOrder(order).childOrderList.filter((line) => ids.some((id) => isSameId(id, line.id))) : []
  // The order's page may still have listed goods that had just been sent. If all have been sent, they get a further parcel.
  const sent = found.filter(({ orderStatus }) => Number(orderStatus) === 2)
  const omitted = sent.length < found.length ? sent : []
  const lines = found.filter((line) => !omitted.includes(line))
  const remainingIds = lineIds.split(',').filter((id) => !omitted.some((line) => isSameId(line.id, id)))
  return {
    lineIds: remainingIds.join(),
    goods: lines.map(({ goodsInfo }) => goodsInfo),
    receivers: destinationsOf({ childOrderList: lines }).map(({ receiver }) => receiver),
    parcels: lines.map(({ orderTransList }) => orderTransList ?? []),
  }
}

/**
 * The goods that the buyer wants in exchange, which are the same ones by default. The receiver is shown on the page of the case.
 */
export async function loadExchange(serveId: Id): Promise<Parcel> {
  const record = await needData(getStoreServeOrder(serveId))
  const { replaceGoodsInfo, goodsInfo, exchangeDeliveryCode: deliveryCode, exchangeLogisticsNo: logisticsNo } = record
  const parcels = deliveryCode && logisticsNo ? [[{ deliveryCode, logisticsNo }]] : []
  return { goods: [readGoods(replaceGoodsInfo || goodsInfo)], receivers: [], parcels }
}
