/** Mall stores and cloud warehouses have twin pages for their orders: what these differ in. */
import type { ServeType } from '@/api/afterSales'
import * as api from '@/api/storeOrders'
import type { Amount } from '@/api/values'
import type { Tab } from '@/components/list/TabRow.vue'
import { statusTexts as buyersTexts } from '@/components/orders/orderTexts'
import { multiplyDecimal } from '@/core/money'
import { nav } from '@/kit/nav'
import { openBuyerChat } from '../buyerChat'
import * as buttons from './consoleButtons'
import type { ConsoleLine, ConsoleOrder, ConsoleServe } from './consoleOrder'
import { deriveListedStatus, deriveOpenStatus } from './consoleStatus'

/** The tab with the after-sales records. */
export const SERVED = '7'

export interface OrderSide {
  /** What the search pages call its orders. */
  searchTarget: string
  tabs: readonly Tab<string>[]
  /** Kinds of after-sales records to choose from. */
  serveTabs?: readonly Tab<ServeType | ''>[]
  numberLabel: string
  serveLabel: string
  statusTexts: Partial<Record<number, string>>
  /** The word for each type of after-sales; that for its state follows. */
  serveWords: readonly string[]
  listOrders: typeof api.listStoreOrders
  listServed: typeof api.listStoreServeOrders
  getOrder: typeof api.getStoreOrderDetail
  /** The order as the list shows it. */
  toListed: (order: ConsoleOrder) => ConsoleOrder
  lineTotal: (line: ConsoleLine) => Amount | undefined
  serveTotal: (record: ConsoleServe) => Amount | undefined
  orderButtons: (order: ConsoleOrder) => readonly buttons.OrderButton[]
  lineButtons: (line: ConsoleLine) => readonly buttons.OrderButton[]
  serveButtons: (record: ConsoleServe, isSearch?: boolean) => readonly buttons.ServeButton[]
  detailButtons: (order: ConsoleOrder) => readonly buttons.OrderButton[]
  detailLineButtons: (order: ConsoleOrder, line: ConsoleLine) => readonly buttons.OrderButton[]
  listPage: string
  detailPage: string
  /** Its address also says how the list shows the order. */
  tellsStatus: boolean
  /** Where the seller writes to the buyer. */
  openChat: (order: ConsoleOrder) => unknown
  serveDetail: (record: Pick<ConsoleServe, 'id' | 'orderId'>) => [page: string, query: Record<string, string | number>]
  /** How the goods get to the buyer. */
  deliveryWay: string
  hasFreight: boolean
  /** What is said of a complete order. */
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
    { text: '退款售后', value: SERVED },
  ],
  numberLabel: '订单号:',
  serveLabel: '服务单号:',
  statusTexts,
  serveWords: ['退款', '退货', '换货'],
  listOrders: api.listStoreOrders,
  listServed: api.listStoreServeOrders,
  getOrder: api.getStoreOrderDetail,
  toListed: deriveListedStatus,
  lineTotal: ({ totalPrice }) => totalPrice,
  // Goods are exchanged for their like: no money comes back.
  serveTotal: (record) => (Number(record.serveType) === 3 ? priceOf(record) : record.price),
  orderButtons: () => [],
  lineButtons: buttons.mallLineButtons,
  serveButtons: () => ['查看详情'],
  detailButtons: buttons.mallDetailButtons,
  detailLineButtons: buttons.mallDetailLineButtons,
  listPage: '/pagesA/myStore/orderList',
  detailPage: '/pagesA/myStore/orderDetail',
  tellsStatus: false,
  openChat: ({ childOrderList: [line], user }) => openBuyerChat(line?.receiverInfo, user),
  serveDetail: ({ id, orderId }) => ['/pagesA/myStore/orderServiceDetail', { id: orderId, serveId: id }],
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
    { text: '退款售后', value: SERVED },
  ],
  serveTabs: [
    { text: '全部', value: '' },
    { text: '退货退款(未提货)', value: '2' },
    { text: '仅退款(货在自提点)', value: '1' },
    { text: '仅退款(缺货/货未送达)', value: '3' },
  ],
  numberLabel: '订单号：',
  serveLabel: '服务单号：',
  statusTexts: { ...statusTexts, 1: '待备货', 2: '待自提' },
  serveWords: ['退款', '退款退货', '退款'],
  listOrders: api.listWarehouseStoreOrders,
  listServed: api.listWarehouseStoreServeOrders,
  getOrder: api.getWarehouseStoreOrderDetail,
  // Not every server lists orders with a state of their own.
  toListed: (order) => deriveOpenStatus({ ...order, orderStatus: order.childOrderList[0]?.orderStatus ?? order.orderStatus }),
  lineTotal: (line) => (line.totalPrice === 0 ? 0 : line.totalPrice || priceOf(line)),
  serveTotal: priceOf,
  orderButtons: buttons.warehouseOrderButtons,
  lineButtons: () => [],
  serveButtons: buttons.warehouseServeButtons,
  detailButtons: buttons.warehouseDetailButtons,
  detailLineButtons: buttons.warehouseDetailLineButtons,
  listPage: '/pagesA/warehouse/myStore/orderList',
  detailPage: '/pagesA/warehouse/afterSales/orderDetail',
  tellsStatus: true,
  openChat: () => nav.push('/pagesA/message/index'),
  serveDetail: ({ id, orderId }) => ['/pagesA/warehouse/afterSales/orderServiceDetail', { orderId, serviceId: id }],
  deliveryWay: '自提',
  hasFreight: false,
  completeNote: '',
}

const serveStates = ['待审核', '处理中', '已完成', '已驳回', '已取消']

/** "退货已驳回"; empty for a type or a state that nobody knows. */
export function serveStatusText(
  { serveWords }: OrderSide,
  { serveType, serveStatus }: Pick<ConsoleServe, 'serveType' | 'serveStatus'>,
): string {
  const word = serveWords[Number(serveType) - 1]
  const state = serveStates[Number(serveStatus) - 1]
  return word && state ? word + state : ''
}
