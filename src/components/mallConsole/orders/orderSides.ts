/** What differs between the order pages of mall stores and of cloud warehouses. */
import type { ServeType } from '@/api/afterSales'
import * as api from '@/api/storeOrders'
import type { Amount } from '@/api/values'
import type { Tab } from '@/components/list/TabRow.vue'
import { statusTexts as buyersTexts } from '@/components/orders/orderTexts'
import { multiplyDecimal } from '@/core/money'
import { nav } from '@/kit/nav'
import { openBuyerChat } from '../buyerChat'
import * as buttons from './consoleButtons'
import type { ConsoleLine, ConsoleOrder, AfterSalesRecord } from './consoleOrder'
import { deriveListedStatus, deriveOpenStatus } from './consoleStatus'

/** The tab with the after-sales records. */
export const AFTER_SALES_TAB = '7'

export interface OrderSide {
  /** Identifies its orders on the search pages. */
  searchTarget: string
  tabs: readonly Tab<string>[]
  /** The tabs for the types of after-sales records. */
  afterSalesTabs?: readonly Tab<ServeType | ''>[]
  numberLabel: string
  afterSalesLabel: string
  statusTexts: Partial<Record<number, string>>
  /** The word for each type of after-sales. The word for the state is added to it, as in "退货已驳回". */
  afterSalesNames: readonly string[]
  listOrders: typeof api.listStoreOrders
  listAfterSales: typeof api.listStoreServeOrders
  getOrder: typeof api.getStoreOrderDetail
  /** The order with the status that the list shows. */
  toListed: (order: ConsoleOrder) => ConsoleOrder
  lineTotal: (line: ConsoleLine) => Amount | undefined
  afterSalesTotal: (record: AfterSalesRecord) => Amount | undefined
  orderButtons: (order: ConsoleOrder) => readonly buttons.OrderButton[]
  lineButtons: (line: ConsoleLine) => readonly buttons.OrderButton[]
  afterSalesButtons: (record: AfterSalesRecord, isSearch?: boolean) => readonly buttons.AfterSalesButton[]
  detailButtons: (order: ConsoleOrder) => readonly buttons.OrderButton[]
  detailLineButtons: (order: ConsoleOrder, line: ConsoleLine) => readonly buttons.OrderButton[]
  listPage: string
  detailPage: string
  /** Whether the address of the detail page includes the status from the list. */
  includesStatus: boolean
  openChat: (order: ConsoleOrder) => unknown
  afterSalesPage: (record: Pick<AfterSalesRecord, 'id' | 'orderId'>) => [page: string, query: Record<string, string | number>]
  /** How the goods get to the buyer. */
  deliveryWay: string
  hasFreight: boolean
  /** The text on the page of a completed order. */
  completeNote: string
}

const priceOf = ({ goodsInfo }: Pick<ConsoleLine, 'goodsInfo'>) => multiplyDecimal(goodsInfo.skuPrice, goodsInfo.skuNum)

const statusTexts = { ...buyersTexts, 6: '待付款', 7: '待退款' }

export const mallOrders: OrderSide = {
  searchTarget: 'myStoreOrder',
  tabs: [
    { text: '全部', value: '' },
    { text: '待付款', value: '6' },
    { text: '待发货', value: '1' },
    { text: '已发货', value: '2' },
    { text: '退款售后', value: AFTER_SALES_TAB },
  ],
  numberLabel: '订单号:',
  afterSalesLabel: '服务单号:',
  statusTexts,
  afterSalesNames: ['退款', '退货', '换货'],
  listOrders: api.listStoreOrders,
  listAfterSales: api.listStoreServeOrders,
  getOrder: api.getStoreOrderDetail,
  toListed: deriveListedStatus,
  lineTotal: ({ totalPrice }) => totalPrice,
  // In an exchange no money is refunded, so the price of the goods is shown.
  afterSalesTotal: (record) => (Number(record.serveType) === 3 ? priceOf(record) : record.price),
  orderButtons: () => [],
  lineButtons: buttons.mallLineButtons,
  afterSalesButtons: () => ['查看详情'],
  detailButtons: buttons.mallDetailButtons,
  detailLineButtons: buttons.mallDetailLineButtons,
  listPage: '/pagesA/myStore/orderList',
  detailPage: '/pagesA/myStore/orderDetail',
  includesStatus: false,
  openChat: ({ childOrderList: [line], user }) => openBuyerChat(line?.receiverInfo, user),
  afterSalesPage: ({ id, orderId }) => ['/pagesA/myStore/orderServiceDetail', { id: orderId, serveId: id }],
  deliveryWay: '快递',
  hasFreight: true,
  completeNote: '快递已签收',
}

export const warehouseOrders: OrderSide = {
  searchTarget: 'warehouseMyStore',
  tabs: [
    { text: '全部', value: '' },
    { text: '待付款', value: '6' },
    { text: '待备货', value: '1' },
    { text: '待自提', value: '2' },
    { text: '已完成', value: '3' },
    { text: '已取消', value: '4' },
    { text: '退款售后', value: AFTER_SALES_TAB },
  ],
  afterSalesTabs: [
    { text: '全部', value: '' },
    { text: '退货退款(未提货)', value: '2' },
    { text: '仅退款(货在自提点)', value: '1' },
    { text: '仅退款(缺货/货未送达)', value: '3' },
  ],
  numberLabel: '订单号：',
  afterSalesLabel: '服务单号：',
  statusTexts: { ...statusTexts, 1: '待备货', 2: '待自提' },
  afterSalesNames: ['退款', '退款退货', '退款'],
  listOrders: api.listWarehouseStoreOrders,
  listAfterSales: api.listWarehouseStoreServeOrders,
  getOrder: api.getWarehouseStoreOrderDetail,
  // Some servers list orders without a status of their own.
  toListed: (order) => deriveOpenStatus({ ...order, orderStatus: order.childOrderList[0]?.orderStatus ?? order.orderStatus }),
  lineTotal: (line) => (line.totalPrice === 0 ? 0 : line.totalPrice || priceOf(line)),
  afterSalesTotal: priceOf,
  orderButtons: buttons.warehouseOrderButtons,
  lineButtons: () => [],
  afterSalesButtons: buttons.warehouseAfterSalesButtons,
  detailButtons: buttons.warehouseDetailButtons,
  detailLineButtons: buttons.warehouseDetailLineButtons,
  listPage: '/pagesA/warehouse/myStore/orderList',
  detailPage: '/pagesA/warehouse/afterSales/orderDetail',
  includesStatus: true,
  openChat: () => nav.push('/pagesA/message/index'),
  afterSalesPage: ({ id, orderId }) => ['/pagesA/warehouse/afterSales/orderServiceDetail', { orderId, serviceId: id }],
  deliveryWay: '自提',
  hasFreight: false,
  completeNote: '',
}

const afterSalesStates = ['待审核', '处理中', '已完成', '已驳回', '已取消']

/** Such as "退货已驳回". Empty for an unknown type or state. */
export function afterSalesStatusText(
  { afterSalesNames }: OrderSide,
  { serveType, serveStatus }: Pick<AfterSalesRecord, 'serveType' | 'serveStatus'>,
): string {
  const word = afterSalesNames[Number(serveType) - 1]
  const state = afterSalesStates[Number(serveStatus) - 1]
  return word && state ? word + state : ''
}
