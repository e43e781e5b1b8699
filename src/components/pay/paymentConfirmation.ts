/** Waits until the server knows of a payment. Pay apps report it to the phone some seconds earlier. */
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

const POLL_TIMEOUT_MS = 10_000
const POLL_INTERVAL_MS = 1000
/**
 * After a return from another app, the first request of a phone often hangs or fails. The next one follows soon, and no error is
 * shown.
 */
const quietOptions = { isQuiet: true, timeout: 3000 }

/** Resolves with whether the server knows of the payment. Undefined if that can't be found out. */
type PaymentCheck = () => Promise<boolean | undefined>

type OrderReference = Exclude<PayData, { amount: number }>
interface Row {
  id: Id
  orderNumber: string
  payStatus?: unknown
}
const PAID = 2

const latest = { pageNum: 1, pageSize: 20 }
/** Where an order can't be requested by its id or number, the latest orders are enough, because unpaid orders are soon closed. */
const loadOrders: Record<Exclude<PayType, 'recharge' | 'liveGift'>, (order: OrderReference) => Promise<ApiRows<Row>>> = {
  normal: ({ orderId }) => (orderId ? getOrderById(orderId, quietOptions) : listOrders(latest, { orderStatus: '' }, quietOptions)),
  warehouse: ({ orderNumber }) => listWarehouseOrders({ orderNumber }, quietOptions),
  dealer: () => listDealerOrders({ ...latest, orderStatus: '' }, quietOptions),
  takeout: () => listTakeoutOrders({ ...latest, orderStatus: '' }, quietOptions),
  lifeServices: () => listCityOrders({ ...latest, orderStatus: '' }, quietOptions),
}

function createOrderCheck(find: (order: OrderReference) => Promise<ApiRows<Row>>, order: OrderReference): PaymentCheck {
  const { orderId, orderNumber: wanted } = order
  // With several shops, each order number starts with the number of the checkout.
  const matches = ({ id, orderNumber }: Row) => (wanted ? `${orderNumber}`.startsWith(wanted) : isSameId(id, orderId))
  return async () => {
    const rows = await dataOf(find(order), { quiet: true })
    if (!rows) return false
    const matching = rows.filter(matches)
    return matching.length ? matching.every(({ payStatus }) => Number(payStatus) === PAID) : undefined
  }
}

/** In yuan. A wallet that was never used may have no `number`. Undefined if the request fails. */
const readBalance = {
  async recharge() {
    const balance = await dataOf(getUserBalance(quietOptions), { quiet: true })
    return balance === undefined ? undefined : Number(balance?.number) || 0
  },
  async liveGift() {
    const balance = await dataOf(getLiveBalance(quietOptions), { quiet: true })
    return balance === undefined ? undefined : Number(balance) || 0
  },
}

function createBalanceCheck(read: () => Promise<number | undefined>, amount: number): PaymentCheck {
  const initialBalance = read()
  return async () => {
    const [initial, current] = await Promise.all([initialBalance, read()])
    if (initial === undefined) return undefined
    return current !== undefined && subtractDecimal(current, initial) >= amount
  }
}

/**
 * Call this before the payment starts, because it reads the balance first. The returned function asks the server until it knows
 * of the payment. After `timeout` milliseconds, it asks one last time, because all earlier requests may have hung.
 */
export function createPaymentPoll(type: PayType, { amount = 0, ...order }: OrderReference & { amount?: number }) {
  const check =
    type === 'recharge' || type === 'liveGift' ? createBalanceCheck(readBalance[type], amount) : createOrderCheck(loadOrders[type], order)
  return async (timeout = POLL_TIMEOUT_MS) => {
    for (const deadline = Date.now() + timeout; ; await pause(POLL_INTERVAL_MS)) {
      const isLast = Date.now() >= deadline
      // An unreadable reply says nothing about the payment.
      const isConfirmed = await check().catch(() => undefined)
      if (isConfirmed !== false || isLast) return isConfirmed
    }
  }
}
