import type { ShipmentForm, StoreOrder, StoreOrderChild } from '@/api/storeOrders'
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
import { markReceived, receiverOf, markShipped, statusOf } from '../lifecycle/orderLife'
import { sendParcel } from '../lifecycle/parcels'
import { matchesSearch, returnAddressOf } from '../lifecycle/addresses'
import { hasOpenAfterSales, isServeOpen, serveStatusOf } from '../lifecycle/afterSalesStatus'
import { shops } from '../records/goods'
import { orders, type Order, type OrderLine, type Parcel } from '../records/orders'
import { warehouseStores } from '../records/stores'
import { companies } from './couriers'
import { figuresOf } from './figures'
import type { StoreConsole } from './consoles'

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

/** An order as the seller sees it. */
export function toStoreOrder(platform: Platform, order: Order): StoreOrder {
  const { id, orderNumber, totalPrice, transportFee, remark, actualPay, createTime } = toMallOrder(platform, order)
  const { nickName, avatar, phone } = platform.db(users).need(order.userId, '')
  // For sellers, an order that awaits a review (8) is simply received (3).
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
    // The console only knows pay apps, so a payment from the balance has no type.
    payType: order.payWay === 3 ? undefined : order.payWay,
    serveSum: sumOf(childOrderList, ({ serveSum = 0 }) => serveSum),
    remark,
    user: { avatar, userName: nickName, phonenumber: phone || order.receiver.confirm_phone },
    qmOrderAdditional: { transportFee: transportFee ?? 0 },
    childOrderList,
  }
}

/** Whether a time lies within the date range of a filter. */
export function isInRange({ text }: Call, at: number) {
  if (!text('startTime') && !text('endTime')) return true
  const day = new Date(at).toLocaleDateString('sv-SE')
  return day >= text('startTime') && (!text('endTime') || day <= text('endTime'))
}

/** Checks the courier and the waybill number that a seller has entered. */
export function readWaybill(number: string, code: string): Pick<Parcel, 'deliveryCode' | 'logisticsNo'> {
  if (!companies.some(({ deliveryCode }) => deliveryCode === code)) throw refuse('物流公司不能为空')
  if (!/^[\w-]{5,40}$/.test(number)) throw refuse('请输入正确的物流单号')
  return { logisticsNo: number, deliveryCode: code }
}

/** Order management in the console of a store. */
export function serveSellerOrders(platform: Platform, { kind, role, prefix }: StoreConsole) {
  const { storeApi, db } = platform
  const ownOrders = (shopId: number) => db(orders).list({ kind, storeId: shopId })
  const needsShipping = ({ lines }: Order) => lines.some((line) => line.status === 1 && !hasOpenAfterSales(line))

  storeApi.get(`${prefix}/order/order/list`, role, (call) => {
    const found = ownOrders(call.shopId)
      .filter((order) => {
        const status = statusOf(order)
        return (
          ['', String(status), ...(status === 8 ? ['3'] : [])].includes(call.text('orderStatus')) &&
          isInRange(call, order.createdAt) &&
          matchesSearch(call.text('prodName'), platform, order)
        )
      })
      // Orders that the seller has to send come first.
      .sort((a, b) => Number(needsShipping(b)) - Number(needsShipping(a)) || b.createdAt - a.createdAt)
    return rows(found, call, (order) => toStoreOrder(platform, order))
  })

  storeApi.get(`${prefix}/order/order/:id`, role, ({ shopId, text }) =>
    ok(toStoreOrder(platform, db(orders).need(text('id'), '订单不存在', { kind, storeId: shopId }))),
  )

  // Returns only the tracking entries. `orderId` is the id of an order or of one of its lines.
  storeApi.get(`${prefix}/order/logistics/selectLogistics`, role, ({ shopId, text }) => {
    const parcels = ownOrders(shopId).flatMap(({ id, lines }) =>
      lines
        .filter((line) => [id, line.id].map(String).includes(text('orderId')))
        .flatMap((line) => [...line.parcels, ...line.serves.flatMap(({ sentBack, replacement }) => [sentBack, replacement])]),
    )
    const parcel = parcels.find((one) => one?.logisticsNo === text('logisticsNo') && one.deliveryCode === text('deliveryCode'))
    return ok(parcel?.trace ?? [])
  })

  /** Finds an order and those of its lines whose ids are in `field`. */
  function needLines({ shopId, text, list }: Call, field: string) {
    const order = db(orders).find({ kind, storeId: shopId, orderNumber: text('orderNumber') })
    const ids = [...new Set(list(field))]
    const lines = order?.lines.filter(({ id }) => ids.includes(String(id))) ?? []
    if (!order || !lines.length || lines.length < ids.length) throw refuse('订单不存在')
    return { order, lines }
  }

  if (kind === 'warehouse') {
    storeApi.post(`${prefix}/order/order/verifyDelivery`, role, (call) => {
      const ready = needLines(call, 'childOrderIds').lines.filter((line) => line.status === 1 && !hasOpenAfterSales(line))
      if (!ready.length) throw refuse('没有可以备货的商品')
      markShipped(platform, ready)
      return ok(null, '备货完成')
    })
    storeApi.post(`${prefix}/order/order/userPickup`, role, (call) => {
      const { order, lines } = needLines(call, 'childOrderIds')
      const ready = lines.filter((line) => line.status === 2 && !hasOpenAfterSales(line))
      if (!ready.length) throw refuse('没有可以自提的商品')
      for (const line of ready) markReceived(platform, order, line)
      return ok(null, '自提成功')
    })
    return
  }

  // Goods that were already sent get an additional parcel.
  storeApi.post(`${prefix}/order/order/verifyDelivery`, role, (call) => {
    const { order, lines } = needLines(call, 'childOrderIds')
    const waybill = readWaybill(call.text('logisticsNo'), call.text('deliveryCode'))
    if (lines.some((line) => line.status !== 1 && line.status !== 2)) throw refuse('当前状态不能发货')
    if (lines.some((line) => line.status === 1 && hasOpenAfterSales(line))) throw refuse('商品正在售后处理中，不能发货')
    const { shippingInfo } = Object(call.body) as Partial<ShipmentForm>
    // A further parcel may only correct the number of the first.
    for (const line of lines) line.shipFromId ||= Number(shippingInfo?.deliveryId)
    const journey = { from: returnAddressOf(platform, order, lines[0]).cityName, to: receiverOf(order, lines[0]!).city_name ?? '' }
    markShipped(platform, lines, sendParcel(platform, waybill, journey))
    return ok(null, '发货成功')
  })

  storeApi.post(`${prefix}/order/childOrder/editReceiverInfo`, role, (call) => {
    const { order, lines } = needLines(call, 'childOrderId')
    if (lines.some(({ status }) => status !== 1 && status !== 6)) throw refuse('商品已发货，不能修改地址')
    const { receiverInfo } = Object(call.body) as { receiverInfo?: Partial<OrderReceiverInfo> }
    const sent = (field: keyof OrderReceiverInfo) => String(receiverInfo?.[field] ?? '').trim()
    if (!sent('confirm_person') || !sent('confirm_phone') || !sent('address')) throw refuse('请填写完整的收货信息')
    // The address begins with the names of the region, which are removed below.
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

/** What the home page of each console shows. */
export function serveSellerHomes(platform: Platform) {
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
    const countByStatus = count('mall', shopId)
    return ok<StoreHomepage>({
      storeRemindVO: {
        pendingPayment: countByStatus(6),
        awaitingShipment: countByStatus(1),
        awaitingReceipt: countByStatus(2),
        awaitingEvaluation: countByStatus(8),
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
    const countByStatus = count('warehouse', shopId)
    return ok({
      1: countByStatus(6),
      2: countByStatus(1),
      3: countByStatus(2),
      4: countOpenServes('warehouse', shopId),
      7: countByStatus(3, 8),
      8: countByStatus(4),
    })
  })
}
