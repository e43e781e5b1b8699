/** The rules of an after-sales application: what it covers, what it asks for, and what is sent. */
import type { OrderShippingInfo, RefundReason, ServeApplyItem } from '@/api/afterSales'
import type { MallOrder, MallOrderChild, OrderGoodsInfo, OrderReceiverInfo } from '@/api/orders'
import type { Amount } from '@/api/values'
import { readJsonText } from '@/core/jsonText'
import { addDecimal, multiplyDecimal, subtractDecimal } from '@/core/money'
import { isSameId, needList, type ApiRows, type Id } from '@/core/reply'
import type { ReadAddress } from '@/components/address/region'

/** 1 refund only, 2 return and refund, 3 exchange; as it stands in the address. */
export type ApplicationType = '1' | '2' | '3'

/** A goods line of the order, with its JSON texts read. */
export interface ApplicationLine {
  id: Id
  goodsInfo: OrderGoodsInfo
  /** The goods wanted in exchange; the same ones until the buyer chooses others. */
  replaceGoods: OrderGoodsInfo
  shippingInfo?: OrderShippingInfo
  receiverInfo?: OrderReceiverInfo
}

export interface ApplicationSubject {
  lines: ApplicationLine[]
  /** The most that can be paid back. */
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

/** What was paid for an order, and has not come back yet. */
export const leftOf = ({ actualPay, price }: Pick<MallOrder, 'actualPay' | 'price'>): Amount =>
  Number(price) ? subtractDecimal(actualPay, price) : (actualPay ?? 0)

/** The wanted goods lines of an order: in its own sequence when they are all of them, or else in that of the ids. */
export function readSubject(order: MallOrder | undefined, childIds: readonly string[]): ApplicationSubject {
  const children = order?.orderChildList ?? []
  const isWhole = children.every(({ id }) => childIds.includes(String(id)))
  const wanted = isWhole ? children : childIds.flatMap((wantedId) => children.filter(({ id }) => isSameId(id, wantedId)))
  const lines = wanted.flatMap(readLine)
  const limit = lines.reduce((sum, { goodsInfo }) => addDecimal(sum, multiplyDecimal(goodsInfo.skuPrice, goodsInfo.skuNum)), 0)
  return { lines, limit: isWhole && order?.actualPay ? leftOf(order) : limit }
}

/** The goods lines that the address names by their ids, joined with ",". */
export async function loadSubject(asked: Promise<ApiRows<MallOrder>>, childIds = ''): Promise<ApplicationSubject> {
  const [order] = await needList(asked)
  return readSubject(order, childIds.split(',').filter(Boolean))
}

/** The entries that fit the type. One that has been chosen stays, so that its mark does not vanish. */
export const narrow = (entries: readonly RefundReason[], type: ApplicationType, chosen?: RefundReason) =>
  entries.filter((entry) => !entry.returnType || String(entry.returnType) === type || entry === chosen)

export interface ApplicationForm {
  type: ApplicationType
  /** The states that the goods can be in, as the buyer sees them. */
  packageStates: readonly RefundReason[]
  packageState?: RefundReason
  reason?: RefundReason
  /** As typed. */
  price: string
  /** The one way of returning goods has been chosen. */
  isSentByBuyer: boolean
  supplement: string
  pictures: readonly string[]
  shipping: Partial<OrderShippingInfo>
  receiver?: OrderReceiverInfo
}

export function findAmountFault(price: string, limit: Amount, complaint = '填写金额不能高于'): string {
  if (!/^\d+(\.\d+)?$/.test(price) || Number(price) === 0) return '请输入有效的金额'
  return Number(price) > Number(limit) ? `${complaint}${limit}` : ''
}

/** What keeps the form from being sent, in words for the person; an empty text when nothing does. */
export function findFault(form: ApplicationForm, limit: Amount): string {
  const isExchange = form.type === '3'
  const noun = isExchange ? '换货' : '退款'
  if (form.type === '1' && !form.packageState) return '请选择货物状态'
  if (!form.reason) return `请选择${noun}原因`
  const amountFault = isExchange ? '' : findAmountFault(form.price, limit)
  if (amountFault) return amountFault
  if (form.type !== '1' && !form.isSentByBuyer) return '请选择退货方式'
  if (!form.supplement) return `请补充${noun}描述`
  return form.pictures.length ? '' : '请上传至少1张图片'
}

/** One item for each goods line. Each carries the whole amount. */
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

/** An address of the buyer's book as orders keep it. */
export const toReceiver = ({ id, user_id, consignee, phone, info, address }: ReadAddress): OrderReceiverInfo => ({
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
