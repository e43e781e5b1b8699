import type { OrderReceiverInfo } from '@/api/orders'
import type { Draft, DataContext } from '../../../records'
import { demoUser, users } from '../../people/records'
import { userAddresses } from '../../places/addressBook'
import { pickupPersons, warehouseStores } from './stores'
import { freightOf } from '../lifecycle/freight'
import { ON_SALE } from './goods'
import { sumOf, toCents } from '../../money/cents'
import { makeDemoParcel } from '../lifecycle/parcels'
import { readReceiver, toPickupReceiver } from '../lifecycle/addresses'
import type { LineStatus, Order, OrderLine, ServeRecord } from './orderTypes'
import { findSku, catalogues, toGoodsInfo, type GoodsKind } from './skus'

const HOUR = 3600_000
const DAY = 24 * HOUR

type DemoServe = Pick<ServeRecord, 'type' | 'step'>

interface DemoLine {
  status: LineStatus
  num?: number
  isReviewed?: boolean
  /** One entry per parcel: the number of stages it has passed. */
  parcels?: number[]
  serve?: DemoServe
}

interface DemoOrder {
  /** The mall by default. */
  kind?: GoodsKind
  shopId: number
  hoursAgo: number
  isPaid?: true
  remark?: string
  lines: DemoLine[]
}

/**
 * Homes of buyers without an address book. The first one is in the regional partner's district, so that some orders count there.
 */
const homes: [province: string, provinceId: number, city: string, cityId: number, area: string, areaId: number, address: string][] = [
  ['浙江省', 330000, '杭州市', 330100, '西湖区', 330106, '文三路398号2幢601室'],
  ['上海市', 310000, '上海市', 310100, '徐汇区', 310104, '漕宝路121弄8号502室'],
  ['江苏省', 320000, '南京市', 320100, '鼓楼区', 320106, '中山北路88号1103室'],
]

const sent = { status: 2 as const, parcels: [4] }
const received = { status: 3 as const, parcels: [5] }
const paid = { isPaid: true as const }

/** One order in every possible state, some of them with lines in different states. */
const ordersInEveryState = (shopId: number): DemoOrder[] => [
  { shopId: 3, hoursAgo: 2, lines: [{ status: 6 }, { status: 6, num: 2 }] },
  { shopId: 2, hoursAgo: 5, lines: [{ status: 6 }] },
  { shopId, hoursAgo: 9, ...paid, remark: '是送人的礼物，麻烦包装仔细一点，不用放小票', lines: [{ status: 1 }] },
  { shopId, hoursAgo: 20, ...paid, lines: [{ status: 1, num: 2 }, { status: 1 }] },
  { shopId, hoursAgo: 52, ...paid, lines: [{ status: 1, serve: { type: 1, step: 'applied' } }, { status: 1 }] },
  { shopId: 8, hoursAgo: 54, ...paid, lines: [sent] },
  { shopId: 12, hoursAgo: 60, ...paid, lines: [{ status: 2, num: 3, parcels: [5, 3] }, sent] },
  { shopId, hoursAgo: 80, ...paid, lines: [{ ...sent, serve: { type: 2, step: 'applied' } }] },
  { shopId: 10, hoursAgo: 100, ...paid, lines: [received, received] },
  { shopId: 2, hoursAgo: 120, ...paid, lines: [received] },
  { shopId: 5, hoursAgo: 150, ...paid, lines: [{ ...received, serve: { type: 2, step: 'agreed' } }] },
  {
    shopId: 6,
    hoursAgo: 170,
    ...paid,
    lines: [
      { ...received, serve: { type: 3, step: 'replaced' } },
      { ...received, isReviewed: true },
    ],
  },
  { shopId: 9, hoursAgo: 200, ...paid, lines: [{ ...received, isReviewed: true }] },
  { shopId: 7, hoursAgo: 260, lines: [{ status: 4 }] },
  { shopId: 11, hoursAgo: 280, ...paid, lines: [{ status: 4 }] },
  { shopId, hoursAgo: 300, ...paid, lines: [{ status: 5, serve: { type: 1, step: 'done' } }] },
  {
    shopId: 13,
    hoursAgo: 320,
    ...paid,
    lines: [
      { status: 5, parcels: [5], serve: { type: 2, step: 'done' } },
      { ...received, isReviewed: true },
    ],
  },
  { shopId: 14, hoursAgo: 340, ...paid, lines: [{ ...received, isReviewed: true, serve: { type: 3, step: 'done' } }, received] },
  { shopId: 15, hoursAgo: 360, ...paid, lines: [{ ...received, isReviewed: true, serve: { type: 1, step: 'refused' } }] },
  { shopId: 16, hoursAgo: 380, ...paid, lines: [{ status: 5 }] },
  { shopId: 17, hoursAgo: 400, ...paid, lines: [{ status: 7 }] },
]

/** Warehouse orders have no parcels, because the goods are picked up. */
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
  {
    shopId: 12,
    hoursAgo: 330,
    ...paid,
    lines: [{ status: 5 as const, num: 5, parcels: [5], serve: { type: 2 as const, step: 'done' as const } }],
  },
  { shopId: 13, hoursAgo: 90, ...paid, lines: [{ status: 7 as const, num: 6 }] },
].map((order) => ({ kind: 'dealer', ...order }))

/** After-sales cases of agency and warehouse orders, so that their pages have something to show. */
const afterSalesOrders = (warehouseId: number): DemoOrder[] => [
  {
    kind: 'dealer',
    shopId: 5,
    hoursAgo: 170,
    ...paid,
    lines: [
      { ...received, num: 6, serve: { type: 2, step: 'agreed' } },
      { ...received, num: 4, serve: { type: 3, step: 'replaced' } },
    ],
  },
  { kind: 'dealer', shopId: 8, hoursAgo: 190, ...paid, lines: [{ status: 1, num: 5, serve: { type: 1, step: 'refused' } }] },
  {
    kind: 'warehouse',
    shopId: warehouseId,
    hoursAgo: 140,
    ...paid,
    lines: [
      { status: 3, serve: { type: 2, step: 'agreed' } },
      { status: 5, serve: { type: 3, step: 'done' } },
    ],
  },
]

type Pattern = Pick<DemoOrder, 'isPaid' | 'lines'>

const afterSalesPattern = (type: DemoServe['type'], step: DemoServe['step'], line: DemoLine): Pattern => ({
  ...paid,
  lines: [{ ...line, serve: { type, step } }],
})

/** After-sales cases of each type, at different steps. */
const afterSalesPatterns: Pattern[] = [
  afterSalesPattern(1, 'applied', { status: 1 }),
  afterSalesPattern(1, 'agreed', { status: 1 }),
  afterSalesPattern(1, 'done', { status: 5 }),
  afterSalesPattern(1, 'refused', { status: 1 }),
  afterSalesPattern(2, 'applied', sent),
  afterSalesPattern(2, 'agreed', received),
  afterSalesPattern(2, 'sentBack', received),
  afterSalesPattern(2, 'returned', received),
  afterSalesPattern(2, 'done', { status: 5, parcels: [5] }),
  afterSalesPattern(2, 'withdrawn', received),
  afterSalesPattern(3, 'applied', received),
  afterSalesPattern(3, 'agreed', received),
  afterSalesPattern(3, 'sentBack', received),
  afterSalesPattern(3, 'returned', received),
  afterSalesPattern(3, 'replaced', received),
  afterSalesPattern(3, 'done', received),
  afterSalesPattern(3, 'refused', received),
]

const open: Pattern[] = [
  { lines: [{ status: 6 }] },
  { ...paid, lines: [{ status: 1 }] },
  { ...paid, lines: [{ status: 1, num: 2 }, { status: 1 }] },
  { ...paid, lines: [sent] },
  { ...paid, lines: [{ status: 2, num: 3, parcels: [5, 3] }, { status: 1 }] },
]

const closed: Pattern[] = [
  { ...paid, lines: [received] },
  {
    ...paid,
    lines: [
      { ...received, isReviewed: true },
      { ...received, isReviewed: true },
    ],
  },
  { lines: [{ status: 4 }] },
  { ...paid, lines: [{ ...received, num: 2, isReviewed: true }] },
  afterSalesPattern(1, 'done', { status: 5 }),
]

/** How many hours ago an order must have been placed for its parcels and after-sales steps to lie in the past. */
const minimumHoursAgo = ({ lines }: Pattern) =>
  lines.some(({ serve }) => serve) ? 170 : lines.some(({ parcels }) => parcels?.length) ? 48 : 0

/** A shop's sales over the last months. The latest orders follow `patterns`, older ones are closed. */
function salesOf(kind: GoodsKind, shopId: number, patterns: Pattern[], count: number): DemoOrder[] {
  return Array.from({ length: count }, (_, at) => {
    const isRecent = at < patterns.length
    const pattern = isRecent ? patterns[at]! : closed[at % closed.length]!
    return {
      ...pattern,
      kind,
      shopId,
      hoursAgo: isRecent ? 1 + at * 4 + minimumHoursAgo(pattern) : 200 + ((at - patterns.length) * 3000) / count,
    }
  })
}

/** Adapts patterns to warehouses, which have no parcels and no exchanges. */
const toWarehousePatterns = (patterns: Pattern[]) =>
  patterns
    .filter(
      ({ lines }) =>
        !lines.some(
          ({ serve }) => serve?.step === 'sentBack' || serve?.step === 'replaced' || (serve?.type === 3 && serve.step === 'returned'),
        ),
    )
    .map((pattern) => ({ ...pattern, lines: pattern.lines.map((line) => ({ ...line, parcels: [] })) }))

const reasons = { 1: '不喜欢/不想要了', 2: '收到商品破损', 3: '尺码或规格不合适' }

function makeServe(
  { id, total, goods, parcels }: OrderLine,
  { type, step }: DemoServe,
  receiver: OrderReceiverInfo,
  orderedAt: number,
): ServeRecord {
  // Warehouse goods have no parcels: they are returned in person and never exchanged.
  const isSent = parcels.length > 0
  const [there, here] = ['杭州市', receiver.city_name ?? '']
  const returnStages = type === 1 || !isSent ? 0 : step === 'sentBack' ? 3 : ['returned', 'replaced', 'done'].includes(step) ? 5 : 0
  const isExchange = type === 3 && isSent
  return {
    id: id * 100,
    type,
    step,
    price: isExchange ? 0 : total,
    reason: reasons[type],
    supplement: '麻烦尽快处理，谢谢。',
    pictures: goods.skuPic,
    rejectReason: step === 'refused' ? '商品已使用，影响二次销售' : '',
    ...(isExchange && { wantedGoods: goods, receiver }),
    ...(returnStages > 0 && { sentBack: makeDemoParcel({ from: here, to: there }, returnStages, orderedAt + 3 * DAY) }),
    ...(isExchange &&
      ['replaced', 'done'].includes(step) && {
        replacement: makeDemoParcel({ from: there, to: here }, step === 'done' ? 5 : 4, orderedAt + 5 * DAY),
      }),
    createdAt: orderedAt + 2 * DAY,
    reviewedAt: step === 'applied' ? 0 : orderedAt + 3 * DAY,
  }
}

function pickupReceiverOf(context: DataContext, userId: number): OrderReceiverInfo {
  const person = context.db(pickupPersons).find({ userId, isDefault: true })
  if (person) return toPickupReceiver(context, userId, person.id)
  const { confirm_person, confirm_phone } = receiverOf(context, userId)
  return { ...toPickupReceiver(context, userId), confirm_person, confirm_phone }
}

/** The user's first address, or one of `homes` without an address book. */
function receiverOf(context: DataContext, userId: number): OrderReceiverInfo {
  const stored = context.db(userAddresses).find({ userId })
  if (stored) return readReceiver(context, userId, { confirm_id: stored.id })
  const [province_name, province_id, city_name, city_id, area_name, area_id, address] = homes[userId % homes.length]!
  const confirm_person = context.db(users).need(userId, '').nickName
  return {
    confirm_id: 0,
    user_id: userId,
    confirm_person,
    confirm_phone: String(13900000000 + userId),
    province_name,
    province_id,
    city_name,
    city_id,
    area_name,
    area_id,
    address,
  }
}

/**
 * Whose shop window led to the order. The demo buyer finds other shops' goods in the demo seller's window, and recommends some of
 * the seller's own goods.
 */
function promoterOf(userId: number, shopId: number, orderId: number): string {
  if (userId === demoUser.buyer) return shopId === 1 ? '' : String(demoUser.seller)
  return shopId === 1 && orderId % 3 === 0 ? String(demoUser.buyer) : ''
}

function makeOrder(
  context: DataContext,
  userId: number,
  id: number,
  { kind = 'mall', shopId, hoursAgo, isPaid, remark, lines }: DemoOrder,
): Draft<Order> {
  const { db, schedule } = context
  const createdAt = schedule.now() - hoursAgo * HOUR
  const receiver = kind === 'warehouse' ? pickupReceiverOf(context, userId) : receiverOf(context, userId)
  const journey = { from: '杭州市', to: receiver.city_name ?? '' }
  const { goods: shelf, asSold } = catalogues[kind]
  const onShelf = db(shelf).list({ shopId, status: ON_SALE }).map(asSold)

  const orderLines = lines.map(({ status, num = 1, isReviewed = false, parcels = [], serve }, at): OrderLine => {
    const product = onShelf[(id + at) % onShelf.length]!
    const sku = product.skuList[0]!
    const total = toCents(sku.price) * num
    const isRefunded = isPaid && ([4, 5].includes(status) || (status === 7 && kind !== 'dealer'))
    const line: OrderLine = {
      id: id * 100 + at,
      status,
      goods: toGoodsInfo({ product, sku, storedSku: sku }, num),
      total,
      discount: 0,
      refunded: isRefunded ? total : 0,
      points: product.refPoints * num,
      showcaseId: kind === 'mall' ? promoterOf(userId, shopId, id) : '',
      liveId: '',
      isReviewed,
      parcels: parcels.map((passed) => makeDemoParcel(journey, passed, createdAt + 6 * HOUR)),
      serves: [],
      ...([2, 3, 5].includes(status) && { shippedAt: createdAt + 6 * HOUR }),
      ...(status === 3 && { receivedAt: createdAt + 50 * HOUR }),
    }
    if (serve) line.serves.push(makeServe(line, serve, receiver, createdAt))
    return line
  })

  const total = sumOf(orderLines, (line) => line.total)
  const isFree = kind === 'warehouse' || orderLines.some(({ refunded }) => refunded)
  const sentGoods = orderLines.flatMap(({ goods, total }) => {
    const found = findSku(context, kind, Number(goods.skuId))
    return found ? { ...found, num: goods.skuNum, total } : []
  })
  const freight = isFree ? 0 : freightOf(context, shopId, sentGoods, receiver)
  const orderNumber = `${{ mall: 'M', warehouse: 'W', dealer: 'D' }[kind]}${createdAt}${id}`
  return {
    id,
    kind,
    userId,
    storeId: shopId,
    orderNumber,
    checkoutNumber: orderNumber,
    receiver,
    lines: orderLines,
    freight,
    remark,
    couponId: 0,
    ...(isPaid && { paidByApp: id % 2 ? total + freight : 0, payWay: id % 2 ? (id % 4 === 1 ? 1 : 2) : 3, paidAt: createdAt + 90_000 }),
    signature: '',
    isDeleted: false,
    createdAt,
  }
}

/** The shops' other buyers have consecutive ids from here on. */
const FIRST_NEIGHBOUR = 4
const NEIGHBOURS = 10

/** Order ids start here, so that they never equal the id of a line (order id × 100 + position). */
const FIRST_ID = 1001

/**
 * The demo buyer orders mostly from the demo seller's shop. The seller buys elsewhere, without pending applications, as nobody
 * would answer them.
 */
export function demoOrders(context: DataContext): Draft<Order>[] {
  const isWaiting = ({ lines }: DemoOrder) => lines.some(({ serve }) => serve?.step === 'applied')
  const all = [
    ...ordersInEveryState(1).map((order) => ({ userId: demoUser.buyer, order })),
    ...ordersInEveryState(4)
      .filter((order) => !isWaiting(order))
      .map((order) => ({ userId: demoUser.seller, order })),
    ...[demoUser.buyer, demoUser.seller].flatMap((userId) =>
      warehouseOrders(context.db(warehouseStores).list()[0]!.id).map((order) => ({ userId, order })),
    ),
    ...dealerOrders.map((order) => ({ userId: demoUser.seller, order })),
    ...[
      ...salesOf('mall', 1, [...open, ...afterSalesPatterns, ...open], 100),
      ...salesOf('dealer', 1, open, 20),
      ...salesOf('warehouse', 901, toWarehousePatterns([...open, ...afterSalesPatterns]), 50),
    ].map((order, at) => ({ userId: FIRST_NEIGHBOUR + (at % NEIGHBOURS), order })),
    ...afterSalesOrders(context.db(warehouseStores).list()[2]!.id).map((order) => ({
      userId: order.kind === 'dealer' ? demoUser.seller : demoUser.buyer,
      order,
    })),
  ]
  return all.map(({ userId, order }, at) => makeOrder(context, userId, FIRST_ID + at, order))
}
