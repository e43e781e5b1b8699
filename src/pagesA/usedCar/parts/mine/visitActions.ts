import { cancelUsedCarReservation, type CarReservation } from '@/api/carReservations'
import { getUsedCarStore } from '@/api/carStores'
import { dataOf, isTaken, type Id } from '@/core/request'
import { confirmDialog, maskWhile, toast } from '@/kit/feedback'
import { callPhone } from '../callPhone'
import { todayLabel } from '../viewingDays'

/** Asks first. Resolves with whether the visit is off; `lookAgain` when the store has changed it in the meantime. */
export async function cancelVisit({ id, date, timeRange }: CarReservation, lookAgain: () => void): Promise<boolean> {
  const content = `是否确定要取消${todayLabel(date)} ${timeRange}的看车预约？`
  if (!(await confirmDialog({ title: '取消预约', content }))) return false
  if (!(await isTaken(maskWhile(cancelUsedCarReservation({ id })), lookAgain))) return false
  toast('取消成功')
  return true
}

/** A reservation holds the buyer's own number, and not the store's. */
export async function callStoreOf({ sellerId }: { sellerId: Id }) {
  const store = await dataOf(maskWhile(getUsedCarStore(sellerId)))
  if (store) await callPhone(store.phone)
}
