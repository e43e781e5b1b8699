import { computed, watch } from 'vue'
import { getCityOrderByNumber, getCityOrderDetail } from '@/api/lifeServicesOrders'
import { useBusy } from '@/core/busy'
import { useLoaded } from '@/core/loaded'
import { dataOf, isSameId, needData } from '@/core/request'
import { nav } from '@/kit/nav'
import { ORDER_DETAIL } from '../orders/orderPages'
import { allowedActions } from '../orders/tickets'

/** An order that was just paid: opens it, and tells whether an appointment is still needed. */
export function usePaidOrder(orderNumber: () => string | undefined) {
  const loaded = useLoaded(async () => {
    const number = orderNumber()
    if (!number) return undefined
    const { id } = await needData(getCityOrderByNumber(number))
    return needData(getCityOrderDetail(id))
  })
  watch(orderNumber, loaded.load)
  /** Until the new order has loaded, `data` may hold the order of an earlier purchase. */
  const order = computed(() => (isSameId(loaded.data.value?.orderNumber, orderNumber()) ? loaded.data.value : undefined))

  /**
   * The server creates the tickets after the payment. While they are missing, show the hint to everybody rather than to nobody.
   */
  const needsBooking = computed(
    () => !order.value?.qmOrderOsa?.length || order.value.qmOrderOsa.some((ticket) => allowedActions(ticket, '预约上门时间').length),
  )
  const [openOrder, isOpening] = useBusy(async () => {
    const isStillHere = nav.rememberPage()
    const found = order.value ?? (await dataOf(getCityOrderByNumber(orderNumber() ?? '')))
    if (found && isStillHere()) nav.redirect(ORDER_DETAIL, { orderId: found.id })
  })
  return { needsBooking, openOrder, isOpening }
}
