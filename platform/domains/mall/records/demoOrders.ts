import type { OrderReceiverInfo } from '@/api/orders'
import type { Draft, Ground } from '../../../records'
import { demoUser } from '../../people/records'
import { userAddresses } from '../../places/addressBook'
import { warehouseStores } from './stores'
import { freightOf } from '../course/freight'
import { sumOf, toCents } from '../../money/cents'
import { parcelUnderWay } from '../course/parcels'
import { readReceiver } from '../course/places'
import type { LineStatus, Order, OrderLine, ServeRecord } from './orderTypes'
import { shelves, toGoodsInfo, type Kind } from './units'

const HOUR = 3600_000
const DAY = 24 * HOUR

type DemoServe = Pick<ServeRecord, 'type' | 'step'>

interface DemoLine {
  status: LineStatus
  num?: number
  isReviewed?: boolean
  /** How many parcels, each with the stages that it has passed. */
  parcels?: number[]
  serve?: DemoServe
}

interface DemoOrder {
  /** The mall's when absent. */
  kind?: Kind
  shopId: number
  hoursAgo: number
  /** Absent: nothing was paid. */
  isPaid?: true
  lines: DemoLine[]
}

const sent = { status: 2 as const, parcels: [4] }
const received = { status: 3 as const, parcels: [5] }
const paid = { isPaid: true as const }

/** One in every state that an order can be in, some of them with one line ahead of the other. */
const ordersOf = (shopId: number): DemoOrder[] => [
  { shopId: 3, hoursAgo: 2, lines: [{ status: 6 }, { status: 6, num: 2 }] },
  { shopId: 2, hoursAgo: 5, lines: [{ status: 6 }] },
  { shopId, hoursAgo: 9, ...paid, lines: [{ status: 1 }] },
  { shopId, hoursAgo: 20, ...paid, lines: [{ status: 1, num: 2 }, { status: 1 }] },
  { shopId, hoursAgo: 52, ...paid, lines: [{ status: 1, serve: { type: 1, step: 'applied' } }, { status: 1 }] },
  { shopId: 8, hoursAgo: 54, ...paid, lines: [sent] },
  { shopId: 12, hoursAgo: 60, ...paid, lines: [{ status: 2, num: 3, parcels: [5, 3] }, sent] },
  { shopId, hoursAgo: 80, ...paid, lines: [{ ...sent, serve: { type: 2, step: 'applied' } }] },
  { shopId: 10, hoursAgo: 100, ...paid, lines: [received, received] },
  { shopId: 2, hoursAgo: 120, ...paid, lines: [received] },
  { shopId: 5, hoursAgo: 150, ...paid, lines: [{ ...received, serve: { type: 2, step: 'agreed' } }] },
  { shopId: 6, hoursAgo: 170, ...paid, lines: [{ ...received, serve: { type: 3, step: 'replaced' } }, { ...received, isReviewed: true }] },
  { shopId: 9, hoursAgo: 200, ...paid, lines: [{ ...received, isReviewed: true }] },
  { shopId: 7, hoursAgo: 260, lines: [{ status: 4 }] },
  { shopId: 11, hoursAgo: 280, ...paid, lines: [{ status: 4 }] },
  { shopId, hoursAgo: 300, ...paid, lines: [{ status: 5, serve: { type: 1, step: 'done' } }] },
  { shopId: 13, hoursAgo: 320, ...paid, lines: [{ status: 5, parcels: [5], serve: { type: 2, step: 'done' } }, { ...received, isReviewed: true }] },
  { shopId: 14, hoursAgo: 340, ...paid, lines: [{ ...received, isReviewed: true, serve: { type: 3, step: 'done' } }, received] },
  { shopId: 15, hoursAgo: 360, ...paid, lines: [{ ...received, isReviewed: true, serve: { type: 1, step: 'refused' } }] },
  { shopId: 16, hoursAgo: 380, ...paid, lines: [{ status: 5 }] },
  { shopId: 17, hoursAgo: 400, ...paid, lines: [{ status: 7 }] },
]

/** Goods of a warehouse come in no parcel: they wait there. */
const warehouseOrders = (shopId: number): DemoOrder[] =>
  [
    { hoursAgo: 3, lines: [{ status: 6 as const, num: 2 }] },
    { hoursAgo: 26, ...paid, lines: [{ status: 1 as const }] },
    { hoursAgo: 50, ...paid, lines: [{ status: 2 as const, num: 2 }, { status: 2 as const }] },
    { hoursAgo: 130, ...paid, lines: [{ status: 3 as const }] },
    { hoursAgo: 310, lines: [{ status: 4 as const }] },
  ].map((order) => ({ kind: 'warehouse', shopId, ...order }))

const dealerOrders: DemoOrder[] = [
  { shopId: 5, hoursAgo: 6, lines: [{ status: 6 as const, num: 10 }] },
  { shopId: 7, hoursAgo: 30, ...paid, lines: [{ status: 1 as const, num: 20 }] },
  { shopId: 9, hoursAgo: 70, ...paid, lines: [{ ...sent, num: 12 }] },
  { shopId: 10, hoursAgo: 160, ...paid, lines: [{ ...received, num: 8 }] },
  { shopId: 12, hoursAgo: 330, ...paid, lines: [{ status: 5 as const, num: 5, parcels: [5], serve: { type: 2 as const, step: 'done' as const } }] },
].map((order) => ({ kind: 'dealer', ...order }))

const reasons = { 1: '不喜欢/不想要了', 2: '收到商品破损', 3: '尺码或规格不合适' }

function makeServe({ id, total, goods }: OrderLine, { type, step }: DemoServe, receiver: OrderReceiverInfo, orderedAt: number): ServeRecord {
  const [there, here] = ['杭州市', receiver.city_name ?? '']
  const hasGoneBack = type !== 1 && (step === 'replaced' || step === 'done')
  return {
    id: id * 100,
    type,
    step,
    price: type === 3 ? 0 : total,
    reason: reasons[type],
    supplement: '麻烦尽快处理，谢谢。',
    pictures: goods.skuPic,
    rejectReason: step === 'refused' ? '商品已使用，影响二次销售' : '',
    ...(type === 3 && { wantedGoods: goods, receiver }),
    ...(hasGoneBack && { sentBack: parcelUnderWay({ from: here, to: there }, 5, orderedAt + 3 * DAY) }),
    ...(hasGoneBack && type === 3 && { replacement: parcelUnderWay({ from: there, to: here }, step === 'done' ? 5 : 4, orderedAt + 5 * DAY) }),
    createdAt: orderedAt + 2 * DAY,
    reviewedAt: step === 'applied' ? 0 : orderedAt + 3 * DAY,
  }
}

function makeOrder(ground: Ground, userId: number, id: number, { kind = 'mall', shopId, hoursAgo, isPaid, lines }: DemoOrder): Draft<Order> {
  const { db, schedule } = ground
  const createdAt = schedule.now() - hoursAgo * HOUR
  const receiver = readReceiver(ground, userId, { confirm_id: db(userAddresses).find({ userId })!.id })
  const journey = { from: '杭州市', to: receiver.city_name ?? '' }
  const { goods: shelf, asSold } = shelves[kind]
  const onShelf = db(shelf).list({ shopId }).map(asSold)

  const made = lines.map(({ status, num = 1, isReviewed = false, parcels = [], serve }, at): OrderLine => {
    const product = onShelf[(id + at) % onShelf.length]!
    const sku = product.skuList[0]!
    const total = toCents(sku.price) * num
    const isRefunded = isPaid && [4, 5, 7].includes(status)
    const line: OrderLine = {
      id: id * 100 + at,
      status,
      goods: toGoodsInfo({ product, sku, kept: sku }, num),
      total,
      discount: 0,
      refunded: isRefunded ? total : 0,
      points: product.refPoints * num,
      showcaseId: '',
      liveId: '',
      isReviewed,
      parcels: parcels.map((passed) => parcelUnderWay(journey, passed, createdAt + 6 * HOUR)),
      serves: [],
    }
    if (serve) line.serves.push(makeServe(line, serve, receiver, createdAt))
    return line
  })

  const total = sumOf(made, (line) => line.total)
  const isFree = kind === 'warehouse' || made.some(({ refunded }) => refunded)
  const freight = isFree ? 0 : freightOf(shopId, total)
  const orderNumber = `${{ mall: 'M', warehouse: 'W', dealer: 'D' }[kind]}${createdAt}${id}`
  return {
    id,
    kind,
    userId,
    storeId: shopId,
    orderNumber,
    checkoutNumber: orderNumber,
    receiver,
    lines: made,
    freight,
    couponId: 0,
    ...(isPaid && { paidByApp: id % 2 ? total + freight : 0 }),
    signature: '',
    isDeleted: false,
    createdAt,
  }
}

/** Their ids leave room below those of their lines. */
const FIRST_ID = 1001

/** The demo buyer has much from the demo seller's shop. The seller buys elsewhere, and asks shops for nothing that nobody would answer. */
export function demoOrders(ground: Ground): Draft<Order>[] {
  const isWaiting = ({ lines }: DemoOrder) => lines.some(({ serve }) => serve?.step === 'applied')
  const all = [
    ...ordersOf(1).map((order) => ({ userId: demoUser.buyer, order })),
    ...ordersOf(4).filter((order) => !isWaiting(order)).map((order) => ({ userId: demoUser.seller, order })),
    ...[demoUser.buyer, demoUser.seller].flatMap((userId) =>
      warehouseOrders(ground.db(warehouseStores).list()[0]!.id).map((order) => ({ userId, order })),
    ),
    ...dealerOrders.map((order) => ({ userId: demoUser.seller, order })),
  ]
  return all.map(({ userId, order }, at) => makeOrder(ground, userId, FIRST_ID + at, order))
}
