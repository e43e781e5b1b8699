import { ref } from 'vue'
import { getMyUsedCarReservation } from '@/api/carReservations'
import { dataOf, type Id } from '@/core/request'
import { isUpcoming } from '../reservationStates'
import type { ViewingTime } from './ViewingTimeSheet.vue'

/** The buyer's upcoming visit for a car. A past or cancelled visit does not prevent a new booking. */
export function useBookedVisit(prodId: Id) {
  const booked = ref<ViewingTime>()
  async function loadBooked() {
    const visit = await dataOf(getMyUsedCarReservation({ prodId }), { quiet: true })
    if (visit !== undefined) booked.value = visit && isUpcoming(visit) ? visit : undefined
  }
  void loadBooked()
  return { booked, loadBooked }
}
