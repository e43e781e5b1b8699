import type { MallOrder, MallOrderChild, OrderGoodsInfo } from '@/api/orders'
import { readJsonText } from '@/core/jsonText'
import { deriveOrderStatus, openStatusOf, servedLineStatus } from './orderStatus'

/** The mall's own orders, those picked up at a cloud warehouse, and those of product agents. */
export type OrderKind = 'mall' | 'warehouse' | 'dealer'

/** A goods line whose goods have been read from their JSON text. */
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

/** An order of a cloud warehouse, in its list and on its own page: its state is that of the goods still to be picked up. */
export function readWarehouseOrder(order: MallOrder): OrderRecord {
  const read = readOrder('warehouse', order)
  const orderChildList = read.orderChildList.map((line) => ({ ...line, orderStatus: servedLineStatus(line) }))
  return { ...read, orderChildList, orderStatus: openStatusOf(orderChildList) ?? read.orderStatus }
}

/** An order as lists show it. */
export const readListedOrder = (kind: OrderKind, order: MallOrder): OrderRecord =>
  kind === 'warehouse' ? readWarehouseOrder(order) : deriveOrderStatus(readOrder(kind, order))
