import type { Position } from '@/kit/device/location'
import { table } from '../../../records'
import type { LocalOrderRecord } from '../../localShops/records'
import type { LocalAfterSalesCase } from '../../localShops/afterSales'
import type { Cents } from '../../money/cents'
import { makeDemoOrders } from './demoOrders'
import type { TransType } from './shops'

/**
 * 1 not accepted yet, 2 accepted, 3 the rider is on the way to the shop, 4 on the way to the buyer, 5 delivered,
 * 6 complete, 7 cancelled, 8 cannot be delivered, 21 ready, 22 the shop delivers, 23 waits to be collected.
 */
export type TakeoutStatus = 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 21 | 22 | 23

export interface Receiver extends Position {
  addressId: number
  consignee: string
  phone: string
  address: string
}

export interface Rider {
  name: string
  phone: string
  pic: string
}

/** A buyer's request: `cancel` for the whole order before it is ready, `refund` for some of its goods. */
export interface AfterSalesCase extends LocalAfterSalesCase {
  kind: 'cancel' | 'refund'
  lines: { lineId: number; num: number; amount: Cents }[]
}

export interface TakeoutOrder extends LocalOrderRecord {
  status: TakeoutStatus
  transType: TransType
  packFee: Cents
  deliveryFee: Cents
  /** Absent when the buyer collects the order. */
  receiver?: Receiver
  km: number
  /** The slot that the buyer has chosen; empty means as soon as possible. */
  reserveDeliveryTime: string
  selfTakeTime: string
  selfTakePhone: string
  /** Start of the booked slot; 0 means as soon as possible. */
  startsAt: number
  expectAt: number
  cutleryNum: number
  /** The shop's short number for the order, and the code that the buyer shows to collect it. */
  pickNo: string
  pickCode: string
  acceptedAt: number
  readyAt: number
  leftAt: number
  arrivedAt: number
  rider?: Rider
  serves: AfterSalesCase[]
  /** Whether the shop's owner has been paid. */
  isSettled: boolean
  /** Who will take the medicine, and for which illnesses, by the goods' id. */
  prescription?: { personId: number; illnesses: Record<number, string[]> }
  /** Increased whenever the order moves on, which cancels the steps scheduled before. */
  revision: number
}

export const takeoutOrders = table<TakeoutOrder>('takeoutOrders', makeDemoOrders)

export interface MedicinePerson {
  id: number
  userId: number
  name: string
  idCard: string
  phone: string
  /** 1 the user, 2 a parent; 3 and 4 another person. */
  relation: number
  /** The health information, as the app sends it. */
  health: Record<string, unknown>
}

export const medicinePersons = table<MedicinePerson>('medicinePersons', () => [
  { userId: 2, name: '陈默', idCard: '330106199208150013', phone: '13800000002', relation: 1, health: {} },
])
