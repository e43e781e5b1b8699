import { ref } from 'vue'
import { getMyUsedCarReservation } from '@/api/carReservations'
import { dataOf, type Id } from '@/core/request'
import { isToCome } from '../reservationStates'
import type { ViewingTime } from './ViewingTimeSheet.vue'

/** The visit for which the buyer is expected: one that is over or off doesn't keep them from another. */
export function useBookedVisit(prodId: Id) {
  const booked = ref<ViewingTime>()
  async function loadBooked() {
    const visit = await dataOf(getMyUsedCarReservation({ prodId }), { quiet: true })
    if (visit !== undefined) booked.value = visit && isToCome(visit) ? visit : undefined
  }
  void loadBooked()
  return { booked, loadBooked }
}
