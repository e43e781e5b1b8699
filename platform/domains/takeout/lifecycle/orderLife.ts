/** The life cycle of a paid order, which the shop, the rider or the platform moves on. */
import { randomInt } from 'node:crypto'
import type { Position } from '@/kit/device/location'
import type { Platform } from '../../../platform'
import { totalDue } from '../../localShops/orders'
import { isServeOpen } from '../../localShops/afterSales'
import type { Cents } from '../../money/cents'
import { balanceOf, adjustBalance } from '../../money/wallet'
import { findRoute } from '../../places/map/town'
import { riders } from '../records/demoOrders'
import type { TakeoutOrder, TakeoutStatus } from '../records/orders'
import { takeoutShops, type TransType } from '../records/shops'

const SECOND = 1000
const RIDE_DURATION = 45 * SECOND

/** The states that an order of a simulated shop passes through, each with its delay after the previous one. */
const simulatedSteps: Record<TransType, [status: TakeoutStatus, after: number][]> = {
  1: [
    [2, 5 * SECOND],
    [3, 8 * SECOND],
    [4, 15 * SECOND],
    [5, RIDE_DURATION],
    [6, 15 * SECOND],
  ],
  2: [
    [2, 5 * SECOND],
    [21, 12 * SECOND],
    [22, 5 * SECOND],
    [6, RIDE_DURATION],
  ],
  3: [
    [2, 5 * SECOND],
    [23, 12 * SECOND],
    [6, 90 * SECOND],
  ],
}

const ownerOf = ({ db }: Platform, { shopId }: TakeoutOrder) => db(takeoutShops).get(shopId)?.ownerId

export const isSimulated = (platform: Platform, order: TakeoutOrder) => !ownerOf(platform, order)

/** An order is on hold while the buyer's request to cancel it is open. */
export const isOnHold = ({ serves }: TakeoutOrder) => serves.some((serve) => serve.kind === 'cancel' && isServeOpen(serve))

/** The shop's income from an order. The delivery fee is only included if the shop delivers itself. */
export const incomeOf = (order: TakeoutOrder): Cents => totalDue(order) - order.refunded - (order.transType === 1 ? order.deliveryFee : 0)

/** Pays the shop's owner for a completed order. */
function settle(platform: Platform, order: TakeoutOrder) {
  const owner = ownerOf(platform, order)
  if (order.isSettled || !owner) return
  order.isSettled = true
  adjustBalance(platform, owner, incomeOf(order), 1, `外卖收入 订单${order.orderNumber}`)
}

/** Takes the owner's income back for a refund, as far as the wallet's balance allows. */
export function reclaimIncome(platform: Platform, order: TakeoutOrder, amount: Cents) {
  const owner = ownerOf(platform, order)
  if (!order.isSettled || !owner) return
  adjustBalance(platform, owner, -Math.min(amount, balanceOf(platform, owner)), 2, `外卖退款给顾客 订单${order.orderNumber}`)
}

export function changeStatus(platform: Platform, order: TakeoutOrder, status: TakeoutStatus) {
  const now = platform.schedule.now()
  order.status = status
  order.revision += 1
  if (status === 2) order.acceptedAt = now
  if (status === 3) order.rider = riders[randomInt(riders.length)]!
  if ([4, 21, 23].includes(status)) order.readyAt ||= now
  if (status === 4 || status === 22) order.leftAt = now
  if (status === 5 || status === 6) order.arrivedAt ||= now
  if (status === 6) settle(platform, order)
}

/** Moves orders of simulated shops on automatically. Booked orders wait for their time. */
export function scheduleNextStep(platform: Platform, order: TakeoutOrder) {
  if (!isSimulated(platform, order) || order.pay !== 'paid' || isOnHold(order)) return
  const steps = simulatedSteps[order.transType]
  const at = steps.findIndex(([status]) => status === order.status)
  const next = steps[at + 1]
  if (!next || (at < 0 && order.status !== 1)) return
  const [status, after] = next
  order.revision += 1
  const { revision } = order
  const wait = order.status === 2 ? order.startsAt - platform.schedule.now() : 0
  platform.schedule.after(Math.max(after, wait), () => {
    if (order.revision !== revision || isOnHold(order)) return
    changeStatus(platform, order, status)
    scheduleNextStep(platform, order)
  })
}

/** The rider's position: near the shop, on the streets to the buyer, or at the buyer's address. */
export function findRiderPosition({ status, receiver, leftAt }: TakeoutOrder, shop: Position, now: number): Position | undefined {
  if (!receiver) return undefined
  if (status === 3) return { longitude: shop.longitude + 0.002, latitude: shop.latitude + 0.0015 }
  if (status === 5) return { longitude: receiver.longitude, latitude: receiver.latitude }
  if (status !== 4) return undefined
  const route = findRoute(shop, receiver)
  return route[Math.min(route.length - 1, Math.floor(((now - leftAt) / RIDE_DURATION) * route.length))]
}
