import { randomInt } from 'node:crypto'
import type { Position } from '@/kit/device/location'
import type { Platform } from '../../../platform'
import { ok, refuse } from '../../../replies'
import type { Call } from '../../../routes'
import { sortCoupons, type LocalCoupon } from '../../localShops/coupons'
import { isOpen, readSlot } from '../../localShops/hours'
import { kilometres } from '../../localShops/nearby'
import {
  discountOf,
  findRepeated,
  groupByShop,
  newOrder,
  placeOrder,
  readBuyList,
  replaceOpen,
  toPay,
  valueOf,
  type BoughtLine,
} from '../../localShops/orders'
import { lastPlaceOf } from '../../localShops/visits'
import { sumOf, toCents, toYuan, type Cents } from '../../money/cents'
import { userAddresses } from '../../places/addressBook'
import { takeout } from '../family'
import { deliveryFee, expectedIn, reachOf } from '../records/deliveries'
import { toPickNo } from '../records/demoOrders'
import type { TakeoutGoods } from '../records/goods'
import { takeoutOrders, type Receiver, type TakeoutOrder } from '../records/orders'
import { takeoutShops, type TakeoutShop } from '../records/shops'

type Fields = Pick<Call, 'text' | 'number'>

/** What the buyer wants of one shop, besides the goods. */
interface Wishes {
  receiver?: Receiver
  isCollected: boolean
  couponId: number
  /** When the order is booked for; empty at once. */
  time: string
  phone: string
  cutleryNum: number
  remark: string
}

/** What one shop asks for it. */
interface Offer {
  shop: TakeoutShop
  lines: BoughtLine[]
  wishes: Wishes
  coupon?: LocalCoupon
  coupons: ReturnType<typeof sortCoupons>
  packFee: Cents
  deliveryFee: Cents
  discount: Cents
  actualPay: Cents
  /** What is missing to the smallest order. */
  missing: Cents
  km: number
}

/** The address as the buyer's address book has it. */
export function readReceiver({ db }: Platform, userId: number, addressId: unknown): Receiver | undefined {
  if (!addressId) return undefined
  const { id, consignee, phone, info, longitude, latitude } = db(userAddresses).need(String(addressId), '收货地址不存在', { userId })
  return { addressId: id, consignee, phone, address: info, longitude, latitude }
}

const readWishes = (platform: Platform, userId: number, body: unknown, { text, number }: Fields): Wishes => {
  const isCollected = number('selfTake') === 1
  const { receiverInfo } = Object(body) as { receiverInfo?: { confirm_id?: unknown } }
  const time = isCollected ? text('selfTakeTime') : text('reserveDeliveryTime')
  return {
    isCollected,
    receiver: isCollected ? undefined : readReceiver(platform, userId, receiverInfo?.confirm_id),
    couponId: number('couponId'),
    // The app puts the name of the day before its date, which is only true today.
    time: time.includes('立即') ? '' : time.replace(/^\D+(?=\d+月)/, ''),
    phone: text('selfTakePhone'),
    cutleryNum: number('cutleryNum'),
    remark: text('remark').slice(0, 200),
  }
}

export function feeFor(
  platform: Platform,
  shop: TakeoutShop,
  lines: { goods: TakeoutGoods; num: number; weight?: number }[],
  place?: Position,
): Cents {
  const km = place ? kilometres(shop, place) : 0
  const weight = sumOf(lines, (line) => (line.weight ?? 0) * line.num)
  return deliveryFee(
    platform,
    shop,
    { km, weight },
    lines.flatMap(({ goods }) => Number(goods.storeDeliveryId) || []),
  )
}

function makeOffer(platform: Platform, userId: number, shopId: number, lines: BoughtLine[], wishes: Wishes): Offer {
  const shop = platform.db(takeoutShops).need(shopId, '店铺不存在', { isAuditing: 2 })
  // Until an address is chosen, the fee is that for the place where the buyer looks at the shop.
  const place = wishes.receiver ?? lastPlaceOf(platform, takeout, userId, shopId)
  const value = valueOf(lines)
  const coupons = sortCoupons(platform, takeout, userId, shopId, value)
  const coupon = coupons.usable.find(({ id }) => id === wishes.couponId)
  const packFee = sumOf(lines, ({ goods, num }) => toCents((goods as TakeoutGoods).packFee) * num)
  const weighed = lines.map(({ goods, sku, num }) => ({ goods: goods as TakeoutGoods, num, weight: sku.weight }))
  const delivery = wishes.isCollected ? 0 : feeFor(platform, shop, weighed, place)
  const discount = discountOf(coupon, lines)
  return {
    shop,
    lines,
    wishes,
    coupon,
    coupons,
    packFee,
    deliveryFee: delivery,
    discount,
    actualPay: value - discount + packFee + delivery,
    missing: Math.max(0, toCents(shop.moq) - value),
    km: wishes.receiver ? kilometres(shop, wishes.receiver) : 0,
  }
}

const toQuote = ({ packFee, deliveryFee: freight, discount, actualPay, missing, lines, coupons }: Offer) => ({
  packFee: toYuan(packFee),
  freight: toYuan(freight),
  discount: toYuan(discount),
  actualPay: toYuan(actualPay),
  totalAmount: toYuan(valueOf(lines)),
  moqTotal: toYuan(missing),
  usableCoupon: coupons.usableCoupon,
  unavailableCoupons: coupons.unavailableCoupons,
})

const total = (offers: Offer[], field: 'packFee' | 'deliveryFee' | 'discount' | 'actualPay' | 'missing') =>
  toYuan(sumOf(offers, (offer) => offer[field]))

const toTotals = (offers: Offer[]) => ({
  packFee: total(offers, 'packFee'),
  freight: total(offers, 'deliveryFee'),
  discount: total(offers, 'discount'),
  actualPay: total(offers, 'actualPay'),
  totalAmount: toYuan(sumOf(offers, ({ lines }) => valueOf(lines))),
  moqTotal: total(offers, 'missing'),
})

const needsPrescription = ({ lines }: Offer) => lines.some(({ goods }) => (goods as TakeoutGoods).medicineType === '1')

/** Refuses an order that cannot be made as it is wanted. */
function check(platform: Platform, { shop, wishes, coupon, missing, km }: Offer) {
  const now = platform.schedule.now()
  const name = `“${shop.businessName}”`
  if (wishes.couponId && !coupon) throw refuse('优惠券不可用，请重新选择')
  if (missing && !wishes.isCollected) throw refuse(`${name}还差￥${toYuan(missing)}起送`)
  if (wishes.isCollected) {
    if (!shop.transTypes.includes(3)) throw refuse(`${name}不支持到店自取`)
    if (!wishes.phone) throw refuse('请填写预留电话')
  } else {
    if (!wishes.receiver) throw refuse('请填写收货地址')
    if (km > reachOf(platform, shop)) throw refuse(`收货地址超出${name}的配送范围`)
  }
  const slot = readSlot(wishes.time, now)
  if (slot && slot.to <= now) throw refuse('预约时间已过，请重新选择')
  if (!slot && !isOpen(shop, now)) throw refuse(`${name}休息中，营业时间${shop.workTime}，请选择预约时间`)
}

/** At the counter, no two open orders of a shop answer to the same number or code. */
function findCounterMarks({ db }: Platform, shopId: number) {
  const orders = db(takeoutOrders).list({ shopId })
  const open = orders.filter(({ pay, status }) => (pay === 'open' || pay === 'paid') && status !== 6 && status !== 7)
  const isTaken = (field: 'pickNo' | 'pickCode', mark: string) => open.some((order) => order[field] === mark)
  // The next number: those that are done are still asked about.
  let count = Number(orders.at(-1)?.pickNo ?? 0)
  while (isTaken('pickNo', toPickNo(count))) count += 1
  let pickCode = ''
  while (!pickCode || isTaken('pickCode', pickCode)) pickCode = String(randomInt(100_000, 1_000_000))
  return { pickNo: toPickNo(count), pickCode }
}

function createOrders(platform: Platform, userId: number, offers: Offer[], signature: string): TakeoutOrder[] {
  const { db, schedule } = platform
  const now = schedule.now()
  const checkoutNumber = `T${now}${String(db(takeoutOrders).count() + 1).padStart(4, '0')}`
  return offers.map((offer, index) => {
    const { shop, lines, wishes, coupon, packFee, deliveryFee: fee, km } = offer
    const slot = readSlot(wishes.time, now)
    const marks = findCounterMarks(platform, shop.id)
    const base = newOrder(lines, {
      userId,
      shopId: shop.id,
      checkoutNumber,
      orderNumber: offers.length === 1 ? checkoutNumber : `${checkoutNumber}${String(index + 1).padStart(2, '0')}`,
      fees: packFee + fee,
      remark: wishes.remark,
      signature,
      createdAt: now,
      coupon,
    })
    const order = db(takeoutOrders).add({
      ...base,
      status: 1,
      transType: wishes.isCollected ? 3 : shop.transTypes.includes(1) ? 1 : 2,
      packFee,
      deliveryFee: fee,
      receiver: wishes.receiver,
      km,
      reserveDeliveryTime: wishes.isCollected ? '' : wishes.time,
      selfTakeTime: wishes.isCollected ? wishes.time : '',
      selfTakePhone: wishes.isCollected ? wishes.phone : '',
      startsAt: slot?.from ?? 0,
      expectAt: slot?.to ?? now + expectedIn(km),
      cutleryNum: wishes.cutleryNum,
      ...marks,
      pickCode: wishes.isCollected ? marks.pickCode : '',
      acceptedAt: 0,
      readyAt: 0,
      leftAt: 0,
      arrivedAt: 0,
      serves: [],
      isSettled: false,
      turn: 0,
    })
    return placeOrder(platform, takeout, order)
  })
}

/** The quote and the creation of takeout orders, of one shop or of several that are paid as one. */
export function takeoutCheckout(platform: Platform) {
  const { api } = platform

  function buy(call: Call<'user'>, buyLists: unknown[], offers: () => Offer[]) {
    const signature = JSON.stringify([call.user.id, call.body])
    const toReply = (created: TakeoutOrder[]) => ({ orderNumber: created[0]!.checkoutNumber, actualPay: toYuan(sumOf(created, toPay)) })
    const repeated = findRepeated(platform, takeoutOrders, signature)
    if (repeated.length) return ok(toReply(repeated))

    for (const buyList of buyLists) replaceOpen(platform, takeout, takeoutOrders, call.user.id, buyList)
    const made = offers()
    if (!made.length) throw refuse('请选择商品')
    if (made.length > 1 && made.some(needsPrescription)) throw refuse('含处方药，需单独结算')
    for (const offer of made) check(platform, offer)
    return ok({ ...toTotals(made), ...toReply(createOrders(platform, call.user.id, made, signature)) })
  }

  api.post('/takeout/order/buy', 'user', (call) => {
    const { buyList } = Object(call.body) as { buyList?: unknown }
    const makeOffers = () => {
      const wishes = readWishes(platform, call.user.id, call.body, call)
      return groupByShop(readBuyList(platform, takeout, buyList)).map(([shopId, lines]) =>
        makeOffer(platform, call.user.id, shopId, lines, wishes),
      )
    }
    if (call.number('submit') === 1) return buy(call, [buyList], makeOffers)
    const offers = makeOffers()
    return ok(offers.length === 1 ? toQuote(offers[0]!) : { ...toTotals(offers), usableCoupon: [], unavailableCoupons: [] })
  })

  api.post('/takeout/order/buyV2', 'user', (call) => {
    const { buyInfos } = Object(call.body) as { buyInfos?: unknown }
    const infos = (Array.isArray(buyInfos) ? buyInfos : []).map((info) => Object(info) as Record<string, unknown>)
    const makeOffers = () => {
      const usedCoupons = new Set<number>()
      return infos.map((sent) => {
        const text = (field: string) => (['string', 'number'].includes(typeof sent[field]) ? String(sent[field]).trim() : '')
        const lines = readBuyList(platform, takeout, sent.buyList)
        const [group, ...others] = groupByShop(lines)
        if (!group || others.length) throw refuse('请按店铺结算')
        const wishes = readWishes(platform, call.user.id, sent, { text, number: (field) => Number(text(field)) || 0 })
        // A red packet of the platform serves one of the shops.
        if (usedCoupons.has(wishes.couponId)) wishes.couponId = 0
        usedCoupons.add(wishes.couponId)
        return makeOffer(platform, call.user.id, ...group, wishes)
      })
    }
    if (call.number('submit') === 1)
      return buy(
        call,
        infos.map(({ buyList }) => buyList),
        makeOffers,
      )
    const offers = makeOffers()
    return ok({ ...toTotals(offers), orders: offers.map(toQuote) })
  })
}
