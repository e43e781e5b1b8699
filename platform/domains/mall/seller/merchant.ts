import type { Platform } from '../../../platform'
import { shops } from '../records/goods'
import { ship } from '../course/orderLife'
import { newWaybill, sendParcel } from '../course/parcels'
import { returnAddressOf } from '../course/places'
import type { Order } from '../records/orders'
import { agree, isServeOpen, payRefund, refuseServe, replace, takeBack, wayOf, type ServeCase } from '../course/serveLife'

/** The platform plays the shops that nobody runs. Those with an owner wait for what is done in the seller console. */
const isPlayed = ({ db }: Platform, { storeId }: Order) => !db(shops).get(storeId)?.ownerId

const SHIP_AFTER = 12_000
const ANSWER_AFTER = 8_000
const PAY_AFTER = 5_000
const HAND_IN_AFTER = 15_000

/** Sends what is paid. Goods under an application for a refund stay where they are. */
export function shipSoon(platform: Platform, order: Order) {
  if (!isPlayed(platform, order)) return
  platform.schedule.after(SHIP_AFTER, () => {
    const lines = order.lines.filter(({ status, serves }) => status === 1 && !serves.some(isServeOpen))
    if (!lines.length) return
    // Goods of a warehouse are picked up there.
    if (order.kind === 'warehouse') return ship(lines)
    const journey = { from: returnAddressOf(order.storeId).cityName, to: order.receiver.city_name ?? '' }
    ship(lines, sendParcel(platform, newWaybill(), journey))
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

type Move = (platform: Platform, found: ServeCase) => void

/** What the shop does next, and after how long. Nothing while it is the buyer's turn. */
function nextMove({ order: { kind }, serve }: ServeCase): [ms: number, move: Move] | undefined {
  const { type, step, sentBack } = serve
  const way = wayOf(kind, type)
  if (step === 'applied') return [ANSWER_AFTER, answer]
  if (step === 'agreed' && way === 'refund') return [PAY_AFTER, payRefund]
  // The buyer hands the goods in where they were picked up.
  if (step === 'agreed' && kind === 'warehouse') return [HAND_IN_AFTER, takeBack]
  if (step === 'sentBack' && sentBack?.isSigned) return [0, takeBack]
  if (step === 'returned' && way === 'return') return [PAY_AFTER, payRefund]
  if (step === 'returned') return [SHIP_AFTER, (platform, found) => replace(platform, found, newWaybill())]
  return undefined
}

/** Goes on with an application for as long as it is the shop's turn. */
export function serveSoon(platform: Platform, found: ServeCase) {
  const next = isPlayed(platform, found.order) && nextMove(found)
  if (!next) return
  const [ms, move] = next
  const { step } = found.serve
  platform.schedule.after(ms, () => {
    // The buyer may have withdrawn it.
    if (found.serve.step !== step) return
    move(platform, found)
    serveSoon(platform, found)
  })
}
