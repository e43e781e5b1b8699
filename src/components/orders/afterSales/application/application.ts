/** The rules of an after-sales application: which goods it covers, what the buyer has to fill in, and what is sent. */
import type { OrderShippingInfo, RefundReason, ServeApplyItem } from '@/api/afterSales'
import type { MallOrder, MallOrderChild, OrderGoodsInfo, OrderReceiverInfo } from '@/api/orders'
import type { Amount } from '@/api/values'
import { readJsonText } from '@/core/jsonText'
import { addDecimal, multiplyDecimal, subtractDecimal } from '@/core/money'
import { isSameId, needList, type ApiRows, type Id } from '@/core/reply'
import type { ParsedAddress } from '@/components/address/region'

/** 1 refund only, 2 return and refund, 3 exchange. A string, because it comes from the page's query. */
export type ApplicationType = '1' | '2' | '3'

/** A goods line of the order, with its JSON fields parsed. */
export interface ApplicationLine {
  id: Id
  goodsInfo: OrderGoodsInfo
  /** The replacement in an exchange. Equals `goodsInfo` until the buyer chooses something else. */
  replaceGoods: OrderGoodsInfo
  shippingInfo?: OrderShippingInfo
  receiverInfo?: OrderReceiverInfo
}

export interface ApplicationSubject {
  lines: ApplicationLine[]
  /** The highest amount that can be refunded. */
  limit: Amount
}

function readLine({ id, goodsInfo, shippingInfo, receiverInfo }: MallOrderChild): ApplicationLine[] {
  const goods = readJsonText<OrderGoodsInfo>(goodsInfo)
  if (!goods) return []
  return [
    {
      id,
      goodsInfo: goods,
      replaceGoods: { ...goods },
      shippingInfo: readJsonText(shippingInfo),
      receiverInfo: readJsonText(receiverInfo),
    },
  ]
}

/** The part of an order's payment that has not been refunded yet. */
export const refundableAmount = ({ actualPay, price }: Pick<MallOrder, 'actualPay' | 'price'>): Amount =>
  Number(price) ? subtractDecimal(actualPay, price) : (actualPay ?? 0)

/**
 * Picks the goods lines of an application, and computes the refund limit. All lines of an order keep its sequence; a selection
 * has the sequence of `childIds`.
 */
export function readSubject(order: MallOrder | undefined, childIds: readonly string[]): ApplicationSubject {
  const children = order?.orderChildList ?? []
  const coversWholeOrder = children.every(({ id }) => childIds.includes(String(id)))
  const wanted = coversWholeOrder ? children : childIds.flatMap((wantedId) => children.filter(({ id }) => isSameId(id, wantedId)))
  const lines = wanted.flatMap(readLine)
  const limit = lines.reduce((sum, { goodsInfo }) => addDecimal(sum, multiplyDecimal(goodsInfo.skuPrice, goodsInfo.skuNum)), 0)
  return { lines, limit: coversWholeOrder && order?.actualPay ? refundableAmount(order) : limit }
}

/** `childIds` comes from the page's query: ids joined with ",". */
export async function loadSubject(request: Promise<ApiRows<MallOrder>>, childIds = ''): Promise<ApplicationSubject> {
  const [order] = await needList(request)
  return readSubject(order, childIds.split(',').filter(Boolean))
}

/** The entries that fit the type. The chosen entry always stays, so that it is still shown as chosen. */
export const filterByType = (entries: readonly RefundReason[], type: ApplicationType, chosen?: RefundReason) =>
  entries.filter((entry) => !entry.returnType || String(entry.returnType) === type || entry === chosen)

export interface ApplicationForm {
  type: ApplicationType
  /** The options for the state of the goods, as they are shown: the index of the chosen one is sent. */
  packageStates: readonly RefundReason[]
  packageState?: RefundReason
  reason?: RefundReason
  /** As typed. */
  price: string
  /** Whether "自行寄回" is chosen, the only way to return goods. */
  isSentByBuyer: boolean
  supplement: string
  pictures: readonly string[]
  shipping: Partial<OrderShippingInfo>
  receiver?: OrderReceiverInfo
}

export function findAmountError(price: string, limit: Amount, tooHighText = '填写金额不能高于'): string {
  if (!/^\d+(\.\d+)?$/.test(price) || Number(price) === 0) return '请输入有效的金额'
  return Number(price) > Number(limit) ? `${tooHighText}${limit}` : ''
}

/** The message for the first missing or invalid field. Empty if the form can be sent. */
export function findError(form: ApplicationForm, limit: Amount): string {
  const isExchange = form.type === '3'
  const noun = isExchange ? '换货' : '退款'
  if (form.type === '1' && !form.packageState) return '请选择货物状态'
  if (!form.reason) return `请选择${noun}原因`
  const amountError = isExchange ? '' : findAmountError(form.price, limit)
  if (amountError) return amountError
  if (form.type !== '1' && !form.isSentByBuyer) return '请选择退货方式'
  if (!form.supplement) return `请补充${noun}描述`
  return form.pictures.length ? '' : '请上传至少1张图片'
}

/** One item per goods line. Each contains the whole amount, not a share of it. */
export const toItems = (form: ApplicationForm, lines: readonly ApplicationLine[]): ServeApplyItem[] =>
  lines.map((line) => ({
    orderId: line.id,
    serveType: form.type,
    applyReason: form.reason!.content,
    applyReasonId: form.reason!.id,
    ...(form.type !== '3' && { price: form.price }),
    ...(form.type === '1' && { goodStatus: form.packageStates.indexOf(form.packageState!) }),
    supplement: form.supplement,
    supplementPic: form.pictures.join(','),
    goodsInfoDto: line.goodsInfo,
    ...(form.type !== '1' && { shippingInfoDto: form.shipping }),
    ...(form.type === '3' && { receiverInfoDto: form.receiver, replaceGoods: line.replaceGoods }),
  }))

/** Converts an address from the buyer's address book to the format of orders. */
export const toReceiver = ({ id, user_id, consignee, phone, info, address }: ParsedAddress): OrderReceiverInfo => ({
  confirm_id: id,
  user_id,
  confirm_person: consignee,
  confirm_phone: phone,
  province_id: address.province_id,
  province_name: address.province_name,
  city_id: address.city_id,
  city_name: address.city_name,
  area_name: address.area_name,
  address: info,
})
