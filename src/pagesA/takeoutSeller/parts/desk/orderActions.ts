/** The merchant's actions on an order: the question to confirm, the request, and the message afterwards. */
import {
  acceptTakeoutSellerOrder,
  cancelTakeoutSellerOrder,
  finishTakeoutSellerDelivery,
  markTakeoutSellerMealReady,
  startTakeoutSellerDelivery,
  writeOffTakeoutSellerOrder,
  type TakeoutSellerOrder,
} from '@/api/takeoutSellerOrders'
import type { ApiResponse } from '@/core/request'
import { isPickup, type OrderAction } from './wording'

/** The shop delivers the order itself. */
const OWN_DELIVERY = 2

interface OrderActionConfig {
  question?: { title: string; content: string }
  send: (order: TakeoutSellerOrder) => Promise<ApiResponse>
  successText?: (order: TakeoutSellerOrder) => string
}

export const orderActions: Record<OrderAction, OrderActionConfig> = {
  accept: {
    send: (order) => acceptTakeoutSellerOrder({ orderId: order.id, transType: isPickup(order) ? '3' : OWN_DELIVERY }),
    successText: () => '接受订单成功',
  },
  cancel: {
    question: { title: '确认取消订单', content: '是否确认取消此订单?' },
    send: ({ id }) => cancelTakeoutSellerOrder({ orderId: id }),
    successText: () => '取消订单成功',
  },
  ready: {
    question: { title: '确认出餐', content: '是否确认出餐？' },
    send: ({ id, qmOrderInfo }) => markTakeoutSellerMealReady({ orderId: id, transType: qmOrderInfo.transType }),
    successText: ({ qmOrderInfo }) => `#${qmOrderInfo.pickNo}出餐完成`,
  },
  handOver: {
    question: { title: '确认核销', content: '是否确认核销？' },
    send: ({ id, qmOrderInfo }) => writeOffTakeoutSellerOrder({ orderId: id, pickNo: qmOrderInfo.pickCode ?? '' }),
    successText: ({ qmOrderInfo }) => `#${qmOrderInfo.pickNo}核销完成`,
  },
  setOff: { send: ({ id }) => startTakeoutSellerDelivery({ orderId: id }) },
  arrive: { send: ({ id }) => finishTakeoutSellerDelivery({ orderId: id }) },
}
