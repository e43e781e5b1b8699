/** How the kinds of after-sales cases differ: their stages, what each asks of the buyer, and where their records live. */
import { confirmServeOrderReceipt, delServeOrder, getServeOrderDetail, type ServeOrder } from '@/api/afterSales'
import { getMainOrder, type MallOrder } from '@/api/orders'
import type { ApiResponse, Id } from '@/core/reply'
import { openShopChat } from '@/components/orders/contactShop'
import { nav } from '@/kit/nav'
import type { ServeRecord } from '../serveRecord'

export type Condition = (record: ServeRecord) => boolean

/** One block that says where the case stands. */
export interface Notice {
  when: Condition
  /** Whether the buyer waits, has to do something, has what was wanted, or will not get it. */
  mood: 'waiting' | 'todo' | 'done' | 'ended'
  title: string
  text?: string | ((record: ServeRecord) => string)
  points?: readonly string[]
  /** Adds the merchant's reason for refusing. */
  givesReason?: boolean
}

export interface AfterSalesFlow {
  /** Stands in the header. */
  title: string
  /** Names the facts of the case: "退货金额". */
  noun: string
  /** What the buyer withdraws. */
  request: string

  getRecord: (id: Id) => Promise<ApiResponse<ServeOrder>>
  withdraw: (record: { id: Id }) => Promise<ApiResponse>
  confirmReceipt?: (id: Id) => Promise<ApiResponse>
  /** The order of the case, by its id or that of one of its lines. */
  getOrder?: (id: Id) => Promise<ApiResponse<MallOrder | null>>
  /** A case that names no amount of its own is about what was paid for the order. */
  refundsOrder?: boolean
  /** The goods are an agent's: their parcels are found by another way. */
  isAgency?: boolean
  waybillPage?: string
  /** Adds what the chat needs to know of the shop, where records say too little. */
  findShop?: (record: ServeRecord) => Promise<ServeRecord | undefined>
  contactSeller?: (record: ServeRecord, orderId: Id) => unknown

  steps?: readonly { name: string; when: Condition }[]
  /** The steps lead nowhere any more. */
  hidesSteps?: Condition
  notices: readonly Notice[]

  canWithdraw: Condition
  /** Where the buyer goes after a withdrawal; without it the page shows the withdrawn case. */
  leaveWithdrawn?: () => unknown
  /** The goods are to be sent back now. */
  awaitsParcel?: Condition
  /** What the merchant says about sending goods back. */
  returnTerms?: string
  /** The parcel sent back is on its way. */
  followsReturn?: Condition
  /** The merchant has sent the new goods: they are on their way, or have arrived. */
  followsReplacement?: Condition
  canConfirmReceipt?: Condition
  isRefunded?: Condition
  writeRefundTime?: (time: string | undefined) => string
  /** The trace of the goods can be looked up after the refund. */
  tracksRefunded?: boolean

  showsGuarantee: Condition
  explainsGuarantee?: boolean
  facts: readonly ('数量' | '金额')[]
  copiedNumber?: 'orderNumber' | 'serveNumber'
  /** Goods prices keep the digits of the server. */
  pricesAsWritten?: boolean
  /** Goods are recommended whether or not the case can be loaded. */
  alwaysRecommends?: boolean
}

const at =
  (field: 'serveStatus' | 'onlyReturnSchedule' | 'returnsAndRefundsSchedule' | 'exchangeSchedule') =>
  (...codes: number[]): Condition =>
  (record) =>
    codes.includes(Number(record[field]))
export const status = at('serveStatus')
export const refunding = at('onlyReturnSchedule')
export const returning = at('returnsAndRefundsSchedule')
const exchanging = at('exchangeSchedule')

/** `request` is one name, or one for each type of case: refund only, return and refund, exchange. */
export const waiting = (when: Condition, request: string | readonly string[]): Notice => ({
  when,
  mood: 'waiting',
  title: '等待商家处理',
  text: ({ serveType }) =>
    `您已提交${typeof request === 'string' ? request : (request[Number(serveType) - 1] ?? '')}申请，请耐心等待商家处理`,
})
export const refused = (when: Condition, request: string): Notice => ({
  when,
  mood: 'ended',
  title: `商家拒绝了${request}申请`,
  text: '您可以联系商家进行协商，或者申请平台客服介入；如果超出时间未处理，本次申请将关闭',
  givesReason: true,
})
export const withdrawn = (when: Condition, request: string): Notice => ({
  when,
  mood: 'ended',
  title: `${request}申请已关闭`,
  text: `因您主动取消${request}，${request}申请已关闭，如问题仍未解决，售后保障期内，您可以重新发起售后申请`,
})

/** What may happen once the goods are on their way back. */
const outlook = ['·若商家拒绝：您可以联系商家进行协商或申请平台客服介入', '·若商家超时不处理：系统将自动为您退款']

export const returnSteps = [
  { name: '商家处理', when: returning(1, 6) },
  { name: '寄回商品', when: returning(2, 3) },
  { name: '商家退款', when: returning(4, 20) },
  { name: '退款完成', when: returning(5, 21) },
]
export const returnNotices: readonly Notice[] = [
  { when: returning(2), mood: 'todo', title: '请寄回商品' },
  {
    when: returning(3),
    mood: 'waiting',
    title: '请等待商家退款',
    text: '您已寄回商品，商家收到商品并确认无误后，将会为您退款',
    points: outlook,
  },
  { when: returning(4), mood: 'waiting', title: '请等待商家退款', text: '退回商品已签收，等待商家验货完成退款' },
]

/** Opens the chat with the shop, with a card of the case in it. */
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
  hidesSteps: returning(7),
  notices: [waiting(returning(1), ['退款', '退货', '换货']), withdrawn(status(5), '退货'), refused(status(4), '退货'), ...returnNotices],
  canWithdraw: returning(1, 2, 6),
  awaitsParcel: returning(2),
  returnTerms:
    '商家退货说明：尊敬的客户，商品原吊牌和包装完好不影响二次销售，可支持7天无理由退货，如有赠品需和商品一起寄回，感谢您的支持，谢谢！',
  followsReturn: returning(3),
  isRefunded: returning(5),
  tracksRefunded: true,
  showsGuarantee: status(1, 4, 5),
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
    { name: '商家处理', when: exchanging(1, 6) },
    { name: '寄回商品', when: exchanging(2, 3, 4) },
    { name: '商家发货', when: exchanging(8) },
    { name: '换货完成', when: exchanging(5) },
  ],
  hidesSteps: exchanging(7),
  notices: [
    waiting(exchanging(1), ['退款', '换货', '换货']),
    withdrawn(exchanging(7), '换货'),
    refused(exchanging(6), '换货'),
    { when: exchanging(2), mood: 'todo', title: '请寄回商品', text: '商家已同意换货，请及时寄回商品' },
    {
      when: exchanging(3, 4),
      mood: 'waiting',
      title: '请等待商家发货',
      text: '您已寄回商品，商家收到商品并确认无误后，将会为您发出新的商品',
      points: outlook,
    },
    { when: exchanging(8), mood: 'todo', title: '商家已发货', text: '商家已寄出商品，注意关注物流信息' },
    { when: exchanging(5), mood: 'done', title: '换货完成', text: '您已主动确认收到换货商品，换货完成' },
  ],
  canWithdraw: exchanging(1, 2, 6),
  awaitsParcel: exchanging(2),
  returnTerms:
    '商家换货说明：尊敬的客户，商品原吊牌和包装完好不影响二次销售，可支持7天无理由退款，如有赠品需和商品一起寄回，感谢您的支持，谢谢！',
  followsReturn: exchanging(3, 4),
  followsReplacement: exchanging(8, 5),
  canConfirmReceipt: exchanging(8),
  showsGuarantee: status(1, 4, 5),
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
    waiting(status(1), '退款'),
    { when: status(2), mood: 'waiting', title: '等待退款', text: '商家已同意申请,请等待退款' },
    refused(status(4), '退款'),
    withdrawn(status(5), '退款'),
  ],
  canWithdraw: status(1),
  leaveWithdrawn: () => nav.back(),
  isRefunded: status(3),
  showsGuarantee: () => true,
  facts: ['金额'],
}
