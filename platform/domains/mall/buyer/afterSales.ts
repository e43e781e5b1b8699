import type { LogisticsTrace, RefundConfig, ServeApplyItem, ServeOrder } from '@/api/afterSales'
import type { OrderGoodsInfo } from '@/api/orders'
import type { Platform } from '../../../platform'
import { isSameId } from '../../../records'
import { ok, refuse } from '../../../replies'
import type { Call } from '../../../routes'
import { formatOptionalTime, formatTime } from '../../../times'
import { orderEndpoints, type OrderEndpoints } from '../records/families'
import { continueServe, resume, scheduleShipping } from '../seller/simulatedSeller'
import { splitByWeight, sumOf, toCents, toYuan, type Cents } from '../../money/cents'
import { findOrderOfLine, remainingAmount, paidFor, receiverOf, totalDue } from '../lifecycle/orderLife'
import { toMallOrder } from './orders'
import { orders, type Order, type OrderLine, type Parcel, type ServeRecord, type ServeStep } from '../records/orders'
import { finishExchange, sendBack, type ServeCase } from '../lifecycle/afterSales'
import { hasAfterSales, serveStatusOf, remedyOf } from '../lifecycle/afterSalesStatus'
import { findStore, matchesSearch, readReceiver, returnAddressOf } from '../lifecycle/addresses'
import { findSku, toGoodsInfo, type GoodsKind } from '../records/skus'

/** Progress codes sent to the app for each step. `refundCodes` lists the differences for refunds without return. */
const progressCodes: Record<ServeStep, number> = {
  applied: 1,
  agreed: 2,
  sentBack: 3,
  returned: 4,
  replaced: 8,
  done: 5,
  refused: 6,
  withdrawn: 7,
}
const progressFields = { refund: 'onlyReturnSchedule', return: 'returnsAndRefundsSchedule', exchange: 'exchangeSchedule' } as const
/** Warehouse refunds have their own code for the time until the platform pays. */
const refundCodes = (kind: GoodsKind): Partial<Record<ServeStep, number>> => ({ done: 4, ...(kind === 'warehouse' && { agreed: 20 }) })
function progressOf({ kind }: Order, { type, step }: ServeRecord) {
  const remedy = remedyOf(kind, type)
  return { [progressFields[remedy]]: (remedy === 'refund' && refundCodes(kind)[step]) || progressCodes[step] }
}

const toTrace = ({ deliveryCode, logisticsNo, trace, isSigned }: Parcel): LogisticsTrace => ({
  com: deliveryCode,
  num: logisticsNo,
  state: Number(trace[0]?.statusCode ?? 0),
  ischeck: isSigned ? 1 : 0,
  data: trace,
})

/** An after-sales application as the buyer sees it. */
export function toServeOrder(platform: Platform, { order, line, serve }: ServeCase): ServeOrder {
  const { name, picture, phone, ...place } = findStore(platform, order)
  const { sentBack, replacement } = serve
  return {
    id: serve.id,
    serveNumber: `S${order.orderNumber.slice(1)}${String(serve.id % 10000).padStart(4, '0')}`,
    orderNumber: order.orderNumber,
    orderId: line.id,
    serveType: serve.type,
    serveStatus: serveStatusOf(serve),
    ...progressOf(order, serve),
    goodsInfo: JSON.stringify(line.goods),
    replaceGoodsInfo: serve.wantedGoods && JSON.stringify(serve.wantedGoods),
    receiverInfo: JSON.stringify(serve.receiver ?? receiverOf(order, line)),
    shippingInfo: JSON.stringify(returnAddressOf(platform, order, line)),
    logisticsNo: sentBack?.logisticsNo,
    deliveryCode: sentBack?.deliveryCode,
    logisticsInfo: sentBack && JSON.stringify(toTrace(sentBack)),
    exchangeLogisticsNo: replacement?.logisticsNo,
    exchangeDeliveryCode: replacement?.deliveryCode,
    price: serve.price ? toYuan(serve.price) : '',
    actualPay: toYuan(paidFor(line)),
    applyReason: serve.reason,
    supplement: serve.supplement,
    supplementPic: serve.pictures,
    rejectReason: serve.rejectReason,
    createTime: formatTime(serve.createdAt),
    revieweTime: formatOptionalTime(serve.reviewedAt),
    storeId: order.storeId,
    storeName: name,
    storePic: picture,
    storePhone: phone,
    ...place,
  }
}

const choices = (texts: string[], returnType?: '1' | '2' | '3') => texts.map((content) => ({ content, returnType }))
const numbered = (list: ReturnType<typeof choices>) => list.map((choice, at) => ({ id: at + 1, ...choice }))

const refundConfig: RefundConfig = {
  packageStatus: numbered(choices(['未收到货', '已收到货'])),
  refundReason: numbered([
    ...choices(['不喜欢/不想要了', '商品信息描述不符', '商品质量问题']),
    ...choices(['拍错/多拍', '未按约定时间发货', '快递一直未送达'], '1'),
    ...choices(['收到商品破损', '商家发错货', '少件/漏发'], '2'),
    ...choices(['尺码或规格不合适', '商品有瑕疵', '颜色或款式发错'], '3'),
  ]),
}

/** Returns the order line, or refuses when no application of this type can be made for it. */
function needLine({ kind, lines }: Order, id: number, type: ServeRecord['type']): OrderLine {
  const line = lines.find((one) => one.id === id)
  // Agency goods that are out of stock are not refunded automatically; the agent has to ask.
  const canApply = line && ([1, 2, 3].includes(line.status) || (line.status === 7 && kind === 'dealer' && remainingAmount(line)))
  if (!canApply) throw refuse('该商品不能申请售后')
  if (hasAfterSales({ kind }, line)) throw refuse('该商品已申请过售后')
  if (remedyOf(kind, type) !== 'refund' && line.status !== 2 && line.status !== 3) throw refuse('商品尚未发货，请选择仅退款')
  return line
}

/**
 * Splits the requested refund among the lines, up to what is left of the payment. The app sends the whole amount with every line.
 */
function splitRefund(order: Order, lines: OrderLine[], requested: Cents): Cents[] {
  const isWholeOrder = lines.length === order.lines.length
  const refundableAmount = isWholeOrder ? totalDue(order) - sumOf(order.lines, ({ refunded }) => refunded) : sumOf(lines, remainingAmount)
  return splitByWeight(
    Math.min(requested, refundableAmount),
    lines.map((line) => remainingAmount(line) || 1),
  )
}

/** Refunds, returns and exchanges of all kinds of orders. */
export function serveMallAfterSales(platform: Platform) {
  const { api, db } = platform
  for (const family of orderEndpoints) serveAfterSales(platform, family)
  api.get('/order/refund/config', 'anyone', () => ok(refundConfig))

  // Only tracks parcels of the user's own orders.
  api.post('/order/Serve/kuaidi', 'user', ({ user, text }) => {
    const parcels = db(orders)
      .list({ userId: user.id })
      .flatMap(({ lines }) =>
        lines.flatMap(({ parcels, serves }) => [...parcels, ...serves.flatMap(({ sentBack, replacement }) => [sentBack, replacement])]),
      )
    const parcel = parcels.find((one) => one?.logisticsNo === text('num') && one.deliveryCode === text('com'))
    if (!parcel) throw refuse('暂无物流信息')
    return ok({ body: JSON.stringify(toTrace(parcel)) })
  })

  // The id belongs to an order or to one of its lines.
  api.post('/order/getOrder/by/:id', 'user', ({ user, number }) => {
    const order = db(orders).get(number('id')) ?? findOrderOfLine(platform, number('id'))
    return ok(order?.userId === user.id ? toMallOrder(platform, order) : null)
  })
  api.post('/order/getOrder/by/', 'user', () => ok(null))
}

function serveAfterSales(platform: Platform, { kind, prefix }: OrderEndpoints) {
  const { api, db, schedule } = platform
  const ownOrders = (userId: number) => db(orders).list({ kind, userId })

  const needCase = (userId: number, id: number): ServeCase => {
    const order = findOrderOfLine(platform, Math.floor(id / 100))
    const line = order?.lines.find((one) => one.id === Math.floor(id / 100))
    const serve = line?.serves.find((one) => one.id === id)
    if (!order || !line || !serve || order.userId !== userId || order.kind !== kind) throw refuse('售后记录不存在')
    return { order, line, serve }
  }

  /** Reads the goods wanted in exchange, which must be a SKU of the same product. */
  function readWantedGoods({ goods }: OrderLine, sent: OrderGoodsInfo = goods): OrderGoodsInfo {
    const found = findSku(platform, kind, Number(sent.skuId))
    const num = Number(sent.skuNum)
    if (!found || !isSameId(found.product.id, goods.prodId)) throw refuse('请选择同款商品的规格')
    if (!Number.isInteger(num) || num < 1 || num > goods.skuNum) throw refuse(`最多可换${goods.skuNum}个`)
    if (found.storedSku.actualStocks < num) throw refuse('换货商品库存不足')
    return toGoodsInfo(found, num)
  }

  api.post(`${prefix}/serveOrder`, 'user', ({ user, body }) => {
    const { list } = Object(body) as { list?: ServeApplyItem[] }
    const [first] = Array.isArray(list) ? list : []
    if (!list || !first) throw refuse('请选择申请售后的商品')
    const type = Number(first.serveType) as 1 | 2 | 3
    if (![1, 2, 3].includes(type)) throw refuse('请选择售后类型')
    const isExchange = remedyOf(kind, type) === 'exchange'
    if (!first.applyReason) throw refuse(isExchange ? '请选择换货原因' : '请选择退款原因')

    const order = findOrderOfLine(platform, Number(first.orderId))
    if (!order || order.userId !== user.id || order.kind !== kind) throw refuse('订单不存在')
    const lines = list.map(({ orderId }) => needLine(order, Number(orderId), type))
    if (new Set(lines).size < lines.length) throw refuse('同一商品不能重复申请')
    const requested = toCents(first.price ?? 0)
    if (!isExchange && requested <= 0) throw refuse('请输入有效的金额')
    const prices = isExchange ? [] : splitRefund(order, lines, requested)
    const wanted = isExchange ? list.map(({ replaceGoods }, at) => readWantedGoods(lines[at]!, replaceGoods)) : []
    // The original receiver may have been deleted from the address book, or entered by the seller, so is not looked up there.
    const formerReceiver = receiverOf(order, lines[0]!)
    // The id alone doesn't tell whether the buyer has chosen another receiver: the address may have been edited.
    const { receiverInfoDto = formerReceiver } = first
    const isNew = isExchange && JSON.stringify(receiverInfoDto) !== JSON.stringify(formerReceiver)
    const receiver = isNew ? readReceiver(platform, user.id, receiverInfoDto) : formerReceiver

    lines.forEach((line, at) => {
      const serve: ServeRecord = {
        id: line.id * 100 + line.serves.length,
        type,
        step: 'applied',
        price: prices[at] ?? 0,
        reason: first.applyReason,
        supplement: first.supplement ?? '',
        pictures: first.supplementPic ?? '',
        rejectReason: '',
        ...(isExchange && { wantedGoods: wanted[at], receiver }),
        createdAt: schedule.now(),
        reviewedAt: 0,
      }
      line.serves.push(serve)
      continueServe(platform, { order, line, serve })
    })
    return ok(null, '申请提交成功')
  })

  api.post(`${prefix}/serveOrder/list`, 'user', ({ user, text, pageNum, pageSize }) => {
    const cases = ownOrders(user.id)
      .flatMap((order) => order.lines.flatMap((line) => line.serves.map((serve) => ({ order, line, serve }))))
      .filter(({ order, line }) => matchesSearch(text('goodsName'), platform, order, [line]))
      .sort((a, b) => b.serve.createdAt - a.serve.createdAt)
    return ok(cases.slice((pageNum - 1) * pageSize, pageNum * pageSize).map((found) => toServeOrder(platform, found)))
  })

  api.get(`${prefix}/serveOrder/info/:id`, 'user', ({ user, number }) => {
    const found = needCase(user.id, number('id'))
    resume(platform, found)
    return ok(toServeOrder(platform, found))
  })

  const withdraw = ({ user, number }: Call<'user'>) => {
    const { order, line, serve } = needCase(user.id, number('id'))
    const canWithdraw = ['applied', 'refused'].includes(serve.step) || (serve.step === 'agreed' && remedyOf(kind, serve.type) !== 'refund')
    if (!canWithdraw) throw refuse('当前状态不能取消售后申请')
    serve.step = 'withdrawn'
    if (line.status === 1) scheduleShipping(platform, order)
    return ok(null, '取消成功')
  }
  api.post(`${prefix}/serveOrder/delete`, 'user', withdraw)
  api.delete(`${prefix}/serveOrder/:id`, 'user', withdraw)

  api.post(`${prefix}/serveOrder/addTransNo`, 'user', ({ user, text, number }) => {
    const found = needCase(user.id, number('id'))
    if (found.serve.step !== 'agreed' || remedyOf(kind, found.serve.type) === 'refund') throw refuse('当前状态不能填写物流单号')
    const waybill = { logisticsNo: text('logisticsNo'), deliveryCode: text('deliveryCode') }
    if (!/^[\w-]{5,40}$/.test(waybill.logisticsNo)) throw refuse('请输入正确的物流单号')
    if (!waybill.deliveryCode) throw refuse('请选择快递公司')
    sendBack(platform, found, waybill, () => continueServe(platform, found))
    return ok(null, '提交成功')
  })

  api.post(`${prefix}/serveOrder/confirm/:id`, 'user', ({ user, number }) => {
    const found = needCase(user.id, number('id'))
    if (found.serve.step !== 'replaced') throw refuse('商家尚未发出换货商品')
    finishExchange(platform, found)
    return ok(null, '确认收货成功')
  })
}
