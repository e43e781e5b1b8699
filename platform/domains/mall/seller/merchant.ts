import type { Platform } from '../../../platform'
import { shops } from '../records/goods'
import { receiverOf, ship } from '../course/orderLife'
import { newWaybill, sendParcel } from '../course/parcels'
import { returnAddressOf } from '../course/places'
import type { Order, OrderLine, ServeRecord } from '../records/orders'
import { warehouseStores } from '../records/stores'
import { agree, payRefund, refuseServe, replace, takeBack, type ServeCase } from '../course/serveLife'
import { isInService, wayOf } from '../course/serveSteps'

/** Until the goods of a mall order leave, its address can still be changed. */
const SHIP_AFTER = { mall: 120_000, dealer: 12_000, warehouse: 12_000 }
const REPLACE_AFTER = 12_000
const ANSWER_AFTER = 8_000
const PAY_AFTER = 5_000
const HAND_IN_AFTER = 15_000

/** The platform plays the shops and warehouses that nobody runs, and the sellers of agents' goods. */
function isPlayed({ db }: Platform, { kind, storeId }: Order): boolean {
  if (kind === 'dealer') return true
  const shop = kind === 'mall' ? db(shops).get(storeId) : db(warehouseStores).get(storeId)
  return !shop?.ownerId
}

/** Sends what is paid, in a parcel to each receiver. Goods under an application for a refund stay where they are. */
export function shipSoon(platform: Platform, order: Order) {
  if (!isPlayed(platform, order)) return
  platform.schedule.after(SHIP_AFTER[order.kind], () => {
    const waiting = order.lines.filter((line) => line.status === 1 && !isInService(line))
    // Goods of a warehouse are picked up there.
    if (order.kind === 'warehouse') return ship(platform, waiting)
    const byReceiver = new Map<string, OrderLine[]>()
    for (const line of waiting) {
      const receiver = JSON.stringify(receiverOf(order, line))
      byReceiver.set(receiver, [...(byReceiver.get(receiver) ?? []), line])
    }
    for (const lines of byReceiver.values()) {
      const journey = { from: returnAddressOf(platform, order).cityName, to: receiverOf(order, lines[0]!).city_name ?? '' }
      ship(platform, lines, sendParcel(platform, newWaybill(), journey))
    }
  })
}

function answer(platform: Platform, found: ServeCase) {
  const { order, line, serve } = found
  const isDearer = Number(serve.wantedGoods?.skuPrice ?? 0) > Number(line.goods.skuPrice)
  if (serve.supplement.includes('拒绝')) refuseServe(platform, found, '经核实，商品不符合售后条件')
  else if (isDearer) refuseServe(platform, found, '换货商品的价格高于原商品，请重新下单购买')
  else return agree(platform, found)
  if (line.status === 1) shipSoon(platform, order)
}

/** After a refund of a part, the goods go out all the same. */
function pay(platform: Platform, found: ServeCase) {
  payRefund(platform, found)
  if (found.line.status === 1) shipSoon(platform, found.order)
}

interface NextMove {
  after: number
  /** Refunds are paid by the platform, whoever runs the shop. */
  isPlatforms?: true
  move: (platform: Platform, found: ServeCase) => void
}

/** What follows on the shop's side. Nothing while it is the buyer's turn. */
function nextMove({ order: { kind }, serve }: ServeCase): NextMove | undefined {
  const { type, step, sentBack } = serve
  const way = wayOf(kind, type)
  if (step === 'applied') return { after: ANSWER_AFTER, move: answer }
  if (step === 'agreed' && way === 'refund') return { after: PAY_AFTER, isPlatforms: true, move: pay }
  // The buyer hands the goods in where they were picked up.
  if (step === 'agreed' && kind === 'warehouse') return { after: HAND_IN_AFTER, move: takeBack }
  if (step === 'sentBack' && sentBack?.isSigned) return { after: 0, move: takeBack }
  if (step === 'returned' && way === 'return') return { after: PAY_AFTER, isPlatforms: true, move: pay }
  if (step === 'returned') return { after: REPLACE_AFTER, move: (platform, found) => replace(platform, found, newWaybill()) }
  return undefined
}

const followed = new WeakSet<ServeRecord>()

/** Goes on with an application for as long as it is the shop's or the platform's turn. */
export function serveSoon(platform: Platform, found: ServeCase, delay = 0) {
  followed.add(found.serve)
  const next = nextMove(found)
  if (!next || !(next.isPlatforms || isPlayed(platform, found.order))) return
  const { step } = found.serve
  platform.schedule.after(next.after + delay, () => {
    // The buyer may have withdrawn it, or the shop's owner decided.
    if (found.serve.step !== step) return
    next.move(platform, found)
    serveSoon(platform, found)
  })
}

const LOOK_AROUND = 120_000

/** Demo records begin in the middle of their course. They go on some time after somebody has looked at them. */
export function resume(platform: Platform, found: ServeCase) {
  if (!followed.has(found.serve)) serveSoon(platform, found, LOOK_AROUND)
}
