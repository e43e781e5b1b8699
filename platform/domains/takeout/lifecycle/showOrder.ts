/** An order as its buyer and as its shop see it: the same records under different names. */
import type { LocalOrder } from '@/api/localOrders'
import type { Platform } from '../../../platform'
import { formatOptionalTime, formatTime } from '../../../times'
import { localCoupons } from '../../localShops/coupons'
import { addressOf } from '../../localShops/nearby'
import { payStatuses, showLine, showOrder } from '../../localShops/orderLists'
import { payUntil, totalDue } from '../../localShops/orders'
import type { OrderLine } from '../../localShops/records'
import { isServeOpen, showServe } from '../../localShops/afterSales'
import { sumOf, toYuan } from '../../money/cents'
import type { AfterSalesCase, TakeoutOrder } from '../records/orders'
import { takeoutShops } from '../records/shops'
import { incomeOf, findRiderPosition } from './orderLife'
import { listServes } from './afterSales'

const serveStatuses = { applied: 1, reviewed: 1, agreed: 2, paid: 3, refused: 4, withdrawn: 5 } as const
const cancelSchedules = { applied: 1, reviewed: 1, agreed: 2, refused: 3, paid: 4, withdrawn: 0 } as const
const refundSchedules = { applied: 1, reviewed: 2, agreed: 3, refused: 4, paid: 5, withdrawn: 0 } as const

const toGoodsInfo = ({ goodsId, skuId, prodName, skuName, pic, price }: OrderLine, num: number) =>
  JSON.stringify({ prodId: goodsId, skuId, prodName, skuName, skuPic: pic, skuNum: num, skuPrice: toYuan(price) })

/** One record for each line of a case, each with the amount of the whole case. */
const toServeOrders = (order: TakeoutOrder, serve: AfterSalesCase) =>
  serve.lines.map(({ lineId, num }, index) => ({
    id: serve.id * 100 + index,
    orderId: order.id,
    childOrderId: lineId,
    goodsNum: num,
    ...showServe(serve),
    serveType: serve.kind === 'cancel' ? 4 : 1,
    serveStatus: serveStatuses[serve.step],
    ...(serve.kind === 'cancel' ? { cancelSchedule: cancelSchedules[serve.step] } : { onlyReturnSchedule: refundSchedules[serve.step] }),
    supplementPic: serve.supplementPic,
    returnTime: formatOptionalTime(serve.paidAt),
    goodsInfo: toGoodsInfo(
      order.lines.find(({ id }) => id === lineId)!,
      num,
    ),
  }))

/** The case that an after-sales record belongs to. */
export const findServe = ({ serves }: TakeoutOrder, recordId: number) => serves.find(({ id }) => id === Math.floor(recordId / 100))

function toOrderInfo({ db, schedule }: Platform, order: TakeoutOrder) {
  const { receiver } = order
  const shop = db(takeoutShops).get(order.shopId)!
  const now = schedule.now()
  const rider = findRiderPosition(order, shop, now)
  return {
    transType: `${order.transType}` as const,
    orderStatus: order.status,
    consignee: receiver?.consignee ?? '',
    phone: receiver?.phone ?? order.selfTakePhone,
    address: receiver?.address ?? '',
    addressId: receiver?.addressId,
    longitude: receiver?.longitude,
    latitude: receiver?.latitude,
    remark: order.remark,
    packFee: toYuan(order.packFee),
    deliveryFee: toYuan(order.deliveryFee),
    expectTime: formatOptionalTime(order.expectAt),
    isExpect: !order.arrivedAt && now > order.expectAt ? (1 as const) : (0 as const),
    arriveTime: formatOptionalTime(order.arrivedAt),
    reserveDeliveryTime: order.reserveDeliveryTime,
    selfTakeTime: order.selfTakeTime,
    selfTakePhone: order.selfTakePhone,
    distance: Math.round(order.km * 10) / 10,
    storeLongitude: shop.longitude,
    storeLatitude: shop.latitude,
    ...(rider && { riderLongitude: rider.longitude, riderLatitude: rider.latitude }),
    receivingOrderTime: formatOptionalTime(order.acceptedAt),
    diningOutTime: formatOptionalTime(order.readyAt),
    cutleryNum: order.cutleryNum,
    pickNo: order.pickNo,
    pickCode: order.pickCode,
  }
}

export function toBuyerOrder(platform: Platform, order: TakeoutOrder): LocalOrder {
  const { db } = platform
  const shop = db(takeoutShops).get(order.shopId)!
  const coupon = db(localCoupons).get(order.couponId)
  const [current, ...earlier] = listServes(order)
  const findServeLine = (line: OrderLine) => current?.lines.find(({ lineId }) => lineId === line.id)
  return {
    ...showOrder(order, shop),
    address: addressOf(shop),
    businessType: shop.businessType as '1' | '2',
    payStatus: payStatuses[order.pay],
    orderStatus: order.status,
    cancelStatus: current?.kind === 'cancel' ? 1 : undefined,
    isServe: current ? '1' : '0',
    coupons: coupon ? [{ fullUsable: coupon.fullUsable, value: coupon.value }] : [],
    timeoutDate: formatTime(payUntil(order)),
    ...(order.rider && { riderName: order.rider.name, riderPhone: order.rider.phone, riderPic: order.rider.pic }),
    ...(order.arrivedAt && { deliveryLong: Math.max(1, Math.round((order.arrivedAt - order.paidAt) / 60_000)) }),
    orderChildList: order.lines.map((line) => ({
      ...showLine(line),
      goodsInfo: toGoodsInfo(line, line.num),
      ...(current &&
        findServeLine(line) && {
          serveStatus: serveStatuses[current.step],
          serveNum: findServeLine(line)!.num,
          serveReason: current.reason,
        }),
    })),
    qmOrderInfo: toOrderInfo(platform, order),
    qmServeOrderList: [...(current ? [current] : []), ...earlier].flatMap((serve) => toServeOrders(order, serve)),
  }
}

export function toSellerOrder(platform: Platform, order: TakeoutOrder) {
  const isRefunded = order.pay === 'paid' && order.refunded > 0 && order.refunded >= totalDue(order)
  return {
    id: order.id,
    orderNumber: order.orderNumber,
    storeId: order.shopId,
    userId: order.userId,
    orderTime: formatTime(order.createdAt),
    createTime: formatTime(order.createdAt),
    payStatus: isRefunded ? 4 : order.pay === 'late' ? 3 : payStatuses[order.pay],
    orderStatus: order.status,
    totalPrice: toYuan(incomeOf(order)),
    couponValue: toYuan(sumOf(order.lines, ({ discount }) => discount)),
    remark: order.remark,
    childOrderList: order.lines.map((line) => ({ id: line.id, prodId: line.goodsId, goodsInfo: toGoodsInfo(line, line.num) })),
    qmOrderInfo: toOrderInfo(platform, order),
    ...(order.rider && { qmRider: { name: order.rider.name, phone: order.rider.phone } }),
    qmServeOrderList: listServes(order).flatMap((serve) => toServeOrders(order, serve)),
  }
}

/** An order's current case, as a row in the shop's console. */
export function toRefundRow(platform: Platform, order: TakeoutOrder) {
  const { qmOrderInfo, qmRider, orderNumber, orderTime } = toSellerOrder(platform, order)
  const serves = listServes(order)
  const current = serves.find(isServeOpen) ?? serves[0]!
  return {
    orderId: order.id,
    qmOrderInfo,
    ...(qmRider && { qmRider }),
    qmOrder: { id: order.id, orderTime, orderNumber },
    serveOrderList: toServeOrders(order, current),
  }
}
