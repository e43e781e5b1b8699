import type { MallOrder, MallOrderChild, OrderGoodsInfo } from '@/api/orders'
import { readJsonText } from '@/core/jsonText'
import { deriveOrderStatus } from './orderStatus'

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

/** An order as lists show it. The orders of cloud warehouses keep their status while goods are in after-sales. */
export function readListedOrder(kind: OrderKind, order: MallOrder): OrderRecord {
  const read = readOrder(kind, order)
  return kind === 'warehouse' ? read : deriveOrderStatus(read)
}

export const isServed = ({ isServe }: Pick<MallOrderChild, 'isServe'> | Pick<MallOrder, 'isServe'>) => Number(isServe) === 1
