/** Where a takeout order stands, read from its codes. Buyers and merchants each word it in their own way. */
import type { LocalOrder, LocalOrderInfo } from '@/api/localOrders'

const payStates = { 1: 'unpaid', 3: 'cancelled', 4: 'refunded', 5: 'expired' } as const

/** Of a paid order. */
const courseStates = {
  1: 'placed',
  2: 'accepted',
  3: 'riderComing',
  4: 'riderLeft',
  5: 'delivered',
  6: 'complete',
  7: 'calledOff',
  8: 'undeliverable',
  21: 'ready',
  22: 'shopDelivers',
  23: 'toCollect',
} as const

export type TakeoutState = (typeof payStates)[keyof typeof payStates] | (typeof courseStates)[keyof typeof courseStates]

/** Undefined for codes that nobody knows. */
export function stateOf({ payStatus, orderStatus }: Pick<LocalOrder, 'payStatus' | 'orderStatus'>): TakeoutState | undefined {
  const [states, code]: [Record<number, TakeoutState>, unknown] =
    Number(payStatus) === 2 ? [courseStates, orderStatus] : [payStates, payStatus]
  return states[Number(code)]
}

/** The day and time that a buyer has chosen, in the words of the slot; empty for an order that comes at once. */
export function chosenTime(info?: Pick<LocalOrderInfo, 'transType' | 'selfTakeTime' | 'reserveDeliveryTime'>): string {
  const time = Number(info?.transType) === 3 ? info?.selfTakeTime : info?.reserveDeliveryTime
  return !time || time.includes('立即') ? '' : time
}
