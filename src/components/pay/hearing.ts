/** A pay app tells the phone of a payment some seconds before the pay company tells the server. */
import { listDealerOrders } from '@/api/dealer'
import { listCityOrders } from '@/api/lifeServicesOrders'
import { getOrderById, listOrders } from '@/api/orders'
import type { PayData, PayType } from '@/api/pay'
import { listTakeoutOrders } from '@/api/takeoutOrders'
import { getUserBalance } from '@/api/user'
import { getLiveBalance } from '@/api/wallet'
import { listWarehouseOrders } from '@/api/warehouse'
import { subtractDecimal } from '@/core/money'
import { dataOf, isSameId, type ApiRows, type Id } from '@/core/request'
import { pause } from '@/core/timing'

const PATIENCE = 10_000
const STEP = 1000
/** Back from another app, a phone's first request often hangs or fails: the next one asks anew, without a word. */
const quietly = { isQuiet: true, timeout: 3000 }

/** Whether the server has heard of the payment. Undefined: it cannot be asked about this one. */
type Question = () => Promise<boolean | undefined>

type OrderName = Exclude<PayData, { amount: number }>
interface Row {
  id: Id
  orderNumber: string
  payStatus?: unknown
}
const PAID = 2

const latest = { pageNum: 1, pageSize: 20 }
/** Where an order cannot be asked for by its name, it is among the latest: unpaid ones are soon closed. */
const findOrders: Record<Exclude<PayType, 'recharge' | 'liveGift'>, (order: OrderName) => Promise<ApiRows<Row>>> = {
  normal: ({ orderId }) => (orderId ? getOrderById(orderId, quietly) : listOrders(latest, { orderStatus: '' }, quietly)),
  warehouse: ({ orderNumber }) => listWarehouseOrders({ orderNumber }, quietly),
  dealer: () => listDealerOrders({ ...latest, orderStatus: '' }, quietly),
  takeout: () => listTakeoutOrders({ ...latest, orderStatus: '' }, quietly),
  lifeServices: () => listCityOrders({ ...latest, orderStatus: '' }, quietly),
}

function askForOrder(find: (order: OrderName) => Promise<ApiRows<Row>>, order: OrderName): Question {
  const { orderId, orderNumber: wanted } = order
  // The orders of several shops carry the number of their checkout in front.
  const isMeant = ({ id, orderNumber }: Row) => (wanted ? `${orderNumber}`.startsWith(wanted) : isSameId(id, orderId))
  return async () => {
    const rows = await dataOf(find(order), { quiet: true })
    if (!rows) return false
    const meant = rows.filter(isMeant)
    return meant.length ? meant.every(({ payStatus }) => Number(payStatus) === PAID) : undefined
  }
}

/** In yuan; a wallet that was never used may have no number. Undefined when the server did not say. */
const readBalance = {
  async recharge() {
    const held = await dataOf(getUserBalance(quietly), { quiet: true })
    return held === undefined ? undefined : Number(held?.number) || 0
  },
  async liveGift() {
    const held = await dataOf(getLiveBalance(quietly), { quiet: true })
    return held === undefined ? undefined : Number(held) || 0
  },
}

function askForRise(read: () => Promise<number | undefined>, amount: number): Question {
  const before = read()
  return async () => {
    const [held, now] = await Promise.all([before, read()])
    if (held === undefined) return undefined
    return now !== undefined && subtractDecimal(now, held) >= amount
  }
}

/**
 * Begin before the money can move. The returned function asks until the server has heard, and for the last time once
 * `patience` is over: all before may have hung.
 */
export function listenForPayment(type: PayType, { amount = 0, ...order }: OrderName & { amount?: number }) {
  const ask = type === 'recharge' || type === 'liveGift' ? askForRise(readBalance[type], amount) : askForOrder(findOrders[type], order)
  return async (patience = PATIENCE) => {
    for (const end = Date.now() + patience; ; await pause(STEP)) {
      const isLast = Date.now() >= end
      // A reply that nobody can read says nothing about the payment.
      const isHeard = await ask().catch(() => undefined)
      if (isHeard !== false || isLast) return isHeard
    }
  }
}
