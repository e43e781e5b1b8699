/** How the kinds of after-sales cases differ: their stages, what the buyer has to do, and their endpoints. */
import { confirmServeOrderReceipt, delServeOrder, getServeOrderDetail, type ServeOrder } from '@/api/afterSales'
import { getMainOrder, type MallOrder } from '@/api/orders'
import type { ApiResponse, Id } from '@/core/reply'
import { openShopChat } from '@/components/orders/contactShop'
import { nav } from '@/kit/nav'
import type { ServeRecord } from '../serveRecord'

export type Condition = (record: ServeRecord) => boolean

/** A block of the page that tells the status of the case. */
export interface Notice {
  when: Condition
  /** "todo": the buyer has to act. "ended": refused or withdrawn. */
  state: 'waiting' | 'todo' | 'done' | 'ended'
  title: string
  text?: string | ((record: ServeRecord) => string)
  points?: readonly string[]
  /** Adds the merchant's reason for refusing. */
  showsRejectReason?: boolean
}

export interface AfterSalesFlow {
  /** The title of the page. */
  title: string
  /** Begins the labels of the details: "退货" in "退货金额". */
  noun: string
  /** What the buyer can withdraw: "退款" in "取消退款". */
  request: string

  getRecord: (id: Id) => Promise<ApiResponse<ServeOrder>>
  withdraw: (record: { id: Id }) => Promise<ApiResponse>
  confirmReceipt?: (id: Id) => Promise<ApiResponse>
  /** Loads the order of the case, by the id of the order or of one of its lines. */
  getOrder?: (id: Id) => Promise<ApiResponse<MallOrder | null>>
  /** A case without its own amount refunds what was paid for the order. */
  refundsOrder?: boolean
  /** For agency orders, whose parcels are looked up differently. */
  isAgency?: boolean
  waybillPage?: string
  /** Adds the name of the shop for the chat, if records don't contain it. */
  findShop?: (record: ServeRecord) => Promise<ServeRecord | undefined>
  contactSeller?: (record: ServeRecord, orderId: Id) => unknown

  steps?: readonly { name: string; when: Condition }[]
  /** True once the case was closed early, so that its steps no longer apply. */
  hidesSteps?: Condition
  notices: readonly Notice[]

  canWithdraw: Condition
  /** Leaves the page after a withdrawal. Without it, the page stays and shows the withdrawn case. */
  leaveAfterWithdrawal?: () => unknown
  /** The buyer has to send the goods back. */
  needsReturnParcel?: Condition
  /** The merchant's terms for returned goods. */
  returnTerms?: string
  /** Shows the parcel of the returned goods. */
  showsReturnParcel?: Condition
  /** Shows the parcel of the replacement. */
  showsReplacementParcel?: Condition
  canConfirmReceipt?: Condition
  isRefunded?: Condition
  formatRefundTime?: (time: string | undefined) => string
  /** Links to the parcel's trace after the refund. */
  showsTraceAfterRefund?: boolean

  showsGuarantee: Condition
  explainsGuarantee?: boolean
  facts: readonly ('数量' | '金额')[]
  copiedNumber?: 'orderNumber' | 'serveNumber'
  /** Shows prices with the decimals that the server sends. */
  pricesAsWritten?: boolean
  /** Recommends goods even if the case can't be loaded. */
  alwaysRecommends?: boolean
}

const hasCode =
  (field: 'serveStatus' | 'onlyReturnSchedule' | 'returnsAndRefundsSchedule' | 'exchangeSchedule') =>
  (...codes: number[]): Condition =>
  (record) =>
    codes.includes(Number(record[field]))
export const hasStatus = hasCode('serveStatus')
export const isRefundAt = hasCode('onlyReturnSchedule')
export const isReturnAt = hasCode('returnsAndRefundsSchedule')
const isExchangeAt = hasCode('exchangeSchedule')

/** `request` is one name, or one for each `serveType`: refund only, return and refund, exchange. */
export const waitingNotice = (when: Condition, request: string | readonly string[]): Notice => ({
  when,
  state: 'waiting',
  title: '等待商家处理',
  text: ({ serveType }) =>
    `您已提交${typeof request === 'string' ? request : (request[Number(serveType) - 1] ?? '')}申请，请耐心等待商家处理`,
})
export const refusedNotice = (when: Condition, request: string): Notice => ({
  when,
  state: 'ended',
  title: `商家拒绝了${request}申请`,
  text: '您可以联系商家进行协商，或者申请平台客服介入；如果超出时间未处理，本次申请将关闭',
  showsRejectReason: true,
})
export const withdrawnNotice = (when: Condition, request: string): Notice => ({
  when,
  state: 'ended',
  title: `${request}申请已关闭`,
  text: `因您主动取消${request}，${request}申请已关闭，如问题仍未解决，售后保障期内，您可以重新发起售后申请`,
})

/** What can happen after the goods were sent back. */
const nextSteps = ['·若商家拒绝：您可以联系商家进行协商或申请平台客服介入', '·若商家超时不处理：系统将自动为您退款']

export const returnSteps = [
  { name: '商家处理', when: isReturnAt(1, 6) },
  { name: '寄回商品', when: isReturnAt(2, 3) },
  { name: '商家退款', when: isReturnAt(4, 20) },
  { name: '退款完成', when: isReturnAt(5, 21) },
]
export const returnNotices: readonly Notice[] = [
  { when: isReturnAt(2), state: 'todo', title: '请寄回商品' },
  {
    when: isReturnAt(3),
    state: 'waiting',
    title: '请等待商家退款',
    text: '您已寄回商品，商家收到商品并确认无误后，将会为您退款',
    points: nextSteps,
  },
  { when: isReturnAt(4), state: 'waiting', title: '请等待商家退款', text: '退回商品已签收，等待商家验货完成退款' },
]

/** Opens the chat with the shop, with a card of the case that the buyer can send. */
export function contactSeller(record: ServeRecord, orderId: Id) {
  const { goodsInfo, createTime, serveNumber } = record
  const goods = { ...goodsInfo!, skuName: `[售后订单]${goodsInfo?.skuName ?? ''}` }
  openShopChat(record, { kind: 'mall', orderNumber: serveNumber, orderChildList: [{ goodsInfo: goods, createTime, orderId }] })
}

const mall = {
  getRecord: getServeOrderDetail,
  getOrder: getMainOrder,
  withdraw: delServeOrder,
  confirmReceipt: confirmServeOrderReceipt,
  waybillPage: '/pagesA/orderService/fillInLogistics',
  contactSeller,
}

export const returnFlow: AfterSalesFlow = {
  ...mall,
  title: '退货详情',
  noun: '退货',
  request: '退货',
  steps: returnSteps,
  hidesSteps: isReturnAt(7),
  notices: [
    waitingNotice(isReturnAt(1), ['退款', '退货', '换货']),
    withdrawnNotice(hasStatus(5), '退货'),
    refusedNotice(hasStatus(4), '退货'),
    ...returnNotices,
  ],
  canWithdraw: isReturnAt(1, 2, 6),
  needsReturnParcel: isReturnAt(2),
  returnTerms:
    '商家退货说明：尊敬的客户，商品原吊牌和包装完好不影响二次销售，可支持7天无理由退货，如有赠品需和商品一起寄回，感谢您的支持，谢谢！',
  showsReturnParcel: isReturnAt(3),
  isRefunded: isReturnAt(5),
  showsTraceAfterRefund: true,
  showsGuarantee: hasStatus(1, 4, 5),
  explainsGuarantee: true,
  facts: ['数量', '金额'],
  copiedNumber: 'orderNumber',
  pricesAsWritten: true,
  alwaysRecommends: true,
}

export const exchangeFlow: AfterSalesFlow = {
  ...mall,
  title: '换货详情',
  noun: '换货',
  request: '换货',
  steps: [
    { name: '商家处理', when: isExchangeAt(1, 6) },
    { name: '寄回商品', when: isExchangeAt(2, 3, 4) },
    { name: '商家发货', when: isExchangeAt(8) },
    { name: '换货完成', when: isExchangeAt(5) },
  ],
  hidesSteps: isExchangeAt(7),
  notices: [
    waitingNotice(isExchangeAt(1), ['退款', '换货', '换货']),
    withdrawnNotice(isExchangeAt(7), '换货'),
    refusedNotice(isExchangeAt(6), '换货'),
    { when: isExchangeAt(2), state: 'todo', title: '请寄回商品', text: '商家已同意换货，请及时寄回商品' },
    {
      when: isExchangeAt(3, 4),
      state: 'waiting',
      title: '请等待商家发货',
      text: '您已寄回商品，商家收到商品并确认无误后，将会为您发出新的商品',
      points: nextSteps,
    },
    { when: isExchangeAt(8), state: 'todo', title: '商家已发货', text: '商家已寄出商品，注意关注物流信息' },
    { when: isExchangeAt(5), state: 'done', title: '换货完成', text: '您已主动确认收到换货商品，换货完成' },
  ],
  canWithdraw: isExchangeAt(1, 2, 6),
  needsReturnParcel: isExchangeAt(2),
  returnTerms:
    '商家换货说明：尊敬的客户，商品原吊牌和包装完好不影响二次销售，可支持7天无理由退款，如有赠品需和商品一起寄回，感谢您的支持，谢谢！',
  showsReturnParcel: isExchangeAt(3, 4),
  showsReplacementParcel: isExchangeAt(8, 5),
  canConfirmReceipt: isExchangeAt(8),
  showsGuarantee: hasStatus(1, 4, 5),
  explainsGuarantee: true,
  facts: ['数量'],
  copiedNumber: 'orderNumber',
  pricesAsWritten: true,
}

export const refundFlow: AfterSalesFlow = {
  ...mall,
  refundsOrder: true,
  title: '退款详情',
  noun: '退款',
  request: '退款',
  notices: [
    waitingNotice(hasStatus(1), '退款'),
    { when: hasStatus(2), state: 'waiting', title: '等待退款', text: '商家已同意申请,请等待退款' },
    refusedNotice(hasStatus(4), '退款'),
    withdrawnNotice(hasStatus(5), '退款'),
  ],
  canWithdraw: hasStatus(1),
  leaveAfterWithdrawal: () => nav.back(),
  isRefunded: hasStatus(3),
  showsGuarantee: () => true,
  facts: ['金额'],
}
