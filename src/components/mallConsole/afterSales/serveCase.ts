/** Where an after-sales case stands for its seller, and what can be done about it. */
import type { OrderGoodsInfo, OrderReceiverInfo } from '@/api/orders'
import type { StoreServeOrder } from '@/api/storeOrders'
import type { Notice } from '@/components/orders/afterSales/progress/flows'
import { readJsonText } from '@/core/jsonText'
import { splitPictures } from '@/core/pictures'
import type { ServeSide, Way } from './serveSides'

/** A record whose JSON texts have been read. */
export interface SellerCase extends Omit<StoreServeOrder, 'goodsInfo' | 'replaceGoodsInfo' | 'receiverInfo' | 'supplementPic'> {
  goodsInfo?: OrderGoodsInfo
  replaceGoodsInfo?: OrderGoodsInfo
  receiverInfo: Partial<OrderReceiverInfo>
  pictures: string[]
  /** Undefined for a type that nobody knows. */
  way?: Way
  status: number
  /** How far a return or an exchange is: 2 agreed, 3 sent back, 4 received, 8 sent anew, 5 done. */
  step: number
}

export function readCase({ ways }: ServeSide, record: StoreServeOrder): SellerCase {
  const way = ways[Number(record.serveType) - 1]
  return {
    ...record,
    goodsInfo: readJsonText(record.goodsInfo),
    replaceGoodsInfo: readJsonText(record.replaceGoodsInfo),
    receiverInfo: readJsonText(record.receiverInfo) ?? {},
    pictures: splitPictures(record.supplementPic),
    way,
    status: Number(record.serveStatus),
    step: Number(way === 'exchange' ? record.exchangeSchedule : record.returnsAndRefundsSchedule),
  }
}

const words = { refund: '退款', return: '退货', exchange: '换货' }
/** "退货": stands in the buttons and above the reason. */
export const wordOf = ({ way = 'refund' }: SellerCase) => words[way]

const states = ['待处理', '处理中', '申请已完成', '申请已驳回', '申请已关闭']
function stateName({ typeNames }: ServeSide, { way, serveType, status }: SellerCase): string {
  const name = typeNames?.[Number(serveType) - 1] ?? words[way!]
  return name + (states[status - 1] ?? '申请')
}

type SellerNotice = Omit<Notice, 'when'> & { text: string }

/** What is to be said of the case. A refund that has been paid has a card of its own. */
export function noticeOf(side: ServeSide, record: SellerCase): SellerNotice | undefined {
  const { way, status, step, createTime } = record
  if (!way) return undefined
  const title = stateName(side, record)
  const name = way === 'return' ? side.returnName : words[way]
  const { giveBack } = side

  if (status === 4) return { mood: 'ended', title, text: `驳回理由:${record.rejectReason ?? ''}` }
  if (status === 5) return { mood: 'ended', title, text: `因买家主动取消${name}，${name}申请已关闭` }
  if (way === 'refund') {
    if (status === 1) return { mood: 'waiting', title, text: `申请时间: ${createTime ?? ''}` }
    return status === 2 ? { mood: 'waiting', title, text: '退款处理中，等待平台退款' } : undefined
  }

  const task = way === 'return' ? '请您确认收货且同意退款' : '请您及时发出新的商品'
  const received = `买家已${giveBack}商品，收到商品并确认无误后，${task}`
  if (status === 1) return { mood: 'waiting', title: `${name}待处理`, text: `买家${createTime ?? ''}提交${name}处理` }
  if (status === 3)
    return way === 'exchange' && step === 5
      ? { mood: 'done', title: '换货已完成', text: '买家已主动确认收到换货商品，换货完成' }
      : undefined
  if (status !== 2) return undefined
  if (step === 2) {
    const mood = side.receivesAt === 2 ? 'todo' : 'waiting'
    return { mood, title: `等待买家${giveBack}商品`, text: `已同意${name}，等待买家${giveBack}商品` }
  }
  if (step === 3) {
    const points = ['·若商品有问题：您可以联系买家进行协商或申请平台客服介入']
    return { mood: 'todo', title: `请等待商品${giveBack}`, text: received, points }
  }
  if (way === 'return') return step === 4 ? { mood: 'waiting', title: '请等待平台退款', text: '您已确认收货，请等待平台退款' } : undefined
  if (step === 4) return { mood: 'todo', title: '请重新发货', text: received }
  return step === 8 ? { mood: 'waiting', title: '商品已重新发出', text: '请等待用户收货' } : undefined
}

/** The way of a return or an exchange. */
export function stepsOf({ giveBackStep, returnName }: ServeSide, { way, status, step }: SellerCase) {
  if (way !== 'return' && way !== 'exchange') return []
  const isAt = (...steps: number[]) => status === 2 && steps.includes(step)
  return [
    { name: '商家处理', isCurrent: status === 1 },
    { name: giveBackStep, isCurrent: isAt(2, 3) },
    way === 'return' ? { name: '商家退款', isCurrent: isAt(4, 20) } : { name: '商家发货', isCurrent: isAt(4, 8) },
    { name: `${way === 'return' ? returnName : words.exchange}完成`, isCurrent: status === 3 },
  ]
}

/** The parcel that is, or was last, on its way: what the buyer sends back, or what was sent in exchange. */
export function parcelOf(record: SellerCase) {
  const { way, step, logisticsNo, deliveryCode, exchangeLogisticsNo, exchangeDeliveryCode } = record
  if (way !== 'return' && way !== 'exchange') return undefined
  if (step === 3) return { title: '包裹在路上', logisticsNo, deliveryCode }
  if (way === 'return' || (step !== 8 && step !== 5)) return undefined
  const title = step === 8 ? '包裹在路上' : '包裹已签收'
  return { title, logisticsNo: exchangeLogisticsNo, deliveryCode: exchangeDeliveryCode }
}

/** The new goods of an exchange are to be sent now. */
export const awaitsReplacement = ({ way, status, step }: SellerCase) => way === 'exchange' && status === 2 && step === 4

export type CaseButton = '平台介入' | '联系买家' | '拒绝' | '同意' | '确认收货' | '确认发货'

export function buttonsOf({ receivesAt, canCallPlatform }: ServeSide, record: SellerCase | undefined): CaseButton[] {
  if (!record) return ['联系买家']
  const receives = record.way !== 'refund' && record.way !== undefined && record.step === receivesAt
  return [
    ...(canCallPlatform && receives ? ['平台介入' as const] : []),
    '联系买家',
    ...(record.status === 1 ? (['拒绝', '同意'] as const) : []),
    ...(receives ? ['确认收货' as const] : []),
    ...(awaitsReplacement(record) ? ['确认发货' as const] : []),
  ]
}
