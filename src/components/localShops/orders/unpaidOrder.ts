import { computed, ref } from 'vue'
import type { LocalOrder } from '@/api/localOrders'
import { useLeave } from '@/components/form/useLeave'
import { useBusy } from '@/core/busy'
import { useCountdown } from '@/core/countdown'
import { readTime } from '@/core/dates'
import { useLoaded } from '@/core/loaded'
import { formatPlayTime } from '@/core/playTime'
import { isTaken, needData, type ApiResponse, type Id } from '@/core/request'
import { nav } from '@/kit/nav'
import { onPageReturn, usePage } from '@/kit/page'

interface OrderServer<Order> {
  get: (id: Id) => Promise<ApiResponse<Order>>
  cancel: (order: { orderId: Id }) => Promise<ApiResponse>
  /** The page of an order that was paid or cancelled in the meantime, perhaps on another phone; it takes the place of this one. */
  movedTo?: (order: Order) => string | undefined
}

/** An order that waits for its payment, how long it still does, and its cancellation. */
export function useUnpaidOrder<Order extends LocalOrder>(orderId: Id, server: OrderServer<Order>) {
  const { isTop } = usePage()
  const { left, start } = useCountdown()
  const loaded = useLoaded(async () => {
    const order = await needData(server.get(orderId))
    const page = server.movedTo?.(order)
    if (page && isTop.value) nav.redirect(page, { orderId })
    // Its deadline alone does not make a cancelled order one that can be paid.
    const end = Number(order.payStatus) === 1 ? readTime(order.timeoutDate) : 0
    start(Math.max(0, (end - Date.now()) / 1000) || 0)
    return order
  })
  onPageReturn(loaded.load)

  const isAsking = ref(false)
  const leave = useLeave()
  const [cancel, isCancelling] = useBusy(async () => {
    isAsking.value = false
    if (await isTaken(server.cancel({ orderId }), loaded.load)) await leave('订单已取消')
  })
  return {
    loaded,
    order: loaded.data,
    /** In seconds, and as minutes and seconds. */
    left,
    clock: computed(() => formatPlayTime(left.value)),
    /** Whether the page's dialog asks before it cancels. */
    isAsking,
    cancel,
    isCancelling,
  }
}
