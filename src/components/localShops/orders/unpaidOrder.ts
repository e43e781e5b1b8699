import { computed } from 'vue'
import type { LocalOrder } from '@/api/localOrders'
import { useLeave } from '@/components/form/useLeave'
import { useBusy } from '@/core/busy'
import { useCountdown } from '@/core/countdown'
import { formatDateTime } from '@/core/dates'
import { useLoaded } from '@/core/loaded'
import { isTaken, needData, type ApiResponse, type Id } from '@/core/request'
import { onPageReturn } from '@/kit/page'

interface OrderServer<Order> {
  get: (id: Id) => Promise<ApiResponse<Order>>
  cancel: (order: { orderId: Id }) => Promise<ApiResponse>
  /** Every time when the order has come. */
  found?: (order: Order) => unknown
}

/** An order that waits for its payment, how long it still does, and its cancellation. */
export function useUnpaidOrder<Order extends LocalOrder>(orderId: Id, server: OrderServer<Order>) {
  const { left, start } = useCountdown()
  const loaded = useLoaded(async () => {
    const order = await needData(server.get(orderId))
    server.found?.(order)
    // Its deadline alone does not make a cancelled order one that can be paid.
    const end = Number(order.payStatus) === 1 ? Date.parse(formatDateTime(order.timeoutDate).replace(' ', 'T')) : 0
    start(Math.max(0, (end - Date.now()) / 1000) || 0)
    return order
  })
  onPageReturn(loaded.load)

  const leave = useLeave()
  const [cancel, isCancelling] = useBusy(async () => {
    if (await isTaken(server.cancel({ orderId }), loaded.load)) await leave('订单已取消')
  })
  return {
    loaded,
    order: loaded.data,
    /** In seconds, and as minutes and seconds. */
    left,
    clock: computed(() => [Math.floor(left.value / 60), left.value % 60].map((part) => String(part).padStart(2, '0')).join(':')),
    cancel,
    isCancelling,
  }
}
