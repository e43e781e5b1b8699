/*
 * Serves the seller's side of after-sales cases for one store console, mall or warehouse, as its
 * `kind`, `role` and `prefix` decide. Requests about a case go through `needCase`, which ties it
 * to its line and order and checks that it belongs to the store. The handlers then check the
 * case's step before the shared lifecycle functions move it on. Accepting an application or
 * confirming returned goods ends with `continueServe`, while each record is built only after
 * `resume` has run.
 */
import type { StoreServeOrder } from '@/api/storeOrders'
import type { Platform } from '../../../platform'
import { ok, refuse, rows } from '../../../replies'
import { users } from '../../people/records'
import { toServeOrder } from '../buyer/afterSales'
import { findOrderOfLine } from '../lifecycle/orderLife'
import { matchesSearch } from '../lifecycle/addresses'
import { agree, refuseServe, sendReplacement, receiveReturn, type ServeCase } from '../lifecycle/afterSales'
import { remedyOf } from '../lifecycle/afterSalesStatus'
import { orders } from '../records/orders'
import type { StoreConsole } from './consoles'
import { resume, continueServe } from './simulatedSeller'
import { isInRange, readWaybill, toStoreOrder } from './orders'

/** Whether the seller has to act: decide on the application, confirm returned goods or send a replacement. */
function isSellersTurn({ order: { kind }, serve: { type, step, sentBack } }: ServeCase): boolean {
  const remedy = remedyOf(kind, type)
  // Warehouse buyers return the goods in person.
  if (step === 'agreed') return kind === 'warehouse' && remedy === 'return'
  // Goods sent back need the seller only once their parcel is signed for. After a return has
  // arrived, only an exchange leaves work, namely sending the replacement.
  return step === 'applied' || (step === 'sentBack' && !!sentBack?.isSigned) || (step === 'returned' && remedy === 'exchange')
}

/** The seller's side of refunds, returns and exchanges. */
export function serveSellerAfterSales(platform: Platform, { kind, role, prefix }: StoreConsole) {
  const { storeApi, db } = platform
  const path = `${prefix}/order/serveOrder`

  const needCase = (shopId: number, id: number): ServeCase => {
    const order = findOrderOfLine(platform, Math.floor(id / 100))
    const line = order?.lines.find((one) => one.id === Math.floor(id / 100))
    const serve = line?.serves.find((one) => one.id === id)
    if (!order || !line || !serve || order.storeId !== shopId || order.kind !== kind) throw refuse('售后记录不存在')
    return { order, line, serve }
  }

  function toRecord(found: ServeCase): StoreServeOrder {
    // This has to come first, because the record below is read from the same order, line and case
    // that `resume` receives.
    resume(platform, found)
    const { order, line } = found
    const { nickName, phone } = db(users).need(order.userId, '')
    const qmUser = { userName: nickName, phonenumber: phone || (order.receiver.confirm_phone ?? '') }
    return { ...toServeOrder(platform, found), orderStatus: `${line.status}`, qmUser }
  }

  storeApi.get(`${path}/list`, role, (call) => {
    const { shopId, text } = call
    // An empty `serveType` matches each case. Cases waiting for the seller come first, and within
    // both groups the newest lead, since the subtraction gives 0 for two cases of equal urgency.
    const found = db(orders)
      .list({ kind, storeId: shopId })
      .flatMap((order) => order.lines.flatMap((line) => line.serves.map((serve) => ({ order, line, serve }))))
      .filter(
        ({ order, line, serve }) =>
          ['', String(serve.type)].includes(text('serveType')) &&
          isInRange(call, serve.createdAt) &&
          matchesSearch(text('prodName'), platform, order, [line]),
      )
      .sort((a, b) => Number(isSellersTurn(b)) - Number(isSellersTurn(a)) || b.serve.createdAt - a.serve.createdAt)
    return rows(found, call, toRecord)
  })

  // `orderId` is the id of an order line here, not of the order.
  storeApi.get(`${path}/getServeOrderInfo`, role, ({ shopId, number }) => {
    const order = findOrderOfLine(platform, number('orderId'))
    if (order?.storeId !== shopId || order.kind !== kind) throw refuse('订单不存在')
    return ok(toStoreOrder(platform, order))
  })

  storeApi.get(`${path}/:id`, role, ({ shopId, number }) => ok(toRecord(needCase(shopId, number('id')))))

  storeApi.post(`${path}/reviewServeOrder`, role, ({ shopId, number, text }) => {
    const found = needCase(shopId, number('id'))
    const status = number('revieweStatus')
    // The step is checked first, so a second decision on the same case is refused whatever status
    // it carries.
    if (found.serve.step !== 'applied') throw refuse('该申请已处理，请刷新后查看')
    if (status !== 1 && status !== 2) throw refuse('请选择同意或拒绝')
    if (status === 1) {
      agree(platform, found)
      continueServe(platform, found)
    } else refuseServe(platform, found, text('rejectReason'))
    return ok(null, '操作成功')
  })

  storeApi.post(`${path}/confirmServeOrder`, role, ({ shopId, number }) => {
    const found = needCase(shopId, number('serveOrderId'))
    // Warehouse goods are handed over in person, so no shipping step comes between the agreement
    // and the receipt. A pure refund has no goods to confirm.
    const expectedStep = kind === 'warehouse' ? 'agreed' : 'sentBack'
    if (found.serve.step !== expectedStep || remedyOf(kind, found.serve.type) === 'refund') throw refuse('当前状态不能确认收货')
    receiveReturn(platform, found)
    continueServe(platform, found)
    return ok(null, '确认收货成功')
  })

  // Only mall stores get this endpoint. It accepts an exchange whose old goods have been received,
  // so `confirmServeOrder` has to come before it.
  if (kind === 'mall')
    storeApi.post(`${path}/exchangeDelivery`, role, ({ shopId, number, text }) => {
      const found = needCase(shopId, number('serveOrderId'))
      if (found.serve.step !== 'returned' || remedyOf(kind, found.serve.type) !== 'exchange') throw refuse('当前状态不能发货')
      sendReplacement(platform, found, readWaybill(text('exchangeLogisticsNo'), text('exchangeDeliveryCode')))
      return ok(null, '发货成功')
    })
}
