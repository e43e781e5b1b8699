/** What the page of a warehouse order says of it, and what its buyer can do there. */
import type { OrderButton } from '@/components/orders/orderButtons'
import type { OrderRecord } from '@/components/orders/orderRecord'

interface OrderState {
  title: string
  /** Stands beside the pick-up point. */
  note: string
  buttons: OrderButton[]
}

type Order = Pick<OrderRecord, 'orderStatus' | 'isServe' | 'payStatus'> & {
  orderChildList: Pick<OrderRecord['orderChildList'][number], 'orderStatus' | 'isComment'>[]
}

export function readOrderState({ orderStatus, payStatus, isServe, orderChildList: lines }: Order): OrderState {
  const when = (is: boolean, button: OrderButton) => (is ? [button] : [])
  const isUnserved = !Number(isServe)
  const waitsForReview = lines.some((line) => Number(line.isComment) === 0 && Number(line.orderStatus) === 3)
  const service = when(isUnserved, '申请售后')
  const review = when(waitsForReview, '去评价')
  const again = when(lines.length === 1, '再买一单')

  const states: Record<number, [title: string, note: string, buttons: OrderButton[]]> = {
    1: ['待发货', '需您自提', ['修改提货人', ...when(isUnserved, '申请退款')]],
    2: ['待收货', '需您自提', ['修改提货人', ...service, '确认收货']],
    3: ['交易完成', '已自提', ['删除订单', ...service, ...review, ...again]],
    4: ['已取消', '', ['删除订单', ...when(Number(payStatus) === 2, '退款成功'), ...again]],
    5: ['已退款', '', ['删除订单', '退款详情', '联系商家']],
    6: ['未支付', '', ['取消订单', '修改提货人', '支付']],
    7: ['库存不足取消', '', []],
    8: ['', '', ['删除订单', ...review, ...again]],
  }
  const [title, note, buttons] = states[Number(orderStatus)] ?? ['', '', []]
  return { title, note, buttons }
}
