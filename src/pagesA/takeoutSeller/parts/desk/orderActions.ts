/** What a merchant does with an order: the question before it, the request, and the words after it. */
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
import { isCollected, type OrderAction } from './wording'

/** The shop brings it itself. */
const OWN_DELIVERY = 2

interface Deed {
  question?: { title: string; content: string }
  send: (order: TakeoutSellerOrder) => Promise<ApiResponse>
  done?: (order: TakeoutSellerOrder) => string
}

export const deeds: Record<OrderAction, Deed> = {
  accept: {
    send: (order) => acceptTakeoutSellerOrder({ orderId: order.id, transType: isCollected(order) ? '3' : OWN_DELIVERY }),
    done: () => '接受订单成功',
  },
  cancel: {
    question: { title: '确认取消订单', content: '是否确认取消此订单?' },
    send: ({ id }) => cancelTakeoutSellerOrder({ orderId: id }),
    done: () => '取消订单成功',
  },
  ready: {
    question: { title: '确认出餐', content: '是否确认出餐？' },
    send: ({ id, qmOrderInfo }) => markTakeoutSellerMealReady({ orderId: id, transType: qmOrderInfo.transType }),
    done: ({ qmOrderInfo }) => `#${qmOrderInfo.pickNo}出餐完成`,
  },
  handOver: {
    question: { title: '确认核销', content: '是否确认核销？' },
    send: ({ id, qmOrderInfo }) => writeOffTakeoutSellerOrder({ orderId: id, pickNo: qmOrderInfo.pickCode ?? '' }),
    done: ({ qmOrderInfo }) => `#${qmOrderInfo.pickNo}核销完成`,
  },
  setOff: { send: ({ id }) => startTakeoutSellerDelivery({ orderId: id }) },
  arrive: { send: ({ id }) => finishTakeoutSellerDelivery({ orderId: id }) },
}
