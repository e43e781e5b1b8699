import type { StoreOrder, StoreOrderChild } from '@/api/storeOrders'
import type { StoreHomepage, StoreInfo, WarehouseStoreInfo } from '@/api/storeHome'
import type { OrderReceiverInfo } from '@/api/orders'
import type { Platform } from '../../../platform'
import { isSameId } from '../../../records'
import { ok, refuse, rows } from '../../../replies'
import type { Call } from '../../../routes'
import { formatTime } from '../../../times'
import { sumOf } from '../../money/cents'
import { listRegions } from '../../places/regions'
import { users } from '../../people/records'
import { toChild, toMallOrder } from '../buyer/orders'
import { receive, receiverOf, ship, statusOf } from '../course/orderLife'
import { sendParcel } from '../course/parcels'
import { isFoundBy, returnAddressOf } from '../course/places'
import { isInService, isServeOpen, serveStatusOf } from '../course/serveSteps'
import { shops } from '../records/goods'
import { orders, type Order, type OrderLine, type Parcel } from '../records/orders'
import { warehouseStores } from '../records/stores'
import { companies } from './couriers'
import { figuresOf } from './figures'
import type { Console } from './consoles'

const time = (at?: number) => (at ? formatTime(at) : undefined)

const countServes = ({ serves }: OrderLine, isCounted: (status: number) => boolean) =>
  serves.filter((serve) => isCounted(serveStatusOf(serve))).length

function toStoreChild(platform: Platform, order: Order, line: OrderLine): StoreOrderChild {
  const { transList, ...child } = toChild(platform, order, line)
  return {
    ...child,
    serveSum: countServes(line, (status) => status <= 2),
    serveFinishSum: countServes(line, (status) => status === 3),
    orderTransList: transList,
    shipTime: time(line.shippedAt),
    confirmTime: time(line.receivedAt),
  }
}

/** An order as its seller reads it. */
export function toStoreOrder(platform: Platform, order: Order): StoreOrder {
  const { id, orderNumber, totalPrice, transportFee, remark, actualPay, createTime } = toMallOrder(platform, order)
  const { nickName, avatar, phone } = platform.db(users).need(order.userId, '')
  // Whether the buyer has reviewed the goods is no matter of the order's course.
  const state = statusOf(order)
  const status = state === 8 ? 3 : state
  const childOrderList = order.lines.map((line) => toStoreChild(platform, order, line))
  return {
    id,
    orderNumber,
    orderStatus: `${status}`,
    status,
    totalPrice,
    actualPay,
    createTime,
    payTime: time(order.paidAt),
    // The console tells pay apps apart, and has no word for the balance.
    payType: order.payWay === 3 ? undefined : order.payWay,
    serveSum: sumOf(childOrderList, ({ serveSum = 0 }) => serveSum),
    remark,
    user: { avatar, userName: nickName, phonenumber: phone || order.receiver.confirm_phone },
    qmOrderAdditional: { transportFee: transportFee ?? 0 },
    childOrderList,
  }
}

/** Whether something happened within the days of a filter. */
export function isInRange({ text }: Call, at: number) {
  if (!text('startTime') && !text('endTime')) return true
  const day = new Date(at).toLocaleDateString('sv-SE')
  return day >= text('startTime') && (!text('endTime') || day <= text('endTime'))
}

/** The parcel that a seller hands to a courier. */
export function readWaybill(number: string, code: string): Pick<Parcel, 'deliveryCode' | 'logisticsNo'> {
  if (!companies.some(({ deliveryCode }) => deliveryCode === code)) throw refuse('物流公司不能为空')
  if (!/^[\w-]{5,40}$/.test(number)) throw refuse('请输入正确的物流单号')
  return { logisticsNo: number, deliveryCode: code }
}

/** The orders of a store, and what its seller does for them. */
export function sellerOrders(platform: Platform, { kind, role, prefix }: Console) {
  const { storeApi, db } = platform
  const ownOrders = (shopId: number) => db(orders).list({ kind, storeId: shopId })
  const isTask = ({ lines }: Order) => lines.some((line) => line.status === 1 && !isInService(line))

  storeApi.get(`${prefix}/order/order/list`, role, (call) => {
    const found = ownOrders(call.shopId)
      .filter((order) => {
        const status = statusOf(order)
        return (
          ['', String(status), ...(status === 8 ? ['3'] : [])].includes(call.text('orderStatus')) &&
          isInRange(call, order.createdAt) &&
          isFoundBy(call.text('prodName'), platform, order)
        )
      })
      // What the seller has to send comes first.
      .sort((a, b) => Number(isTask(b)) - Number(isTask(a)) || b.createdAt - a.createdAt)
    return rows(found, call, (order) => toStoreOrder(platform, order))
  })

  storeApi.get(`${prefix}/order/order/:id`, role, ({ shopId, text }) =>
    ok(toStoreOrder(platform, db(orders).need(text('id'), '订单不存在', { kind, storeId: shopId }))),
  )

  // The trace alone. An order is named by its own id, or by that of one of its lines.
  storeApi.get(`${prefix}/order/logistics/selectLogistics`, role, ({ shopId, text }) => {
    const parcels = ownOrders(shopId).flatMap(({ id, lines }) =>
      lines
        .filter((line) => [id, line.id].map(String).includes(text('orderId')))
        .flatMap((line) => [...line.parcels, ...line.serves.flatMap(({ sentBack, replacement }) => [sentBack, replacement])]),
    )
    const parcel = parcels.find((one) => one?.logisticsNo === text('logisticsNo') && one.deliveryCode === text('deliveryCode'))
    return ok(parcel?.trace ?? [])
  })

  /** The named lines of one order. */
  function needLines({ shopId, text, list }: Call, field: string) {
    const order = db(orders).find({ kind, storeId: shopId, orderNumber: text('orderNumber') })
    const ids = [...new Set(list(field))]
    const lines = order?.lines.filter(({ id }) => ids.includes(String(id))) ?? []
    if (!order || !lines.length || lines.length < ids.length) throw refuse('订单不存在')
    return { order, lines }
  }

  if (kind === 'warehouse') {
    storeApi.post(`${prefix}/order/order/verifyDelivery`, role, (call) => {
      const ready = needLines(call, 'childOrderIds').lines.filter((line) => line.status === 1 && !isInService(line))
      if (!ready.length) throw refuse('没有可以备货的商品')
      ship(platform, ready)
      return ok(null, '备货完成')
    })
    storeApi.post(`${prefix}/order/order/userPickup`, role, (call) => {
      const { order, lines } = needLines(call, 'childOrderIds')
      const ready = lines.filter((line) => line.status === 2 && !isInService(line))
      if (!ready.length) throw refuse('没有可以自提的商品')
      for (const line of ready) receive(platform, order, line)
      return ok(null, '自提成功')
    })
    return
  }

  // Goods that are under way already get a further parcel.
  storeApi.post(`${prefix}/order/order/verifyDelivery`, role, (call) => {
    const { order, lines } = needLines(call, 'childOrderIds')
    const waybill = readWaybill(call.text('logisticsNo'), call.text('deliveryCode'))
    if (lines.some((line) => line.status !== 1 && line.status !== 2)) throw refuse('当前状态不能发货')
    if (lines.some((line) => line.status === 1 && isInService(line))) throw refuse('商品正在售后处理中，不能发货')
    const journey = { from: returnAddressOf(platform, order).cityName, to: receiverOf(order, lines[0]!).city_name ?? '' }
    ship(platform, lines, sendParcel(platform, waybill, journey))
    return ok(null, '发货成功')
  })

  storeApi.post(`${prefix}/order/childOrder/editReceiverInfo`, role, (call) => {
    const { order, lines } = needLines(call, 'childOrderId')
    if (lines.some(({ status }) => status !== 1 && status !== 6)) throw refuse('商品已发货，不能修改地址')
    const { receiverInfo } = Object(call.body) as { receiverInfo?: Partial<OrderReceiverInfo> }
    const sent = (field: keyof OrderReceiverInfo) => String(receiverInfo?.[field] ?? '').trim()
    if (!sent('confirm_person') || !sent('confirm_phone') || !sent('address')) throw refuse('请填写完整的收货信息')
    // The address comes with the region's names in front.
    const ids = [sent('province_id'), sent('city_id'), sent('area_id')]
    const names = ids.map((id, level) => listRegions(Number(ids[level - 1] ?? 0)).find((region) => isSameId(region.id, id))?.name ?? '')
    const [province_name = '', city_name = '', area_name = ''] = names
    if (!city_name) throw refuse('请选择所在地区')
    for (const line of lines)
      line.receiver = {
        ...order.receiver,
        confirm_id: 0,
        confirm_person: sent('confirm_person'),
        confirm_phone: sent('confirm_phone'),
        province_id: Number(ids[0]),
        province_name,
        city_id: Number(ids[1]),
        city_name,
        area_id: Number(ids[2]) || '',
        area_name,
        lon: sent('lon'),
        lat: sent('lat'),
        address: sent('address').replace(names.join(''), ''),
      }
    return ok(null, '修改成功')
  })
}

/** What the first page of each console shows. */
export function sellerHomes(platform: Platform) {
  const { storeApi, db } = platform
  const count = (kind: Order['kind'], storeId: number) => {
    const own = db(orders).list({ kind, storeId })
    return (...statuses: number[]) => own.filter((order) => statuses.includes(statusOf(order))).length
  }
  const countOpenServes = (kind: Order['kind'], storeId: number) =>
    sumOf(db(orders).list({ kind, storeId }), ({ lines }) => sumOf(lines, ({ serves }) => serves.filter(isServeOpen).length))

  storeApi.get('/store/user/user/getInfo', 'store', ({ shopId }) => {
    const { id, businessName, storeBannerId, storeType } = db(shops).need(shopId, '店铺不存在')
    return ok<StoreInfo>({ id, businessName, storeBannerId, storeType })
  })

  storeApi.get('/store/store/business/homepage', 'store', ({ shopId }) => {
    const are = count('mall', shopId)
    return ok<StoreHomepage>({
      storeRemindVO: {
        pendingPayment: are(6),
        awaitingShipment: are(1),
        awaitingReceipt: are(2),
        awaitingEvaluation: are(8),
        inAfterSales: countOpenServes('mall', shopId),
      },
      todayDataVO: figuresOf(platform, shopId),
    })
  })

  storeApi.get('/warehousestore/user/user/getInfo', 'warehouseStore', ({ shopId }) => {
    const { id, warehouseName, picture } = db(warehouseStores).need(shopId, '自云仓不存在')
    return ok<WarehouseStoreInfo>({ id, businessName: warehouseName, storeBannerId: picture })
  })

  storeApi.get('/warehousestore/order/order/appOrderStatistics', 'warehouseStore', ({ shopId }) => {
    const are = count('warehouse', shopId)
    return ok({ 1: are(6), 2: are(1), 3: are(2), 4: countOpenServes('warehouse', shopId), 7: are(3, 8), 8: are(4) })
  })
}
