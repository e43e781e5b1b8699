/** The after-sales cases of cloud-warehouse orders. */
import { delWarehouseServeOrder, getWarehouseServeOrderDetail } from '@/api/warehouse'
import { callShop } from '@/components/orders/contactShop'
import type { ServeRecord } from '../serveRecord'
import { formatDateChinese } from '@/core/dates'
import { nav } from '@/kit/nav'
import {
  refunding,
  refused,
  returning,
  returnNotices,
  returnSteps,
  status,
  waiting,
  withdrawn,
  type AfterSalesFlow,
  type Condition,
  type Notice,
} from './flows'

/** The pick-up point takes the goods back. */
function placeOf({ shippingInfo }: ServeRecord): string {
  if (!shippingInfo) return ''
  const { provinceName, cityName, areaName, address, deliveryPerson, deliveryPhone } = shippingInfo
  const place = [provinceName, cityName, areaName, address].filter(Boolean).join('')
  return `。退回地点：${[deliveryPerson, place, deliveryPhone].filter(Boolean).join('，')}`
}
const bringBack: Notice = {
  when: returning(2),
  mood: 'todo',
  title: '请寄回商品',
  text: (record) => `商家已同意退货，请把商品退回自提点${placeOf(record)}`,
}

const warehouse = { getRecord: getWarehouseServeOrderDetail, withdraw: delWarehouseServeOrder }

/** Returns of cloud-warehouse goods that the buyer had picked up. No waybill is entered for them. */
export const warehouseReturnFlow: AfterSalesFlow = {
  ...warehouse,
  contactSeller: ({ storePhone }) => callShop(storePhone),
  title: '退货详情',
  noun: '退货',
  request: '退款',
  steps: returnSteps,
  hidesSteps: returning(7),
  notices: [
    waiting(returning(1), '退款'),
    { when: returning(20), mood: 'waiting', title: '等待商家退款', text: '您已提交退款申请，请耐心等待商家退款' },
    refused(status(4), '退款'),
    ...returnNotices.map((notice) => (notice.title === '请寄回商品' ? bringBack : notice)),
  ],
  canWithdraw: returning(1, 2, 6),
  leaveWithdrawn: () => nav.back(),
  followsReturn: returning(3),
  isRefunded: returning(5),
  tracksRefunded: true,
  showsGuarantee: status(1, 4, 5),
  facts: ['数量', '金额'],
  pricesAsWritten: true,
  alwaysRecommends: true,
}

/** Until the refund is paid, the merchant's consent changes nothing for the buyer. */
const awaitsRefund: Condition = (record) => status(1)(record) || returning(20)(record) || refunding(20)(record)

/** A refund; returns are told of here too, where an order's page leads to its latest case. */
export const warehouseRefundFlow: AfterSalesFlow = {
  ...warehouse,
  title: '售后详情',
  noun: '退款',
  request: '退款',
  notices: [
    waiting(awaitsRefund, '退款'),
    {
      when: (record) => status(2)(record) && returning(2)(record),
      mood: 'todo',
      title: '商家已同意退货',
      text: (record) => `您提交的退货退款申请商家已同意，请把商品退回给商家${placeOf(record)}`,
    },
    refused(status(4), '退款'),
    withdrawn(status(5), '退款'),
  ],
  canWithdraw: status(1),
  leaveWithdrawn: () => nav.redirect('/pagesA/orderList/index', { kind: 'warehouse' }),
  isRefunded: status(3),
  writeRefundTime: formatDateChinese,
  showsGuarantee: () => true,
  facts: ['金额'],
  alwaysRecommends: true,
}
