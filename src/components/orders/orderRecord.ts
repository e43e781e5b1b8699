import type { MallOrder, MallOrderChild, OrderGoodsInfo } from '@/api/orders'
import { readJsonText } from '@/core/jsonText'
import { deriveOrderStatus, openStatusOf, deriveLineStatus } from './orderStatus'

/** The mall's own orders, those picked up at a cloud warehouse, and those of product agents. */
export type OrderKind = 'mall' | 'warehouse' | 'dealer'

/** A goods line with `goodsInfo` parsed. */
export type OrderLine = Omit<MallOrderChild, 'goodsInfo'> & { goodsInfo: OrderGoodsInfo }

export interface OrderRecord extends Omit<MallOrder, 'orderChildList'> {
  kind: OrderKind
  /** Empty while an agency order is not confirmed. */
  orderChildList: OrderLine[]
}

const noGoods: OrderGoodsInfo = { prodId: '', prodName: '', skuName: '', skuPrice: '', skuPic: '', skuNum: 0 }

export const readGoods = (text: string | undefined): OrderGoodsInfo => readJsonText<OrderGoodsInfo>(text) ?? noGoods

export const readOrder = (kind: OrderKind, order: MallOrder): OrderRecord => ({
  ...order,
  kind,
  orderChildList: (order.orderChildList ?? []).map((line) => ({ ...line, goodsInfo: readGoods(line.goodsInfo) })),
})

/** Parses a cloud-warehouse order, for lists and its own page. It gets its status from the lines that are still open, if any. */
export function readWarehouseOrder(order: MallOrder): OrderRecord {
  const read = readOrder('warehouse', order)
  const orderChildList = read.orderChildList.map((line) => ({ ...line, orderStatus: deriveLineStatus(line) }))
  return { ...read, orderChildList, orderStatus: openStatusOf(orderChildList) ?? read.orderStatus }
}

/** Parses an order for a list. */
export const readListedOrder = (kind: OrderKind, order: MallOrder): OrderRecord =>
  kind === 'warehouse' ? readWarehouseOrder(order) : deriveOrderStatus(readOrder(kind, order))
