import { cancelUsedCarReservation, type CarReservation } from '@/api/carReservations'
import { getUsedCarStore } from '@/api/carStores'
import { dataOf, succeeds, type Id } from '@/core/request'
import { confirmDialog, maskWhile, toast } from '@/kit/feedback'
import { callPhone } from '../callPhone'
import { todayLabel } from '../viewingDays'

/**
 * Cancels a visit after a confirmation. Resolves with true if it is cancelled. `onRefused` is called if the server refuses,
 * because the store may have changed the visit.
 */
export async function cancelVisit({ id, date, timeRange }: CarReservation, onRefused: () => void): Promise<boolean> {
  const content = `是否确定要取消${todayLabel(date)} ${timeRange}的看车预约？`
  if (!(await confirmDialog({ title: '取消预约', content }))) return false
  if (!(await succeeds(maskWhile(cancelUsedCarReservation({ id })), onRefused))) return false
  toast('取消成功')
  return true
}

/** A reservation has the buyer's phone number, but not the store's. */
export async function callStoreOf({ sellerId }: { sellerId: Id }) {
  const store = await dataOf(maskWhile(getUsedCarStore(sellerId)))
  if (store) await callPhone(store.phone)
}
