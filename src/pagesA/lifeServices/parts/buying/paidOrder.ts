import { computed, watch } from 'vue'
import { getCityOrderByNumber } from '@/api/lifeServicesOrders'
import { useBusy } from '@/core/busy'
import { useLoaded } from '@/core/loaded'
import { needData } from '@/core/request'
import { nav } from '@/kit/nav'
import { ORDER_DETAIL } from '../orders/orderPages'
import { offered } from '../orders/tickets'

/** An order that has just been paid: the way to it, and whether somebody waits there for an appointment. */
export function usePaidOrder(orderNumber: () => string | undefined) {
  const loaded = useLoaded(async () => {
    const number = orderNumber()
    return number ? needData(getCityOrderByNumber(number)) : undefined
  })
  const { data: order, load } = loaded
  watch(orderNumber, load)

  const needsBooking = computed(() => order.value?.qmOrderOsa.some((ticket) => offered(ticket, '预约上门时间').length))
  const [openOrder, isOpening] = useBusy(async () => {
    if (!order.value) await load()
    if (order.value) nav.redirect(ORDER_DETAIL, { orderId: order.value.id })
  })
  return { needsBooking, openOrder, isOpening }
}
