/** The data of a parcel for the tracking page, whichever kind of order it belongs to. */
import type { LogisticsTraceEntry } from '@/api/afterSales'
import { getDealerOrderDetail } from '@/api/dealer'
import { getMainOrder, getOrderById, type MallOrder, type OrderGoodsInfo, type OrderReceiverInfo } from '@/api/orders'
import type { OrderKind } from '@/components/orders/orderRecord'
import { readJsonText } from '@/core/jsonText'
import { isSameId, needReply, type Id } from '@/core/request'

export interface TracedParcel {
  kind: OrderKind
  deliveryCode?: string
  logisticsNo?: string
  /** Newest first. */
  entries: LogisticsTraceEntry[]
  receiver?: OrderReceiverInfo
  goods?: OrderGoodsInfo
  /** The id is empty if the server leaves it out. */
  shop: Pick<MallOrder, 'storeId' | 'storeName' | 'storePic'>
  /** Absent for agency orders. */
  order?: MallOrder
  agencyOrder?: { orderNumber: string; id?: Id }
}

export interface TraceQuery {
  /**
   * The id of the order, or its number for agency orders. After-sales cases pass the id of the goods line instead, and notices
   * may pass nothing.
   */
  id?: string
  /** The id of the goods line. */
  childId?: string
  /** The id of the parcel, if there are several. */
  transId?: string
  isAgent?: string
  /** The tracking number, for callers that don't know the parcel's id. */
  logisticsNo?: string
}

const readEntries = (text: string | undefined): LogisticsTraceEntry[] => {
  const entries = readJsonText<LogisticsTraceEntry[]>(text)
  return Array.isArray(entries) ? entries : []
}

/** Resolves with undefined when the buyer has no such order, goods line or parcel. */
async function loadParcelOfOrder({ id, childId = '', transId, logisticsNo }: TraceQuery): Promise<TracedParcel | undefined> {
  const lineOf = (order?: MallOrder | null) => order?.orderChildList?.find((one) => isSameId(one.id, childId))
  const named = id ? (await needReply(getOrderById(id))).rows?.[0] : undefined
  const order = lineOf(named) ? named : (await needReply(getMainOrder(childId))).data
  const line = lineOf(order)
  const parcels = line?.transList ?? []
  const parcel = transId
    ? parcels.find((one) => isSameId(one.id, transId))
    : (parcels.find((one) => logisticsNo && one.logisticsNo === logisticsNo) ?? line)
  if (!order || !line || !parcel) return undefined
  return {
    // Only orders of cloud warehouses have a pick-up point.
    kind: order.longitude ? 'warehouse' : 'mall',
    deliveryCode: parcel.deliveryCode,
    logisticsNo: parcel.logisticsNo,
    entries: readEntries(parcel.logisticsInfo),
    receiver: readJsonText(line.receiverInfo),
    goods: readJsonText(line.goodsInfo),
    shop: order,
    order,
  }
}

async function loadAgencyParcel({ id = '', childId = '' }: TraceQuery): Promise<TracedParcel | undefined> {
  const { data } = await needReply(getDealerOrderDetail(id))
  const line = data?.region?.flatMap(({ goodsList }) => goodsList ?? []).find((one) => isSameId(one.childId, childId))
  if (!line) return undefined
  const { prodId = '', prodName, skuName, skuPic, price, num, storeId = '', storeName = '', storePic } = line
  return {
    kind: 'dealer',
    deliveryCode: line.deliveryCode,
    logisticsNo: line.logisticsNo,
    entries: readEntries(line.logisticsInfo),
    receiver: readJsonText(line.receiverInfo),
    goods: { prodId, prodName, skuName, skuPic, skuPrice: price, skuNum: num },
    shop: { storeId, storeName, storePic },
    agencyOrder: { orderNumber: data?.orderNumber ?? id, id: data?.id },
  }
}

export const loadParcel = (query: TraceQuery) => (query.isAgent ? loadAgencyParcel : loadParcelOfOrder)(query)

export interface TraceGroup {
  /** The state's code. */
  id?: Id
  title?: string
  detailList: LogisticsTraceEntry[]
}

/** Groups neighbouring entries with the same state. */
export function groupTrace(entries: readonly LogisticsTraceEntry[]): TraceGroup[] {
  const groups: TraceGroup[] = []
  for (const entry of entries) {
    const last = groups.at(-1)
    if (last && String(last.id) === String(entry.statusCode)) last.detailList.push(entry)
    else groups.push({ id: entry.statusCode, title: entry.status, detailList: [entry] })
  }
  return groups
}
