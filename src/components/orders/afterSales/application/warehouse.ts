/** After-sales applications for cloud-warehouse orders. Each covers one goods line. */
import type { RefundReason } from '@/api/afterSales'
import type { MallOrder } from '@/api/orders'
import type { Amount } from '@/api/values'
import type { WarehouseServeApplyItem } from '@/api/warehouse'
import { readOrder, type OrderLine } from '@/components/orders/orderRecord'
import { formatPrice } from '@/core/format'
import { iconAftersalesReturn } from '@/core/pictures'
import { isSameId, needList, type ApiRows } from '@/core/reply'
import { findAmountError, refundableAmount } from './application'
import type { TypeOption } from './TypeChoice.vue'

const iconRefund = '/static/icon/iaftersalesRefund.png'

/** 1 picked up, 2 not picked up. */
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
  /** The one goods line; empty if it was not found. */
  lines: OrderLine[]
  /** The highest amount that can be refunded. */
  limit: Amount
}

export async function loadWarehouseSubject(request: Promise<ApiRows<MallOrder>>, childId: string): Promise<WarehouseSubject> {
  const [order] = await needList(request)
  const all = order ? readOrder('warehouse', order).orderChildList : []
  const lines = all.filter(({ id }) => isSameId(id, childId))
  const refundable = all.length > 1 ? lines[0]?.totalPrice : order && refundableAmount(order)
  return { lines, limit: formatPrice(refundable ?? 0) }
}

export interface WarehouseForm {
  /** From the page's query: one of the types in `warehouseTypes`. */
  type: string
  reason?: RefundReason
  /** As typed. Only used for type 3, goods that never arrived: the others are refunded in full. */
  price: string
  supplement: string
  pictures: readonly string[]
}

export const hasEditableAmount = ({ type }: Pick<WarehouseForm, 'type'>) => type === '3'

/** The message for the first missing or invalid field. Empty if the form can be sent. */
export function findWarehouseError(form: WarehouseForm, limit: Amount): string {
  if (!form.reason) return '请选择退款原因'
  if (hasEditableAmount(form)) {
    const error = form.price ? findAmountError(form.price, limit, '退款金额不能超过') : '请填写退款金额'
    if (error) return error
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
    price: Number(hasEditableAmount(form) ? form.price : totalPrice),
    orderId: id,
  }))
