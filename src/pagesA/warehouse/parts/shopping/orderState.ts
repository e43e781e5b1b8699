/** The title, the note and the buttons on the page of a warehouse order. The buttons are the same as in the list. */
import { orderButtons, type OrderButton } from '@/components/orders/orderButtons'
import type { OrderRecord } from '@/components/orders/orderRecord'

interface OrderState {
  title: string
  /** Shown next to the pick-up point. */
  note: string
  buttons: OrderButton[]
}

const titles: Partial<Record<number, string>> = {
  1: '待发货',
  2: '待收货',
  3: '交易完成',
  4: '已取消',
  5: '已退款',
  6: '未支付',
  7: '库存不足取消',
  9: '售后处理中',
}
const notes: Partial<Record<number, string>> = { 1: '备货中', 2: '需您自提', 3: '已自提' }

export function readOrderState(order: OrderRecord): OrderState {
  const status = Number(order.orderStatus)
  const buttons = orderButtons(order).map((button) => (button === '电话联系' ? '联系商家' : button))
  return { title: titles[status] ?? '', note: notes[status] ?? '', buttons }
}
