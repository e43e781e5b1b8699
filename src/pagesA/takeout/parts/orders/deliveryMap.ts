/** What the map page shows about an order that a rider delivers. */
import type { LocalOrder } from '@/api/localOrders'
import { toPosition } from '@/core/mapService'
import { caseOperation, expectedTime, isOffered, type Operation } from './orderTexts'

/** Each position is undefined while it is unknown. The rider has one only during the delivery. */
export const positionsOf = ({ qmOrderInfo: info }: LocalOrder) => ({
  shop: toPosition(info?.storeLongitude, info?.storeLatitude),
  end: toPosition(info?.longitude, info?.latitude),
  rider: toPosition(info?.riderLongitude, info?.riderLatitude),
})

export const isLate = ({ qmOrderInfo }: LocalOrder) => String(qmOrderInfo?.isExpect) === '1'
const isInTime = ({ qmOrderInfo }: LocalOrder) => String(qmOrderInfo?.isExpect) === '0'

/** When the order is expected. Empty if that is unknown. */
export function expectedText(order: LocalOrder): string {
  const time = expectedTime(order)
  if (!time) return ''
  return isInTime(order) ? `预计${time}送达` : isLate(order) ? `已超时（原预计${time}前送达）` : ''
}

export function mapOperations(order: LocalOrder): Operation[] {
  const isRiderAssigned = Number(order.orderStatus) > 2
  const earlierCase = caseOperation(order)
  const rows: [operation: Operation, isShown: boolean][] = [
    ['修改地址', !isRiderAssigned && isInTime(order)],
    ['联系商家', true],
    ['联系骑士', isRiderAssigned],
    ['取消订单', !isRiderAssigned],
    ['申请售后', isLate(order) || earlierCase.length > 0],
    ['催单', true],
  ]
  return [...rows.flatMap(([operation, isShown]) => (isShown && isOffered(operation, order) ? [operation] : [])), ...earlierCase]
}
