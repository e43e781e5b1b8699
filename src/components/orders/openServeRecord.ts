import { getServeOrderDetail } from '@/api/afterSales'
import { getDealerServeOrderDetail } from '@/api/dealer'
import { dataOf, type Id } from '@/core/request'
import { maskWhile } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import type { OrderKind } from './orderRecord'

/** The page of an after-sales record, by its type: refund only, return and refund, exchange. */
const pages: Record<OrderKind, readonly [refund: string, returned: string, exchange: string]> = {
  mall: ['/pagesA/orderRequestRefund/orderRefunApplyDetail', '/pagesA/orderService/index', '/pagesA/orderService/orderExchangeProduct'],
  dealer: ['/pagesA/agent/orderRefunApplyDetail', '/pagesA/agent/orderReturnDetail', '/pagesA/agent/orderExchangeDetail'],
  warehouse: [
    '/pagesA/orderRequestRefund/wareHouseRefunApplyDetail',
    '/pagesA/orderService/warehouseIndex',
    '/pagesA/orderRequestRefund/wareHouseRefunApplyDetail',
  ],
}

interface ServeRecordLink {
  kind?: OrderKind
  /** The id of the after-sales record. */
  id: Id
  /** Empty if the caller only knows the record, as notifications do. */
  orderId?: Id
  /** Loaded if missing. */
  serveType?: Id
}

export async function openServeRecord({ kind = 'mall', id, orderId = '', serveType }: ServeRecordLink) {
  const isStillHere = nav.rememberPage()
  const type = serveType ?? (await fetchServeType(kind, id))
  const page = pages[kind][Number(type) - 1]
  if (page && isStillHere()) nav.push(page, { id: orderId, childId: id })
}

async function fetchServeType(kind: OrderKind, id: Id) {
  // The refund page of the cloud warehouses shows every type.
  if (kind === 'warehouse') return 1
  const ask = kind === 'dealer' ? getDealerServeOrderDetail : getServeOrderDetail
  return (await dataOf(maskWhile(ask(id))))?.serveType
}
