/** What the page with the map says about an order that a rider brings. */
import type { LocalOrder } from '@/api/localOrders'
import { knownPosition } from '@/core/mapService'
import { caseOperation, expectedTime, isOffered, type Operation } from './orderTexts'

/** Each as far as it is known: there is a rider only while one is on the way. */
export const placesOf = ({ qmOrderInfo: info }: LocalOrder) => ({
  shop: knownPosition(info?.storeLongitude, info?.storeLatitude),
  end: knownPosition(info?.longitude, info?.latitude),
  rider: knownPosition(info?.riderLongitude, info?.riderLatitude),
})

export const isLate = ({ qmOrderInfo }: LocalOrder) => String(qmOrderInfo?.isExpect) === '1'
const isInTime = ({ qmOrderInfo }: LocalOrder) => String(qmOrderInfo?.isExpect) === '0'

/** When the order is expected; empty when nobody knows. */
export function expectedText(order: LocalOrder): string {
  const time = expectedTime(order)
  if (!time) return ''
  return isInTime(order) ? `预计${time}送达` : isLate(order) ? `已超时（原预计${time}前送达）` : ''
}

export function mapOperations(order: LocalOrder): Operation[] {
  const hasLeft = Number(order.orderStatus) > 2
  const earlierCase = caseOperation(order)
  const rows: [operation: Operation, isShown: boolean][] = [
    ['修改地址', !hasLeft && isInTime(order)],
    ['联系商家', true],
    ['联系骑士', hasLeft],
    ['取消订单', !hasLeft],
    ['申请售后', isLate(order) || earlierCase.length > 0],
    ['催单', true],
  ]
  return [...rows.flatMap(([operation, isShown]) => (isShown && isOffered(operation, order) ? [operation] : [])), ...earlierCase]
}
