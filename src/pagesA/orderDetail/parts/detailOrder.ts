/** An order as its detail page shows it. */
import type { MallOrder, OrderReceiverInfo } from '@/api/orders'
import { addressRegionText } from '@/components/address/region'
import type { OrderButton } from '@/components/orders/orderButtons'
import { readOrder, type OrderLine, type OrderRecord } from '@/components/orders/orderRecord'
import { detailStatusOf, deriveLineStatus } from '@/components/orders/orderStatus'
import type { Fact } from '@/components/page/FoldedFacts.vue'
import { formatPrice } from '@/core/format'
import { readJsonText } from '@/core/jsonText'
import { addDecimal } from '@/core/money'

export interface DetailOrder extends OrderRecord {
  /** All goods have arrived, and none is reviewed. */
  waitComment: boolean
  /** The sum for all goods. */
  couponValue: number
  /** There may be several, because the seller can be asked to send some goods elsewhere. */
  receivers: OrderReceiverInfo[]
}

const receiverText = (receiver: OrderReceiverInfo) =>
  [addressRegionText(receiver), receiver.address, receiver.confirm_person, receiver.confirm_phone].join(' ')

const isUnreviewed = ({ orderStatus, isComment }: OrderLine) => Number(orderStatus) === 3 && !Number(isComment)

export function readDetailOrder(order: MallOrder): DetailOrder {
  const record = readOrder('mall', order)
  const lines = record.orderChildList
  const receivers = lines.flatMap(({ receiverInfo }) => readJsonText<OrderReceiverInfo>(receiverInfo) ?? [])
  const orderChildList = lines.map((line) => ({ ...line, orderStatus: deriveLineStatus(line) }))
  return {
    ...record,
    orderChildList,
    orderStatus: detailStatusOf(record.orderStatus, orderChildList),
    waitComment: lines.length > 0 && lines.every(isUnreviewed),
    couponValue: lines.reduce((sum, { couponValue }) => addDecimal(sum, couponValue || 0), 0),
    receivers: [...new Map(receivers.map((receiver) => [receiverText(receiver), receiver])).values()],
  }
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

/** All goods share one address, so it can't be changed once some of them have been shipped. */
export const canChangeAddress = ({ orderStatus, orderChildList }: DetailOrder) =>
  [6, 1].includes(Number(orderStatus)) && orderChildList.every(({ transList }) => !transList?.length)

/** The buttons at the bottom of the page. */
export function orderDetailButtons({ orderStatus, orderChildList, waitComment }: DetailOrder): OrderButton[] {
  const status = Number(orderStatus)
  const ifSingleLine = (button: OrderButton) => (orderChildList.length === 1 ? [button] : [])
  if (status === 6) return ['取消订单', '联系商家', '支付']
  if (status === 1) return ['联系商家', '催发货']
  if (status === 2) return [...ifSingleLine('查看物流'), '确认收货']
  if (status === 4 || status === 5) return ['删除订单', ...ifSingleLine('再买一单')]
  if (status === 9 && orderChildList.some(isUnreviewed)) return ['去评价']
  if (status !== 3 && status !== 8 && !waitComment) return []
  const canReview = status === 8 || waitComment || orderChildList.some(isUnreviewed)
  return [...ifSingleLine('查看物流'), ...(canReview ? (['去评价'] as const) : []), ...ifSingleLine('再买一单')]
}

/** The buttons below one of the goods. */
export function lineButtons({ orderStatus }: DetailOrder, line: OrderLine): OrderButton[] {
  const status = Number(orderStatus)
  const lineStatus = Number(line.orderStatus)
  if (status === 6) return []
  const buttons: OrderButton[] = lineStatus === 2 || lineStatus === 3 ? ['查看物流', '再买一单'] : ['再买一单']
  if (status === 4 || status === 999 || lineStatus === 6 || lineStatus === 7) return buttons
  if (line.serveStatus) buttons.push('售后详情')
  // The buyer can apply again after a refusal, or for the rest after a partial refund.
  if ([1, 2, 3, 8].includes(lineStatus)) buttons.push('申请售后')
  return buttons
}

/** The amount paid, how it was calculated, and the order's own data. */
export function orderFacts({ totalPrice, transportFee, couponValue, actualPay, price, ...order }: DetailOrder): Fact[][] {
  return [
    [
      { label: '商品总价', value: `¥${totalPrice ?? ''}`, isDetail: true },
      { label: '运费', value: `¥${transportFee ?? 0}`, isDetail: true },
      { label: '优惠金额', value: `-¥${formatPrice(couponValue)}`, isDetail: true },
      { label: '实付款', value: `¥${actualPay ?? ''}`, isMain: true },
      ...(Number(price) ? [{ label: '退回支付账户', value: `¥${price}` }] : []),
    ],
    [
      { label: '订单编号', value: order.orderNumber },
      ...(order.remark ? [{ label: '备注', value: order.remark }] : []),
      { label: '创建时间', value: order.createTime, isDetail: true },
    ],
  ]
}
