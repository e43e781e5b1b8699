import { randomInt } from 'node:crypto'
import type { Position } from '@/kit/device/location'
import type { Platform } from '../../../platform'
import { toPay } from '../../localShops/orders'
import { isServeOpen } from '../../localShops/serves'
import type { Cents } from '../../money/cents'
import { balanceOf, moveMoney } from '../../money/wallet'
import { driveBetween } from '../../places/map/town'
import { riders } from '../records/demoOrders'
import type { TakeoutOrder, TakeoutStatus } from '../records/orders'
import { takeoutShops, type TransType } from '../records/shops'

/** What happens to a paid order on its way, whoever sets it off: the shop, the rider or the platform. */

const SECOND = 1000
const RIDE = 45 * SECOND

/** The states that an order passes when nobody runs its shop, and how long it stays in the one before. */
const courses: Record<TransType, [status: TakeoutStatus, after: number][]> = {
  1: [
    [2, 5 * SECOND],
    [3, 8 * SECOND],
    [4, 15 * SECOND],
    [5, RIDE],
    [6, 15 * SECOND],
  ],
  2: [
    [2, 5 * SECOND],
    [21, 12 * SECOND],
    [22, 5 * SECOND],
    [6, RIDE],
  ],
  3: [
    [2, 5 * SECOND],
    [23, 12 * SECOND],
    [6, 90 * SECOND],
  ],
}

const ownerOf = ({ db }: Platform, { shopId }: TakeoutOrder) => db(takeoutShops).get(shopId)?.ownerId

export const isPlayed = (platform: Platform, order: TakeoutOrder) => !ownerOf(platform, order)

/** Nothing is made while the buyer wants to cancel. */
export const isHeld = ({ serves }: TakeoutOrder) => serves.some((serve) => serve.kind === 'cancel' && isServeOpen(serve))

/** What the shop earns: the goods and their packing, and the delivery where it is the shop's. */
export const incomeOf = (order: TakeoutOrder): Cents => toPay(order) - order.refunded - (order.transType === 1 ? order.deliveryFee : 0)

/** Whoever runs the shop gets the money for an order that is complete. */
function settle(platform: Platform, order: TakeoutOrder) {
  const owner = ownerOf(platform, order)
  if (order.isSettled || !owner) return
  order.isSettled = true
  moveMoney(platform, owner, incomeOf(order), 1, `外卖收入 订单${order.orderNumber}`)
}

/** A later refund comes from the shop, as far as its wallet reaches. */
export function takeBack(platform: Platform, order: TakeoutOrder, amount: Cents) {
  const owner = ownerOf(platform, order)
  if (!order.isSettled || !owner) return
  moveMoney(platform, owner, -Math.min(amount, balanceOf(platform, owner)), 2, `外卖退款给顾客 订单${order.orderNumber}`)
}

export function enter(platform: Platform, order: TakeoutOrder, status: TakeoutStatus) {
  const now = platform.schedule.now()
  order.status = status
  order.turn += 1
  if (status === 2) order.acceptedAt = now
  if (status === 3) order.rider = riders[randomInt(riders.length)]!
  if ([4, 21, 23].includes(status)) order.readyAt ||= now
  if (status === 4 || status === 22) order.leftAt = now
  if (status === 5 || status === 6) order.arrivedAt ||= now
  if (status === 6) settle(platform, order)
}

/** Moves an order on by itself. What is booked waits for its time. */
export function goOn(platform: Platform, order: TakeoutOrder) {
  if (!isPlayed(platform, order) || order.pay !== 'paid' || isHeld(order)) return
  const course = courses[order.transType]
  const at = course.findIndex(([status]) => status === order.status)
  const next = course[at + 1]
  if (!next || (at < 0 && order.status !== 1)) return
  const [status, after] = next
  order.turn += 1
  const { turn } = order
  const wait = order.status === 2 ? order.startsAt - platform.schedule.now() : 0
  platform.schedule.after(Math.max(after, wait), () => {
    if (order.turn !== turn || isHeld(order)) return
    enter(platform, order, status)
    goOn(platform, order)
  })
}

/** Where the rider is now: on the way to the shop, and then along the streets to the buyer. */
export function riderAt({ status, receiver, leftAt }: TakeoutOrder, shop: Position, now: number): Position | undefined {
  if (!receiver) return undefined
  if (status === 3) return { longitude: shop.longitude + 0.002, latitude: shop.latitude + 0.0015 }
  if (status === 5) return { longitude: receiver.longitude, latitude: receiver.latitude }
  if (status !== 4) return undefined
  const way = driveBetween(shop, receiver)
  return way[Math.min(way.length - 1, Math.floor(((now - leftAt) / RIDE) * way.length))]
}
