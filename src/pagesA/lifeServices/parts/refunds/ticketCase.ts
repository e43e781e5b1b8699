import { getCityOrderDetail } from '@/api/lifeServicesOrders'
import { onVisibleAgain } from '@/kit/visibility'
import { useLoaded } from '@/core/loaded'
import { needData } from '@/core/request'
import { usePage } from '@/kit/page'
import { afterSalesCaseOf } from '../orders/tickets'

/** The latest refund or after-sales request for the ticket in the page's address. */
export function useTicketCase() {
  const { orderId = '', osaIndex = '' } = usePage().query
  const loaded = useLoaded(async () => {
    const order = await needData(getCityOrderDetail(orderId))
    const ticket = order.qmOrderOsa[Number(osaIndex)]
    return ticket && afterSalesCaseOf(order, ticket)
  })
  onVisibleAgain(loaded.load)
  return loaded
}
