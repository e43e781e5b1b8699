import { getCityOrderDetail } from '@/api/lifeServicesOrders'
import { onSeenAgain } from '@/kit/inSight'
import { useLoaded } from '@/core/loaded'
import { needData } from '@/core/request'
import { usePage } from '@/kit/page'
import { serveOrderOf } from '../orders/tickets'

/** What the buyer has applied for with the ticket of this page. */
export function useTicketCase() {
  const { orderId = '', osaIndex = '' } = usePage().query
  const loaded = useLoaded(async () => {
    const order = await needData(getCityOrderDetail(orderId))
    const ticket = order.qmOrderOsa[Number(osaIndex)]
    return ticket && serveOrderOf(order, ticket)
  })
  onSeenAgain(loaded.load)
  return loaded
}
