/** What the checkout of one takeout shop sends. */
import type { BasketItem } from '@/api/basket'
import type { TakeoutBuyRequest } from '@/api/takeout'
import type { Id } from '@/core/request'
import { toBuyList } from './basket'

export interface CheckoutWishes {
  rows: readonly BasketItem[]
  couponId?: Id
  addressId?: Id
  isCollected: boolean
  /** Empty for a delivery at once. */
  time: string
  /** For a pick-up. */
  phone: string
  cutlery: number
  notes?: string
}

export function toOrder({ rows, couponId, addressId, isCollected, time, phone, cutlery, notes }: CheckoutWishes): TakeoutBuyRequest {
  return {
    buyList: toBuyList(rows),
    receiverInfo: { confirm_id: (!isCollected && addressId) || '' },
    submit: 1,
    couponId,
    selfTake: isCollected ? 1 : '',
    selfTakeTime: isCollected ? time : '',
    selfTakePhone: isCollected ? phone : '',
    reserveDeliveryTime: isCollected ? '' : time,
    cutleryNum: cutlery,
    remark: notes,
  }
}

/** 09:05 */
export const clockOf = (time: Date) => [time.getHours(), time.getMinutes()].map((part) => String(part).padStart(2, '0')).join(':')
