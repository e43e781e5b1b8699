import type { RedemptionOrder } from '@/api/lifeStoreOrders'
import { isSameId } from '@/core/request'

export const WAITING = '待核销'
const texts: Partial<Record<number, string>> = { 0: WAITING, 1: WAITING, 3: WAITING, 6: WAITING, 4: '已核销', 5: '已核销', 7: '已退款' }

/** The state of the item's last ticket. Empty if that was cancelled or is disputed. */
export function redemptionText(
  { qmOrderOsaList }: Pick<RedemptionOrder, 'qmOrderOsaList'>,
  { id }: Pick<RedemptionOrder['childOrderList'][number], 'id'>,
) {
  const ticket = (qmOrderOsaList ?? []).findLast(({ childOrderId }) => isSameId(childOrderId, id))
  return texts[Number(ticket?.status ?? 0)] ?? ''
}
