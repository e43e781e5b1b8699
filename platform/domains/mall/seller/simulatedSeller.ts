import type { Platform } from '../../../platform'
import { shops } from '../records/goods'
import { receiverOf, markShipped } from '../lifecycle/orderLife'
import { createWaybill, sendParcel } from '../lifecycle/parcels'
import { returnAddressOf } from '../lifecycle/addresses'
import type { Order, OrderLine, ServeRecord } from '../records/orders'
import { warehouseStores } from '../records/stores'
import { agree, payRefund, refuseServe, sendReplacement, receiveReturn, type ServeCase } from '../lifecycle/afterSales'
import { hasOpenAfterSales, remedyOf } from '../lifecycle/afterSalesStatus'

/** Mall orders are sent later, so that there is time to change the address. */
const SHIP_AFTER = { mall: 120_000, dealer: 12_000, warehouse: 12_000 }
const REPLACE_AFTER = 12_000
const ANSWER_AFTER = 8_000
const PAY_AFTER = 5_000
const RETURN_AFTER = 15_000

/** Whether the platform acts as the seller: for shops and warehouses without an owner, and for all agency orders. */
function isSimulated({ db }: Platform, { kind, storeId }: Order): boolean {
  if (kind === 'dealer') return true
  const shop = kind === 'mall' ? db(shops).get(storeId) : db(warehouseStores).get(storeId)
  return !shop?.ownerId
}

/** Sends the paid goods, in one parcel per receiver. Lines with an open after-sales application are held back. */
export function scheduleShipping(platform: Platform, order: Order) {
  if (!isSimulated(platform, order)) return
  platform.schedule.after(SHIP_AFTER[order.kind], () => {
    const waiting = order.lines.filter((line) => line.status === 1 && !hasOpenAfterSales(line))
    // Warehouse goods are picked up, so there is no parcel.
    if (order.kind === 'warehouse') return markShipped(platform, waiting)
    const byReceiver = new Map<string, OrderLine[]>()
    for (const line of waiting) {
      const receiver = JSON.stringify(receiverOf(order, line))
      byReceiver.set(receiver, [...(byReceiver.get(receiver) ?? []), line])
    }
    for (const lines of byReceiver.values()) {
      const journey = { from: returnAddressOf(platform, order).cityName, to: receiverOf(order, lines[0]!).city_name ?? '' }
      markShipped(platform, lines, sendParcel(platform, createWaybill(), journey))
    }
  })
}

function decide(platform: Platform, found: ServeCase) {
  const { order, line, serve } = found
  const isDearer = Number(serve.wantedGoods?.skuPrice ?? 0) > Number(line.goods.skuPrice)
  if (serve.supplement.includes('拒绝')) refuseServe(platform, found, '经核实，商品不符合售后条件')
  else if (isDearer) refuseServe(platform, found, '换货商品的价格高于原商品，请重新下单购买')
  else return agree(platform, found)
  if (line.status === 1) scheduleShipping(platform, order)
}

/** Pays the refund. After a partial refund, goods that were not sent yet are still sent. */
function pay(platform: Platform, found: ServeCase) {
  payRefund(platform, found)
  if (found.line.status === 1) scheduleShipping(platform, found.order)
}

interface NextStep {
  after: number
  /** Refunds are paid by the platform, even for shops with an owner. */
  isPlatformStep?: true
  run: (platform: Platform, found: ServeCase) => void
}

/** The next step that the shop or the platform has to take. Undefined while it is the buyer's turn. */
function findNextStep({ order: { kind }, serve }: ServeCase): NextStep | undefined {
  const { type, step, sentBack } = serve
  const remedy = remedyOf(kind, type)
  if (step === 'applied') return { after: ANSWER_AFTER, run: decide }
  if (step === 'agreed' && remedy === 'refund') return { after: PAY_AFTER, isPlatformStep: true, run: pay }
  // Warehouse buyers return the goods in person.
  if (step === 'agreed' && kind === 'warehouse') return { after: RETURN_AFTER, run: receiveReturn }
  if (step === 'sentBack' && sentBack?.isSigned) return { after: 0, run: receiveReturn }
  if (step === 'returned' && remedy === 'return') return { after: PAY_AFTER, isPlatformStep: true, run: pay }
  if (step === 'returned') return { after: REPLACE_AFTER, run: (platform, found) => sendReplacement(platform, found, createWaybill()) }
  return undefined
}

const scheduled = new WeakSet<ServeRecord>()

/** Schedules the next step of an application, for as long as it is the shop's or the platform's turn. */
export function continueServe(platform: Platform, found: ServeCase, delay = 0) {
  scheduled.add(found.serve)
  const next = findNextStep(found)
  if (!next || !(next.isPlatformStep || isSimulated(platform, found.order))) return
  const { step } = found.serve
  platform.schedule.after(next.after + delay, () => {
    // Meanwhile the buyer may have withdrawn the application, or the shop's owner may have decided on it.
    if (found.serve.step !== step) return
    next.run(platform, found)
    continueServe(platform, found)
  })
}

const DEMO_DELAY = 120_000

/** Demo applications begin half-way through. Their next step is scheduled when the buyer or the seller first views them. */
export function resume(platform: Platform, found: ServeCase) {
  if (!scheduled.has(found.serve)) continueServe(platform, found, DEMO_DELAY)
}
