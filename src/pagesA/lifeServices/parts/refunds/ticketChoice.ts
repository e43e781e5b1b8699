import { computed, ref } from 'vue'
import { getCityOrderDetail, type ServiceTicket } from '@/api/lifeServicesOrders'
import { useLoaded } from '@/core/loaded'
import { needData, type Id } from '@/core/request'
import { usePage } from '@/kit/page'

export const blueTick = '/static/lifeServices/carCheckbox_check_blue.png'

/** The tickets of an order for which the buyer can request a refund. The ticket in the page's address is preselected. */
export function useTicketChoice(isListed: (ticket: ServiceTicket) => boolean) {
  const { orderId = '', osaIndex = '' } = usePage().query
  const chosenIds = ref<Id[]>([])
  let isFirstLoad = true
  const loaded = useLoaded(async () => {
    const { storeName, qmOrderOsa } = await needData(getCityOrderDetail(orderId))
    if (isFirstLoad)
      chosenIds.value = qmOrderOsa.filter((ticket, index) => String(index) === osaIndex && isListed(ticket)).map(({ id }) => id)
    isFirstLoad = false
    return { storeName, tickets: qmOrderOsa.filter(isListed) }
  })
  /** In the order of the list. */
  const orderOsaIds = computed(() => (loaded.data.value?.tickets ?? []).map(({ id }) => id).filter((id) => chosenIds.value.includes(id)))
  return { orderId, loaded, choice: loaded.data, chosenIds, orderOsaIds }
}
