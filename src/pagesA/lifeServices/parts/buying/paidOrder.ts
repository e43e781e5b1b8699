import { computed, watch } from 'vue'
import { getCityOrderByNumber, getCityOrderDetail } from '@/api/lifeServicesOrders'
import { useBusy } from '@/core/busy'
import { useLoaded } from '@/core/loaded'
import { dataOf, isSameId, needData } from '@/core/request'
import { nav } from '@/kit/nav'
import { ORDER_DETAIL } from '../orders/orderPages'
import { offered } from '../orders/tickets'

/** An order that has just been paid: the way to it, and whether somebody waits there for an appointment. */
export function usePaidOrder(orderNumber: () => string | undefined) {
  const loaded = useLoaded(async () => {
    const number = orderNumber()
    if (!number) return undefined
    const { id } = await needData(getCityOrderByNumber(number))
    return needData(getCityOrderDetail(id))
  })
  watch(orderNumber, loaded.load)
  /** Until it is there, that of an earlier purchase may be. */
  const order = computed(() => (isSameId(loaded.data.value?.orderNumber, orderNumber()) ? loaded.data.value : undefined))

  /** Tickets come once the payment has. So it is also said to who may not need it, rather than to nobody. */
  const needsBooking = computed(
    () => !order.value?.qmOrderOsa?.length || order.value.qmOrderOsa.some((ticket) => offered(ticket, '预约上门时间').length),
  )
  const [openOrder, isOpening] = useBusy(async () => {
    const found = order.value ?? (await dataOf(getCityOrderByNumber(orderNumber() ?? '')))
    if (found) nav.redirect(ORDER_DETAIL, { orderId: found.id })
  })
  return { needsBooking, openOrder, isOpening }
}
