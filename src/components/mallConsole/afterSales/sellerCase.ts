/** The state of an after-sales case as its seller sees it, and what the seller can do about it. */
import type { OrderGoodsInfo, OrderReceiverInfo } from '@/api/orders'
import type { StoreServeOrder } from '@/api/storeOrders'
import type { Notice } from '@/components/orders/afterSales/progress/flows'
import { readJsonText } from '@/core/jsonText'
import { splitPictures } from '@/core/pictures'
import type { AfterSalesSide, CaseKind } from './afterSalesSides'

/** An after-sales record with its JSON fields parsed. */
export interface SellerCase extends Omit<StoreServeOrder, 'goodsInfo' | 'replaceGoodsInfo' | 'receiverInfo' | 'supplementPic'> {
  goodsInfo?: OrderGoodsInfo
  replaceGoodsInfo?: OrderGoodsInfo
  receiverInfo: Partial<OrderReceiverInfo>
  pictures: string[]
  /** Undefined for an unknown type. */
  kind?: CaseKind
  status: number
  /** The progress of a return or an exchange: 2 agreed, 3 sent back, 4 received, 8 replacement sent, 5 done. */
  step: number
}

export function readCase({ kinds }: AfterSalesSide, record: StoreServeOrder): SellerCase {
  const kind = kinds[Number(record.serveType) - 1]
  return {
    ...record,
    goodsInfo: readJsonText(record.goodsInfo),
    replaceGoodsInfo: readJsonText(record.replaceGoodsInfo),
    receiverInfo: readJsonText(record.receiverInfo) ?? {},
    pictures: splitPictures(record.supplementPic),
    kind,
    status: Number(record.serveStatus),
    step: Number(kind === 'exchange' ? record.exchangeSchedule : record.returnsAndRefundsSchedule),
  }
}

const kindTexts = { refund: '退款', return: '退货', exchange: '换货' }
/** Such as "退货", for the buttons and the heading of the reason. */
export const toKindText = ({ kind = 'refund' }: SellerCase) => kindTexts[kind]

const states = ['待处理', '处理中', '申请已完成', '申请已驳回', '申请已关闭']
function stateName({ typeNames }: AfterSalesSide, { kind, serveType, status }: SellerCase): string {
  const name = typeNames?.[Number(serveType) - 1] ?? kindTexts[kind!]
  return name + (states[status - 1] ?? '申请')
}

type SellerNotice = Omit<Notice, 'when'> & { text: string }

/** The notice about the state of a case. A refund that has been paid has none, but a card of its own. */
export function noticeOf(side: AfterSalesSide, record: SellerCase): SellerNotice | undefined {
  const { kind, status, step, createTime } = record
  if (!kind) return undefined
  const title = stateName(side, record)
  const name = kind === 'return' ? side.returnName : kindTexts[kind]
  const { returnVerb } = side

  if (status === 4) return { state: 'ended', title, text: `驳回理由:${record.rejectReason ?? ''}` }
  if (status === 5) return { state: 'ended', title, text: `因买家主动取消${name}，${name}申请已关闭` }
  if (kind === 'refund') {
    if (status === 1) return { state: 'waiting', title, text: `申请时间: ${createTime ?? ''}` }
    return status === 2 ? { state: 'waiting', title, text: '退款处理中，等待平台退款' } : undefined
  }

  const task = kind === 'return' ? '请您确认收货且同意退款' : '请您及时发出新的商品'
  const received = `买家已${returnVerb}商品，收到商品并确认无误后，${task}`
  if (status === 1) return { state: 'waiting', title: `${name}待处理`, text: `买家${createTime ?? ''}提交${name}处理` }
  if (status === 3)
    return kind === 'exchange' && step === 5
      ? { state: 'done', title: '换货已完成', text: '买家已主动确认收到换货商品，换货完成' }
      : undefined
  if (status !== 2) return undefined
  if (step === 2) {
    const state = side.receiptStep === 2 ? 'todo' : 'waiting'
    return { state, title: `等待买家${returnVerb}商品`, text: `已同意${name}，等待买家${returnVerb}商品` }
  }
  if (step === 3) {
    const points = ['·若商品有问题：您可以联系买家进行协商或申请平台客服介入']
    return { state: 'todo', title: `请等待商品${returnVerb}`, text: received, points }
  }
  if (kind === 'return') return step === 4 ? { state: 'waiting', title: '请等待平台退款', text: '您已确认收货，请等待平台退款' } : undefined
  if (step === 4) return { state: 'todo', title: '请重新发货', text: received }
  return step === 8 ? { state: 'waiting', title: '商品已重新发出', text: '请等待用户收货' } : undefined
}

/** The steps of a return or an exchange. Refunds have none. */
export function stepsOf({ returnStepName, returnName }: AfterSalesSide, { kind, status, step }: SellerCase) {
  if (kind !== 'return' && kind !== 'exchange') return []
  const isAt = (...steps: number[]) => status === 2 && steps.includes(step)
  return [
    { name: '商家处理', isCurrent: status === 1 },
    { name: returnStepName, isCurrent: isAt(2, 3) },
    kind === 'return' ? { name: '商家退款', isCurrent: isAt(4, 20) } : { name: '商家发货', isCurrent: isAt(4, 8) },
    { name: `${kind === 'return' ? returnName : kindTexts.exchange}完成`, isCurrent: status === 3 },
  ]
}

/** The latest parcel of a case: the goods that the buyer returns, or their replacement. */
export function parcelOf(record: SellerCase) {
  const { kind, step, logisticsNo, deliveryCode, exchangeLogisticsNo, exchangeDeliveryCode } = record
  if (kind !== 'return' && kind !== 'exchange') return undefined
  if (step === 3) return { title: '包裹在路上', logisticsNo, deliveryCode }
  if (kind === 'return' || (step !== 8 && step !== 5)) return undefined
  const title = step === 8 ? '包裹在路上' : '包裹已签收'
  return { title, logisticsNo: exchangeLogisticsNo, deliveryCode: exchangeDeliveryCode }
}

/** Whether the seller has to send the replacement goods now. */
export const awaitsReplacement = ({ kind, status, step }: SellerCase) => kind === 'exchange' && status === 2 && step === 4

export type CaseButton = '平台介入' | '联系买家' | '拒绝' | '同意' | '确认收货' | '确认发货'

export function buttonsOf({ receiptStep, canCallPlatform }: AfterSalesSide, record: SellerCase | undefined): CaseButton[] {
  if (!record) return ['联系买家']
  const canConfirmReceipt = record.kind !== 'refund' && record.kind !== undefined && record.step === receiptStep
  return [
    ...(canCallPlatform && canConfirmReceipt ? ['平台介入' as const] : []),
    '联系买家',
    ...(record.status === 1 ? (['拒绝', '同意'] as const) : []),
    ...(canConfirmReceipt ? ['确认收货' as const] : []),
    ...(awaitsReplacement(record) ? ['确认发货' as const] : []),
  ]
}
