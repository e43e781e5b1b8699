/** After-sales records as the pages read them. */
import type { LogisticsTrace, OrderShippingInfo, ServeOrder } from '@/api/afterSales'
import type { OrderGoodsInfo } from '@/api/orders'
import { readJsonText } from '@/core/jsonText'
import { needData, type ApiResponse } from '@/core/reply'

/** A record whose JSON texts have been read. What the server has left out is undefined. */
export type ServeRecord = Omit<ServeOrder, 'goodsInfo' | 'replaceGoodsInfo' | 'shippingInfo' | 'logisticsInfo'> & {
  goodsInfo?: OrderGoodsInfo
  /** Those wanted in exchange. */
  replaceGoodsInfo?: OrderGoodsInfo
  shippingInfo?: OrderShippingInfo
  logisticsInfo?: LogisticsTrace
}

export const readServeRecord = (record: ServeOrder): ServeRecord => ({
  ...record,
  goodsInfo: readJsonText(record.goodsInfo),
  replaceGoodsInfo: readJsonText(record.replaceGoodsInfo),
  shippingInfo: readJsonText(record.shippingInfo),
  logisticsInfo: readJsonText(record.logisticsInfo),
})

/** How many pieces the case is about: an exchange may take only some of those that were bought. */
export const countOf = ({ replaceGoodsInfo, goodsInfo }: Pick<ServeRecord, 'replaceGoodsInfo' | 'goodsInfo'>) =>
  (replaceGoodsInfo ?? goodsInfo)?.skuNum

/** Asks for a record. Rejects when there is none to show. */
export const loadServeRecord = async (asked: Promise<ApiResponse<ServeOrder>>) => readServeRecord(await needData(asked, { tells: true }))
