import type { StoreWriteOff } from '@/api/lifeStoreOrders'
import { isSameId } from '@/core/request'

export const WAITING = '待核销'
const texts: Partial<Record<number, string>> = { 0: WAITING, 1: WAITING, 3: WAITING, 6: WAITING, 4: '已核销', 5: '已核销', 7: '已退款' }

/** The latest of an item's tickets tells; nothing is said of one that is disputed or cancelled. */
export function writeOffText(
  { qmOrderOsaList }: Pick<StoreWriteOff, 'qmOrderOsaList'>,
  { id }: Pick<StoreWriteOff['childOrderList'][number], 'id'>,
) {
  const ticket = (qmOrderOsaList ?? []).findLast(({ childOrderId }) => isSameId(childOrderId, id))
  return texts[Number(ticket?.status ?? 0)] ?? ''
}
