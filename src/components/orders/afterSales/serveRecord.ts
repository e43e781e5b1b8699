/** Parses after-sales records for the pages. */
import type { LogisticsTrace, OrderShippingInfo, ServeOrder } from '@/api/afterSales'
import type { OrderGoodsInfo } from '@/api/orders'
import { readJsonText } from '@/core/jsonText'
import { needData, type ApiResponse } from '@/core/reply'

/** An after-sales record with its JSON fields parsed. Missing ones are undefined. */
export type ServeRecord = Omit<ServeOrder, 'goodsInfo' | 'replaceGoodsInfo' | 'shippingInfo' | 'logisticsInfo'> & {
  goodsInfo?: OrderGoodsInfo
  /** The replacement in an exchange. */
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

/** The quantity that the case covers. An exchange may cover only some of the pieces bought. */
export const countOf = ({ replaceGoodsInfo, goodsInfo }: Pick<ServeRecord, 'replaceGoodsInfo' | 'goodsInfo'>) =>
  (replaceGoodsInfo ?? goodsInfo)?.skuNum

/** Loads and parses a record. Rejects if there is none. */
export const loadServeRecord = async (request: Promise<ApiResponse<ServeOrder>>) =>
  readServeRecord(await needData(request, { showErrors: true }))
