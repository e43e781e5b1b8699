/** The after-sales flows of cloud-warehouse orders. */
import { delWarehouseServeOrder, getWarehouseServeOrderDetail } from '@/api/warehouse'
import { callShop } from '@/components/orders/contactShop'
import type { ServeRecord } from '../serveRecord'
import { formatDateChinese } from '@/core/dates'
import { nav } from '@/kit/nav'
import {
  isRefundAt,
  refusedNotice,
  isReturnAt,
  returnNotices,
  returnSteps,
  hasStatus,
  waitingNotice,
  withdrawnNotice,
  type AfterSalesFlow,
  type Condition,
  type Notice,
} from './flows'

/** The pick-up point that takes the goods back, as the end of a sentence. */
function describeReturnPlace({ shippingInfo }: ServeRecord): string {
  if (!shippingInfo) return ''
  const { provinceName, cityName, areaName, address, deliveryPerson, deliveryPhone } = shippingInfo
  const place = [provinceName, cityName, areaName, address].filter(Boolean).join('')
  return `。退回地点：${[deliveryPerson, place, deliveryPhone].filter(Boolean).join('，')}`
}
const returnGoodsNotice: Notice = {
  when: isReturnAt(2),
  state: 'todo',
  title: '请寄回商品',
  text: (record) => `商家已同意退货，请把商品退回自提点${describeReturnPlace(record)}`,
}

const warehouse = { getRecord: getWarehouseServeOrderDetail, withdraw: delWarehouseServeOrder }

/** Returns of goods that the buyer has picked up. They go back to the pick-up point, without a waybill. */
export const warehouseReturnFlow: AfterSalesFlow = {
  ...warehouse,
  contactSeller: ({ storePhone }) => callShop(storePhone),
  title: '退货详情',
  noun: '退货',
  request: '退款',
  steps: returnSteps,
  hidesSteps: isReturnAt(7),
  notices: [
    waitingNotice(isReturnAt(1), '退款'),
    { when: isReturnAt(20), state: 'waiting', title: '等待商家退款', text: '您已提交退款申请，请耐心等待商家退款' },
    refusedNotice(hasStatus(4), '退款'),
    ...returnNotices.map((notice) => (notice.title === '请寄回商品' ? returnGoodsNotice : notice)),
  ],
  canWithdraw: isReturnAt(1, 2, 6),
  leaveAfterWithdrawal: () => nav.back(),
  showsReturnParcel: isReturnAt(3),
  isRefunded: isReturnAt(5),
  showsTraceAfterRefund: true,
  showsGuarantee: hasStatus(1, 4, 5),
  facts: ['数量', '金额'],
  pricesAsWritten: true,
  alwaysRecommends: true,
}

/** Includes the time after the merchant has agreed, because the buyer still has to wait for the refund. */
const awaitsRefund: Condition = (record) => hasStatus(1)(record) || isReturnAt(20)(record) || isRefundAt(20)(record)

/** Refunds. Also shows returns, because links without a `serveType` open this page for every type. */
export const warehouseRefundFlow: AfterSalesFlow = {
  ...warehouse,
  title: '售后详情',
  noun: '退款',
  request: '退款',
  notices: [
    waitingNotice(awaitsRefund, '退款'),
    {
      when: (record) => hasStatus(2)(record) && isReturnAt(2)(record),
      state: 'todo',
      title: '商家已同意退货',
      text: (record) => `您提交的退货退款申请商家已同意，请把商品退回给商家${describeReturnPlace(record)}`,
    },
    refusedNotice(hasStatus(4), '退款'),
    withdrawnNotice(hasStatus(5), '退款'),
  ],
  canWithdraw: hasStatus(1),
  leaveAfterWithdrawal: () => nav.redirect('/pagesA/orderList/index', { kind: 'warehouse' }),
  isRefunded: hasStatus(3),
  formatRefundTime: formatDateChinese,
  showsGuarantee: () => true,
  facts: ['金额'],
  alwaysRecommends: true,
}
