import type { Fact } from '@/components/page/FoldedFacts.vue'
import { formatPrice } from '@/core/format'
import { addDecimal } from '@/core/money'
import type { ConsoleOrder } from './consoleOrder'
import type { OrderSide } from './orderSides'

const payTypes: Partial<Record<number, string>> = { 1: '微信支付', 2: '支付宝支付' }
export const payTypeText = (payType: unknown) => payTypes[Number(payType)] ?? ''

const yuan = (amount: number | string | undefined) => `¥${amount ?? ''}`

/** The text below the name of an order's state. Undefined for states that the goods and parcels already explain. */
export function stateNote({ completeNote }: OrderSide, { orderStatus, createTime = '', payTime = '' }: ConsoleOrder): string | undefined {
  const notes: Partial<Record<number, string>> = {
    1: `付款时间:${payTime}`,
    3: completeNote,
    4: '用户已取消订单',
    6: `创建时间:${createTime}`,
  }
  return notes[Number(orderStatus)]
}

/** The amounts of an order, and its number, dates and payment. */
export function orderFacts({ hasFreight, deliveryWay }: OrderSide, order: ConsoleOrder): Fact[][] {
  const { status, payTime, payType, childOrderList } = order
  const discount = childOrderList.reduce((sum, { couponValue }) => addDecimal(sum, couponValue), 0)
  return [
    [
      { label: '商品总价', value: yuan(order.totalPrice), isDetail: true },
      ...(hasFreight ? [{ label: '运费', value: yuan(order.qmOrderAdditional?.transportFee ?? 0), isDetail: true }] : []),
      { label: '优惠金额', value: `-¥${formatPrice(discount)}`, isDetail: true },
      { label: '实付款', value: yuan(order.actualPay), isMain: true },
    ],
    [
      { label: '订单编号', value: order.orderNumber },
      { label: '下单时间', value: order.createTime, isDetail: true },
      ...(payTime ? [{ label: '支付时间', value: payTime, isDetail: true }] : []),
      // `status` is the server's own state of the order, without the effects of after-sales.
      ...([2, 3].includes(Number(status)) ? [{ label: '配送方式', value: deliveryWay, isDetail: Number(status) === 3 }] : []),
      ...(payType ? [{ label: '支付类型', value: payTypeText(payType), isDetail: true }] : []),
    ],
  ]
}
