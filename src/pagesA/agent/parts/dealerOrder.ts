/** An agency order as its details page shows it. Some status texts differ from those of mall orders. */
import type { LogisticsTraceEntry } from '@/api/afterSales'
import type { DealerOrderDetail, DealerOrderGoods } from '@/api/dealer'
import type { MallOrderStatus, OrderReceiverInfo } from '@/api/orders'
import type { OrderButton } from '@/components/orders/orderButtons'
import type { OrderRecord } from '@/components/orders/orderRecord'
import { detailStatusOf, deriveLineStatus } from '@/components/orders/orderStatus'
import { readJsonText } from '@/core/jsonText'

export interface DealerLine extends Omit<DealerOrderGoods, 'receiverInfo' | 'logisticsInfo'> {
  orderStatus: MallOrderStatus
  receiver?: OrderReceiverInfo
  /** Latest tracking entry of the parcel. */
  latestTracking?: LogisticsTraceEntry
}

export interface DealerOrder extends Omit<DealerOrderDetail, 'region'> {
  /** The price bands that have goods in this order. */
  zones: { id: number; lines: DealerLine[] }[]
}

function readLine({ receiverInfo, logisticsInfo, ...line }: DealerOrderGoods): DealerLine {
  const { orderStatus = '', isServe = 0, serveStatus } = line
  const trace = readJsonText<LogisticsTraceEntry[]>(logisticsInfo)
  return {
    ...line,
    orderStatus: deriveLineStatus({ orderStatus: orderStatus as MallOrderStatus, isServe, serveStatus }),
    receiver: readJsonText(receiverInfo),
    latestTracking: Array.isArray(trace) ? trace[0] : undefined,
  }
}

export const linesOf = ({ zones }: Pick<DealerOrder, 'zones'>) => zones.flatMap(({ lines }) => lines)

export function readDealerOrder({ region, ...order }: DealerOrderDetail): DealerOrder {
  const zones = (region ?? []).flatMap(({ id, goodsList }) => (goodsList ? [{ id, lines: goodsList.map(readLine) }] : []))
  return { ...order, zones, orderStatus: detailStatusOf(order.orderStatus, linesOf({ zones })) }
}

/** Converts the order for the actions that all kinds of orders share: pay, cancel, confirm receipt. */
export function toOrderRecord(order: DealerOrder): OrderRecord {
  const { id, orderNumber, orderStatus, createTime, actualPrice } = order
  const lines = linesOf(order)
  const { storeId = '', storeName = '', storePic } = lines[0] ?? {}
  return {
    kind: 'dealer',
    id,
    orderNumber,
    orderStatus,
    createTime,
    actualPay: actualPrice,
    storeId,
    storeName,
    storePic,
    orderChildList: lines.map(({ childId, orderId, prodId = '', prodName, skuName, skuPic, price, num, ...line }) => ({
      id: childId,
      orderId,
      createTime,
      orderStatus: line.orderStatus,
      isServe: line.isServe ?? 0,
      goodsInfo: { prodId, prodName, skuName, skuPic, skuPrice: price, skuNum: num },
    })),
  }
}

const statusTexts: Partial<Record<number, string>> = {
  6: '待付款',
  1: '待发货',
  2: '待收货',
  3: '待评价',
  4: '已取消',
  5: '已退款',
  7: '无法配送',
  8: '待评价',
  9: '售后处理中',
  10: '售后完成已退款',
  11: '售后完成',
  999: '已删除',
}
export const dealerStatusText = ({ orderStatus }: Pick<DealerOrder, 'orderStatus'>) => statusTexts[Number(orderStatus)] ?? ''

/** After-sales texts by the status of a line. */
export const afterSalesTexts: Partial<Record<number, string>> = { 5: '已退款', 9: '售后处理中', 10: '售后完成已退款', 11: '售后已完成' }

const isUnreviewed = ({ orderStatus, isComment }: DealerLine) => Number(orderStatus) === 3 && Number(isComment) !== 1

/** Buttons at the bottom of the page. The last one is the primary action. */
export function dealerOrderButtons(order: DealerOrder): OrderButton[] {
  const buttons: Partial<Record<number, OrderButton[]>> = {
    6: ['取消订单', '支付'],
    1: ['催发货'],
    2: ['确认收货'],
    4: ['删除订单'],
    5: ['删除订单'],
  }
  const status = Number(order.orderStatus)
  if (status === 3 || status === 8) return Number(linesOf(order)[0]?.isComment) === 1 ? [] : ['去评价']
  // An after-sales case for some of the goods does not prevent a review of the others.
  if (status === 9 && linesOf(order).some(isUnreviewed)) return ['去评价']
  return buttons[status] ?? []
}

export type LineButton = '查看物流' | '申请售后' | '售后详情' | '联系卖家'

/** Buttons below one line of the order. */
export function dealerLineButtons(order: Pick<DealerOrder, 'orderStatus'>, { orderStatus, serveStatus }: DealerLine): LineButton[] {
  const buttons: LineButton[] = [2, 3].includes(Number(orderStatus)) ? ['查看物流'] : []
  // After-sales cases require a purchase: the order is neither cancelled nor deleted, and the line has been paid.
  const isBought = ![4, 999].includes(Number(order.orderStatus)) && Number(orderStatus) !== 6
  if (isBought && serveStatus) buttons.push('售后详情')
  if (isBought && ![5, 9, 10, 11].includes(Number(orderStatus))) buttons.push('申请售后')
  return [...buttons, '联系卖家']
}
