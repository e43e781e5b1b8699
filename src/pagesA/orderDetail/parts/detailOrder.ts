/**
 * An order as its own page shows it. The page tells of after-sales only when all goods are in the same state of it,
 * where the order list also words mixed ones.
 */
import type { MallOrder, MallOrderStatus, OrderReceiverInfo } from '@/api/orders'
import type { OrderButton } from '@/components/orders/orderButtons'
import { readOrder, type OrderLine, type OrderRecord } from '@/components/orders/orderRecord'
import { servedLineStatus } from '@/components/orders/orderStatus'
import { readJsonText } from '@/core/jsonText'
import { addDecimal } from '@/core/money'

export interface DetailOrder extends OrderRecord {
  /** All goods have arrived, and none is reviewed. */
  waitComment: boolean
  /** Of all goods together. */
  couponValue: number
  receiver?: OrderReceiverInfo
}

/** The first of these that a goods line has is the order's, while others are in after-sales. */
const plainCodes = ['1', '2', '3', '4', '5', '7', '8'] as const
const servedCodes = ['9', '10', '11'] as const

/** Changes the codes of an order as the server sent it, and those of its goods lines. */
export function deriveOrderDetailStatus<T extends OrderRecord>(order: T): T {
  const lines = order.orderChildList
  const isAt = (code: MallOrderStatus) => (line: OrderLine) => String(line.orderStatus) === code
  for (const line of lines) line.orderStatus = servedLineStatus(line)

  const served = servedCodes.find((code) => lines.some(isAt(code)))
  if (served && lines.every(isAt(served))) order.orderStatus = served
  else if (served) order.orderStatus = plainCodes.find((code) => lines.some(isAt(code))) ?? order.orderStatus
  return order
}

const isUnreviewed = ({ orderStatus, isComment }: OrderLine) => Number(orderStatus) === 3 && Number(isComment) === 0

export function readDetailOrder(order: MallOrder): DetailOrder {
  const read = readOrder('mall', order)
  const lines = read.orderChildList
  return deriveOrderDetailStatus({
    ...read,
    waitComment: lines.length > 0 && lines.every(isUnreviewed),
    couponValue: lines.reduce((sum, { couponValue }) => addDecimal(sum, couponValue || 0), 0),
    receiver: readJsonText(lines.at(-1)?.receiverInfo),
  })
}

const statusTexts: Partial<Record<number, string>> = {
  1: '待发货',
  2: '待收货',
  3: '已评价',
  4: '已取消',
  5: '已退款',
  6: '待支付',
  7: '已取消',
  8: '待评价',
  9: '售后处理中',
  10: '售后完成已退款',
  11: '售后完成',
  999: '已删除',
}

export function detailStatusText({ orderStatus, orderChildList }: DetailOrder): string {
  const status = Number(orderStatus)
  return statusTexts[status === 3 && orderChildList.some(isUnreviewed) ? 8 : status] ?? ''
}

/** The buttons at the foot of the page. */
export function orderDetailButtons({ orderStatus, orderChildList, waitComment }: DetailOrder): OrderButton[] {
  const status = Number(orderStatus)
  const ifAlone = (button: OrderButton) => (orderChildList.length === 1 ? [button] : [])
  if (status === 6) return ['取消订单', '联系商家', '支付']
  if (status === 1) return ['联系商家', '催发货']
  if (status === 2) return [...ifAlone('查看物流'), '确认收货']
  if (status === 4 || status === 5) return ['删除订单', ...ifAlone('再买一单')]
  if (status !== 3 && status !== 8 && !waitComment) return []
  const canReview = status === 8 || waitComment || orderChildList.some(isUnreviewed)
  return [...ifAlone('查看物流'), ...(canReview ? (['去评价'] as const) : []), ...ifAlone('再买一单')]
}

/** Those below one of its goods. */
export function lineButtons({ orderStatus }: DetailOrder, line: OrderLine): OrderButton[] {
  const status = Number(orderStatus)
  const lineStatus = Number(line.orderStatus)
  if (status === 6) return []
  const buttons: OrderButton[] = lineStatus === 2 || lineStatus === 3 ? ['查看物流', '再买一单'] : ['再买一单']
  if (status === 4 || status === 999 || lineStatus === 6 || lineStatus === 7) return buttons
  if (line.serveStatus) buttons.push('售后详情')
  // After a refusal the buyer can apply again, but not for money that has come back.
  if (lineStatus !== 5 && (!line.serveStatus || Number(line.serveStatus) === 4)) buttons.push('申请售后')
  return buttons
}
