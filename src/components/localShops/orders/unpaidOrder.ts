import { computed, ref } from 'vue'
import type { LocalOrder } from '@/api/localOrders'
import { useLeave } from '@/components/form/useLeave'
import { useBusy } from '@/core/busy'
import { useCountdown } from '@/core/countdown'
import { toTimestamp } from '@/core/dates'
import { useLoaded } from '@/core/loaded'
import { formatPlayTime } from '@/core/playTime'
import { succeeds, needData, type ApiResponse, type Id } from '@/core/request'
import { nav } from '@/kit/nav'
import { onPageReturn, usePage } from '@/kit/page'

interface OrderServer<Order> {
  get: (id: Id) => Promise<ApiResponse<Order>>
  cancel: (order: { orderId: Id }) => Promise<ApiResponse>
  /** The page that replaces this one if the order was paid or cancelled meanwhile, perhaps on another phone. */
  nextPage?: (order: Order) => string | undefined
}

/** An unpaid order, with the time left to pay it and its cancellation. */
export function useUnpaidOrder<Order extends LocalOrder>(orderId: Id, server: OrderServer<Order>) {
  const { isTop } = usePage()
  const { left, start } = useCountdown()
  const loaded = useLoaded(async () => {
    const order = await needData(server.get(orderId))
    const page = server.nextPage?.(order)
    if (page && isTop.value) nav.redirect(page, { orderId })
    // A cancelled order may still have a deadline, but can't be paid.
    const end = Number(order.payStatus) === 1 ? toTimestamp(order.timeoutDate) : 0
    start(Math.max(0, (end - Date.now()) / 1000) || 0)
    return order
  })
  onPageReturn(loaded.load)

  const isDialogOpen = ref(false)
  const leave = useLeave()
  const [cancel, isCancelling] = useBusy(async () => {
    isDialogOpen.value = false
    if (await succeeds(server.cancel({ orderId }), loaded.load)) await leave('订单已取消')
  })
  return {
    loaded,
    order: loaded.data,
    /** The time left in seconds, and as minutes and seconds. */
    left,
    clock: computed(() => formatPlayTime(left.value)),
    /** Whether the dialog that confirms the cancellation is open. */
    isDialogOpen,
    cancel,
    isCancelling,
  }
}
