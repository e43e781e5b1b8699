/** After-sales applications for goods that are picked up at a cloud warehouse, one goods line at a time. */
import type { RefundReason } from '@/api/afterSales'
import type { MallOrder } from '@/api/orders'
import type { Amount } from '@/api/values'
import type { WarehouseServeApplyItem } from '@/api/warehouse'
import { readOrder, type OrderLine } from '@/components/orders/orderRecord'
import { formatPrice } from '@/core/format'
import { iconAftersalesReturn } from '@/core/pictures'
import { isSameId, needList, type ApiRows } from '@/core/reply'
import { findAmountFault, leftOf } from './application'
import type { TypeOption } from './TypeChoice.vue'

const iconRefund = '/static/icon/iaftersalesRefund.png'

/** The goods have been picked up (1), or not (2). */
type GoodStatus = 1 | 2

export const warehouseTypes: readonly (TypeOption & { goodStatus: GoodStatus })[] = [
  {
    type: 2,
    title: '退货退款（已提货）',
    note: '商品已自提，需要先将商品退回至自提点',
    picture: iconAftersalesReturn,
    goodStatus: 1,
  },
  {
    type: 1,
    title: '仅退款（货在自提点）',
    note: '商品未自提，货与店铺协商一致之退款无需退货',
    picture: iconRefund,
    goodStatus: 2,
  },
  {
    type: 3,
    title: '仅退款（缺货/货未送达）',
    note: '平台告知商品缺货，或商品未按时送达自提点',
    picture: iconRefund,
    goodStatus: 2,
  },
]

export interface WarehouseSubject {
  /** The goods line, or none. */
  lines: OrderLine[]
  /** The most that can be paid back. */
  limit: Amount
}

export async function loadWarehouseSubject(asked: Promise<ApiRows<MallOrder>>, childId: string): Promise<WarehouseSubject> {
  const [order] = await needList(asked)
  const all = order ? readOrder('warehouse', order).orderChildList : []
  const lines = all.filter(({ id }) => isSameId(id, childId))
  const left = all.length > 1 ? lines[0]?.totalPrice : order && leftOf(order)
  return { lines, limit: formatPrice(left ?? 0) }
}

export interface WarehouseForm {
  /** As it stands in the address. */
  type: string
  reason?: RefundReason
  /** As typed; only goods that never came are paid back in part. */
  price: string
  supplement: string
  pictures: readonly string[]
}

export const hasOwnAmount = ({ type }: Pick<WarehouseForm, 'type'>) => type === '3'

/** What keeps the form from being sent, in words for the person; an empty text when nothing does. */
export function findWarehouseFault(form: WarehouseForm, limit: Amount): string {
  if (!form.reason) return '请选择退款原因'
  if (hasOwnAmount(form)) {
    const fault = form.price ? findAmountFault(form.price, limit, '退款金额不能超过') : '请填写退款金额'
    if (fault) return fault
  }
  if (!form.supplement) return '请补充退款描述'
  return form.pictures.length ? '' : '请上传至少1张图片'
}

export const toWarehouseItems = (form: WarehouseForm, lines: readonly OrderLine[]): WarehouseServeApplyItem[] =>
  lines.map(({ id, goodsInfo, totalPrice }) => ({
    supplementPic: form.pictures.join(','),
    goodsInfoDto: goodsInfo,
    serveType: form.type as '1' | '2' | '3',
    applyReason: form.reason!.content,
    supplement: form.supplement,
    goodStatus: warehouseTypes.find(({ type }) => String(type) === form.type)!.goodStatus,
    price: Number(hasOwnAmount(form) ? form.price : totalPrice),
    orderId: id,
  }))
