import { randomInt } from 'node:crypto'
import type { Position } from '@/kit/device/location'
import type { Platform } from '../../../platform'
import { ok, refuse } from '../../../replies'
import type { Call } from '../../../routes'
import { couponsForPurchase, type LocalCoupon } from '../../localShops/coupons'
import { isOpen, readSlot } from '../../localShops/hours'
import { kilometres } from '../../localShops/nearby'
import {
  discountOf,
  findDuplicateOrders,
  groupByShop,
  newOrder,
  placeOrder,
  readBuyList,
  cancelReplacedOrders,
  totalDue,
  subtotalOf,
  type BoughtLine,
} from '../../localShops/orders'
import { lastPlaceOf } from '../../localShops/visits'
import { sumOf, toCents, toYuan, type Cents } from '../../money/cents'
import { userAddresses } from '../../places/addressBook'
import { takeout } from '../family'
import { deliveryFee, deliveryDuration, deliveryRadiusOf } from '../records/deliveries'
import { toPickNo } from '../records/demoOrders'
import type { TakeoutGoods } from '../records/goods'
import { takeoutOrders, type Receiver, type TakeoutOrder } from '../records/orders'
import { takeoutShops, type TakeoutShop } from '../records/shops'

type Fields = Pick<Call, 'text' | 'number'>

/** The buyer's options for the order from one shop. */
interface OrderOptions {
  receiver?: Receiver
  isPickup: boolean
  couponId: number
  /** The ids of the coupons that the same checkout uses in other shops. */
  couponsElsewhere?: number[]
  /** The booked slot; empty means as soon as possible. */
  time: string
  phone: string
  cutleryNum: number
  remark: string
}

/** What one shop charges for an order. */
interface Quote {
  shop: TakeoutShop
  lines: BoughtLine[]
  options: OrderOptions
  coupon?: LocalCoupon
  coupons: ReturnType<typeof couponsForPurchase>
  packFee: Cents
  deliveryFee: Cents
  discount: Cents
  actualPay: Cents
  /** The amount that is missing for the shop's minimum order. */
  missing: Cents
  km: number
}

/** The delivery address, from the buyer's address book. */
export function readReceiver({ db }: Platform, userId: number, addressId: unknown): Receiver | undefined {
  if (!addressId) return undefined
  const { id, consignee, phone, info, longitude, latitude } = db(userAddresses).need(String(addressId), '收货地址不存在', { userId })
  return { addressId: id, consignee, phone, address: info, longitude, latitude }
}

const readOptions = (platform: Platform, userId: number, body: unknown, { text, number }: Fields): OrderOptions => {
  const isPickup = number('selfTake') === 1
  const { receiverInfo } = Object(body) as { receiverInfo?: { confirm_id?: unknown } }
  const time = isPickup ? text('selfTakeTime') : text('reserveDeliveryTime')
  return {
    isPickup,
    receiver: isPickup ? undefined : readReceiver(platform, userId, receiverInfo?.confirm_id),
    couponId: number('couponId'),
    // The app sends the slot with the name of the day in front, such as "明天", which would be wrong tomorrow.
    time: time.includes('立即') ? '' : time.replace(/^\D+(?=\d+月)/, ''),
    phone: text('selfTakePhone'),
    cutleryNum: number('cutleryNum'),
    remark: text('remark').slice(0, 200),
  }
}

export function deliveryFeeFor(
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

function makeQuote(platform: Platform, userId: number, shopId: number, lines: BoughtLine[], options: OrderOptions): Quote {
  const shop = platform.db(takeoutShops).need(shopId, '店铺不存在', { isAuditing: 2 })
  // Until an address is chosen, the fee is for the place from which the buyer looks at the shop.
  const place = options.receiver ?? lastPlaceOf(platform, takeout, userId, shopId)
  const value = subtotalOf(lines)
  const coupons = couponsForPurchase(platform, takeout, userId, shopId, value, options.couponsElsewhere)
  const coupon = coupons.usable.find(({ id }) => id === options.couponId)
  const packFee = sumOf(lines, ({ goods, num }) => toCents((goods as TakeoutGoods).packFee) * num)
  const weighed = lines.map(({ goods, sku, num }) => ({ goods: goods as TakeoutGoods, num, weight: sku.weight }))
  const delivery = options.isPickup ? 0 : deliveryFeeFor(platform, shop, weighed, place)
  const discount = discountOf(coupon, lines)
  return {
    shop,
    lines,
    options,
    coupon,
    coupons,
    packFee,
    deliveryFee: delivery,
    discount,
    actualPay: value - discount + packFee + delivery,
    missing: Math.max(0, toCents(shop.moq) - value),
    km: options.receiver ? kilometres(shop, options.receiver) : 0,
  }
}

const toQuoteReply = ({ packFee, deliveryFee: freight, discount, actualPay, missing, lines, coupons }: Quote) => ({
  packFee: toYuan(packFee),
  freight: toYuan(freight),
  discount: toYuan(discount),
  actualPay: toYuan(actualPay),
  totalAmount: toYuan(subtotalOf(lines)),
  moqTotal: toYuan(missing),
  usableCoupon: coupons.usableCoupon,
  unavailableCoupons: coupons.unavailableCoupons,
})

const total = (quotes: Quote[], field: 'packFee' | 'deliveryFee' | 'discount' | 'actualPay' | 'missing') =>
  toYuan(sumOf(quotes, (quote) => quote[field]))

const toTotals = (quotes: Quote[]) => ({
  packFee: total(quotes, 'packFee'),
  freight: total(quotes, 'deliveryFee'),
  discount: total(quotes, 'discount'),
  actualPay: total(quotes, 'actualPay'),
  totalAmount: toYuan(sumOf(quotes, ({ lines }) => subtotalOf(lines))),
  moqTotal: total(quotes, 'missing'),
})

const needsPrescription = ({ lines }: Quote) => lines.some(({ goods }) => (goods as TakeoutGoods).medicineType === '1')

/** Refuses an order that is not possible with these options. */
function check(platform: Platform, { shop, options, coupon, missing, km }: Quote) {
  const now = platform.schedule.now()
  const name = `“${shop.businessName}”`
  if (options.couponId && !coupon) throw refuse('优惠券不可用，请重新选择')
  if (missing && !options.isPickup) throw refuse(`${name}还差￥${toYuan(missing)}起送`)
  if (options.isPickup) {
    if (!shop.transTypes.includes(3)) throw refuse(`${name}不支持到店自取`)
    if (!options.phone) throw refuse('请填写预留电话')
  } else {
    if (!options.receiver) throw refuse('请填写收货地址')
    if (km > deliveryRadiusOf(platform, shop)) throw refuse(`收货地址超出${name}的配送范围`)
  }
  const slot = readSlot(options.time, now)
  if (slot && slot.to <= now) throw refuse('预约时间已过，请重新选择')
  if (!slot && !isOpen(shop, now)) throw refuse(`${name}休息中，营业时间${shop.workTime}，请选择预约时间`)
}

/** Finds a pickup number and code that no other open order of the shop has. */
function findPickupCodes({ db }: Platform, shopId: number) {
  const orders = db(takeoutOrders).list({ shopId })
  const open = orders.filter(({ pay, status }) => (pay === 'open' || pay === 'paid') && status !== 6 && status !== 7)
  const isInUse = (field: 'pickNo' | 'pickCode', mark: string) => open.some((order) => order[field] === mark)
  // Continues after the latest number, because customers still ask about completed orders.
  let count = Number(orders.at(-1)?.pickNo ?? 0)
  while (isInUse('pickNo', toPickNo(count))) count += 1
  let pickCode = ''
  while (!pickCode || isInUse('pickCode', pickCode)) pickCode = String(randomInt(100_000, 1_000_000))
  return { pickNo: toPickNo(count), pickCode }
}

function createOrders(platform: Platform, userId: number, quotes: Quote[], signature: string): TakeoutOrder[] {
  const { db, schedule } = platform
  const now = schedule.now()
  const checkoutNumber = `T${now}${String(db(takeoutOrders).count() + 1).padStart(4, '0')}`
  return quotes.map((quote, index) => {
    const { shop, lines, options, coupon, packFee, deliveryFee: fee, km } = quote
    const slot = readSlot(options.time, now)
    const pickupCodes = findPickupCodes(platform, shop.id)
    const base = newOrder(lines, {
      userId,
      shopId: shop.id,
      checkoutNumber,
      orderNumber: quotes.length === 1 ? checkoutNumber : `${checkoutNumber}${String(index + 1).padStart(2, '0')}`,
      fees: packFee + fee,
      remark: options.remark,
      signature,
      createdAt: now,
      coupon,
    })
    const order = db(takeoutOrders).add({
      ...base,
      status: 1,
      transType: options.isPickup ? 3 : shop.transTypes.includes(1) ? 1 : 2,
      packFee,
      deliveryFee: fee,
      receiver: options.receiver,
      km,
      reserveDeliveryTime: options.isPickup ? '' : options.time,
      selfTakeTime: options.isPickup ? options.time : '',
      selfTakePhone: options.isPickup ? options.phone : '',
      startsAt: slot?.from ?? 0,
      expectAt: slot?.to ?? now + deliveryDuration(km),
      cutleryNum: options.cutleryNum,
      ...pickupCodes,
      pickCode: options.isPickup ? pickupCodes.pickCode : '',
      acceptedAt: 0,
      readyAt: 0,
      leftAt: 0,
      arrivedAt: 0,
      serves: [],
      isSettled: false,
      revision: 0,
    })
    return placeOrder(platform, takeout, order)
  })
}

/** Quotes and creates takeout orders, from one shop or from several that are paid together. */
export function serveTakeoutCheckout(platform: Platform) {
  const { api } = platform

  function buy(call: Call<'user'>, buyLists: unknown[], makeQuotes: () => Quote[]) {
    const signature = JSON.stringify([call.user.id, call.body])
    const toReply = (created: TakeoutOrder[]) => ({ orderNumber: created[0]!.checkoutNumber, actualPay: toYuan(sumOf(created, totalDue)) })
    const repeated = findDuplicateOrders(platform, takeoutOrders, signature)
    if (repeated.length) return ok(toReply(repeated))

    for (const buyList of buyLists) cancelReplacedOrders(platform, takeout, takeoutOrders, call.user.id, buyList)
    const quotes = makeQuotes()
    if (!quotes.length) throw refuse('请选择商品')
    if (quotes.length > 1 && quotes.some(needsPrescription)) throw refuse('含处方药，需单独结算')
    for (const quote of quotes) check(platform, quote)
    return ok({ ...toTotals(quotes), ...toReply(createOrders(platform, call.user.id, quotes, signature)) })
  }

  api.post('/takeout/order/buy', 'user', (call) => {
    const { buyList } = Object(call.body) as { buyList?: unknown }
    const makeQuotes = () => {
      const options = readOptions(platform, call.user.id, call.body, call)
      return groupByShop(readBuyList(platform, takeout, buyList)).map(([shopId, lines]) =>
        makeQuote(platform, call.user.id, shopId, lines, options),
      )
    }
    if (call.number('submit') === 1) return buy(call, [buyList], makeQuotes)
    const quotes = makeQuotes()
    return ok(quotes.length === 1 ? toQuoteReply(quotes[0]!) : { ...toTotals(quotes), usableCoupon: [], unavailableCoupons: [] })
  })

  api.post('/takeout/order/buyV2', 'user', (call) => {
    const { buyInfos } = Object(call.body) as { buyInfos?: unknown }
    const infos = (Array.isArray(buyInfos) ? buyInfos : []).map((info) => Object(info) as Record<string, unknown>)
    const makeQuotes = () => {
      const couponIds = infos.map(({ couponId }) => Number(couponId))
      return infos.map((sent, index) => {
        const text = (field: string) => (['string', 'number'].includes(typeof sent[field]) ? String(sent[field]).trim() : '')
        const lines = readBuyList(platform, takeout, sent.buyList)
        const [group, ...others] = groupByShop(lines)
        if (!group || others.length) throw refuse('请按店铺结算')
        const options = readOptions(platform, call.user.id, sent, { text, number: (field) => Number(text(field)) || 0 })
        // A coupon of the platform can only be used in one of the shops: the first that asks for it.
        options.couponsElsewhere = couponIds.filter((id, other) => other < index || id !== options.couponId)
        if (options.couponsElsewhere.includes(options.couponId)) options.couponId = 0
        return makeQuote(platform, call.user.id, ...group, options)
      })
    }
    if (call.number('submit') === 1)
      return buy(
        call,
        infos.map(({ buyList }) => buyList),
        makeQuotes,
      )
    const quotes = makeQuotes()
    return ok({ ...toTotals(quotes), orders: quotes.map(toQuoteReply) })
  })
}
