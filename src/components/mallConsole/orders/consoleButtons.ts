/** The seller's buttons, by the status of an order or of a goods line. */
import type { ConsoleLine, ConsoleOrder, AfterSalesRecord } from './consoleOrder'

// prettier-ignore
export type OrderButton =
  | '联系买家' | '查看详情' | '修改地址' | '去发货' | '确认发货' | '一键全发' | '查看物流' | '添加物流' | '确认备货' | '一键备货' | '一键自提' | '售后详情'
export type AfterSalesButton = '查看详情' | '拒绝退款' | '确认退款' | '拒绝退货' | '同意退货' | '确认收货'

/** What the seller has to do. These buttons are highlighted. */
const tasks: readonly (OrderButton | AfterSalesButton)[] = [
  '去发货',
  '确认发货',
  '一键全发',
  '添加物流',
  '确认备货',
  '一键备货',
  '一键自提',
  '确认退款',
  '同意退货',
  '确认收货',
]
export const isTask = (button: OrderButton | AfterSalesButton) => tasks.includes(button)

/** Expects a line with a status from `deriveOpenStatus`. */
const isLineInCase = ({ orderStatus }: ConsoleLine) => [9, 10, 11].includes(Number(orderStatus))

type Buttons = Partial<Record<number, readonly OrderButton[]>>
const buttonsFor = (buttons: Buttons, { orderStatus }: Pick<ConsoleOrder, 'orderStatus'>) => buttons[Number(orderStatus)]

/** In the list of a mall store, each goods line has its own buttons. */
export const mallLineButtons = (line: ConsoleLine): readonly OrderButton[] =>
  buttonsFor({ 1: ['修改地址', '查看详情', '去发货'], 2: ['查看详情', '查看物流'] }, line) ?? ['查看详情']

/** In the list of a warehouse, the buttons belong to the order, because its goods are picked up together. */
export function warehouseOrderButtons(order: ConsoleOrder): readonly OrderButton[] {
  if (!Number(order.orderStatus)) return ['查看详情']
  return ['联系买家', '查看详情', ...(buttonsFor({ 1: ['一键备货'], 2: ['一键自提'] }, order) ?? [])]
}

/** For an after-sales record of a warehouse, where there are no exchanges. */
export function warehouseAfterSalesButtons(
  { serveType, serveStatus, returnsAndRefundsSchedule }: AfterSalesRecord,
  isSearch = false,
): readonly AfterSalesButton[] {
  const isReturn = Number(serveType) === 2
  if (Number(serveStatus) === 1) {
    if (!isReturn) return ['查看详情', '拒绝退款', '确认退款']
    return isSearch ? ['查看详情', '同意退货', '拒绝退货'] : ['查看详情', '拒绝退货', '同意退货']
  }
  return isReturn && Number(returnsAndRefundsSchedule) === 2 ? ['查看详情', '确认收货'] : ['查看详情']
}

/**
 * On the order page, a single goods line only has a link to its after-sales case, because the buttons of the order already apply
 * to it.
 */
const lineButtonsOf =
  (buttons: Buttons) =>
  ({ childOrderList }: ConsoleOrder, line: ConsoleLine): readonly OrderButton[] => {
    if (isLineInCase(line)) return ['售后详情']
    return childOrderList.length > 1 ? (buttonsFor(buttons, line) ?? []) : []
  }
export const mallDetailLineButtons = lineButtonsOf({ 1: ['修改地址', '确认发货'], 2: ['查看物流', '添加物流'] })
export const warehouseDetailLineButtons = lineButtonsOf({ 1: ['确认备货'] })

export function mallDetailButtons(order: ConsoleOrder): readonly OrderButton[] {
  const isSingle = order.childOrderList.length === 1
  const buttons: Buttons = {
    1: ['联系买家', isSingle ? '确认发货' : '一键全发'],
    2: isSingle ? ['联系买家', '查看物流', '添加物流'] : ['联系买家'],
    3: ['联系买家'],
  }
  return buttonsFor(buttons, order) ?? []
}
export const warehouseDetailButtons = (order: ConsoleOrder): readonly OrderButton[] =>
  buttonsFor({ 1: ['联系买家', '一键备货'], 2: ['联系买家', '一键自提'], 3: ['联系买家'] }, order) ?? []
