/** The state of a takeout order, read from its codes. Buyers and merchants see different texts for it. */
import type { LocalOrder, LocalOrderInfo } from '@/api/localOrders'

const payStates = { 1: 'unpaid', 3: 'cancelled', 4: 'refunded', 5: 'expired' } as const

/** For a paid order. */
const paidStates = {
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

export type TakeoutState = (typeof payStates)[keyof typeof payStates] | (typeof paidStates)[keyof typeof paidStates]

/** Undefined for unknown codes. */
export function stateOf({ payStatus, orderStatus }: Pick<LocalOrder, 'payStatus' | 'orderStatus'>): TakeoutState | undefined {
  const [states, code]: [Record<number, TakeoutState>, unknown] =
    Number(payStatus) === 2 ? [paidStates, orderStatus] : [payStates, payStatus]
  return states[Number(code)]
}

/** The delivery or pickup time that the buyer has chosen, as written on the slot. Empty for an order to be delivered at once. */
export function chosenTime(info?: Pick<LocalOrderInfo, 'transType' | 'selfTakeTime' | 'reserveDeliveryTime'>): string {
  const time = Number(info?.transType) === 3 ? info?.selfTakeTime : info?.reserveDeliveryTime
  return !time || time.includes('立即') ? '' : time
}
