/** After-sales records as the pages read them. */
import type { LogisticsTrace, OrderShippingInfo, ServeOrder } from '@/api/afterSales'
import type { OrderGoodsInfo } from '@/api/orders'
import { readJsonText } from '@/core/jsonText'
import { needReply, type ApiResponse } from '@/core/reply'
import { toast } from '@/kit/feedback'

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

/** Asks for a record. Rejects when there is none to show; the person then knows why. */
export async function loadServeRecord(asked: Promise<ApiResponse<ServeOrder>>): Promise<ServeRecord> {
  const { data, msg } = await needReply(asked, { tells: true })
  if (data) return readServeRecord(data)
  toast(msg)
  throw new Error(msg)
}
