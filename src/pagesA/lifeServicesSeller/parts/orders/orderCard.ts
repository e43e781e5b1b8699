/** The contents and buttons of an order card, which depend on the page. */
import type { DeskPage } from '@/components/localConsole/bookings/desk'
import { activeOf, isSelectable, type Appointment, type DeskOrder } from './deskOrder'

export const ABNORMAL_TAB = 6

export type CardButton = '取消订单' | '处理' | '申请仲裁' | '拒绝退款' | '同意退款'

const ticketTexts: Partial<Record<number, string>> = {
  1: '待分配', 2: '已取消', 3: '未预约', 4: '已完成', 5: '已核销', 6: '待核销', 7: '已取消', 8: '退款异常', 9: '异常',
} // prettier-ignore

export function ticketText({ isInShop, status }: Appointment, page: DeskPage): string {
  if (isInShop) return '到店'
  return page === 'day' && status > 7 ? '' : (ticketTexts[status] ?? '')
}

const stateTexts: Partial<Record<number, string>> = { 4: '已完成', 5: '服务中', 6: '待服务' }
const arbitrationTexts = ['等待平台仲裁', '仲裁成功', '仲裁失败']
const decisionTexts: Partial<Record<number, string>> = { 3: '退款成功', 4: '拒绝退款' }

export function toOrderCard(order: DeskOrder, page: DeskPage, tab?: number) {
  const { payStatus, application, serveStatus } = order
  const active = activeOf(order)
  const status = active?.status ?? 0
  const isDay = page === 'day'
  const isPaid = payStatus !== 1
  const isBooked = isPaid && order.appointments.some(isSelectable)
  const showsReports = page === 'desk' && [4, 5].includes(status)
  const reports = active?.reports ?? []
  const hasBegun = reports.some(({ startServiceTime }) => startServiceTime)
  const hasEnded = hasBegun && reports.some(({ endServiceTime }) => endServiceTime)
  const isAbnormal = !isDay && status === 9
  /** A day's page lists orders, not refund applications, so each order shows its own refund decision there. */
  const decision = application || isDay ? serveStatus : undefined
  const isOnAbnormalTab = isAbnormal && tab === ABNORMAL_TAB

  const buttons: CardButton[] = []
  // Customers who cancel too late are told to ask the shop.
  if (isPaid && (status === 1 || (status === 6 && !active?.isInShop))) buttons.push('取消订单')
  if (isPaid && status === 1) buttons.push('处理')
  if (isOnAbnormalTab && active?.arbitration === undefined) buttons.push('申请仲裁')
  if (decision === 2) buttons.push('拒绝退款', '同意退款')

  return {
    active,
    isBooked,
    isAbnormal,
    abnormalReason: reports.find(({ abnormalEvidence }) => abnormalEvidence)?.abnormalEvidence,
    isRefunded: !isDay && payStatus === 4,
    payText: payStatus === 1 ? '待支付' : payStatus === 2 && !isBooked ? '未预约' : '',
    state: application ? '' : (stateTexts[status] ?? ''),
    staff: (isDay || page === 'search' ? [4, 6] : [4, 5, 6]).includes(status) ? (active?.child?.staff ?? []) : [],
    arrivals:
      showsReports && !application && hasBegun
        ? reports.map(({ startServiceEvidence: text, startServicePic: pictures }) => ({ text, pictures }))
        : undefined,
    completions:
      showsReports && hasEnded ? reports.map(({ endServiceEvidence: text, endServicePic: pictures }) => ({ text, pictures })) : undefined,
    service: isDay ? undefined : active?.child?.service,
    arbitration: isOnAbnormalTab && active?.arbitration !== undefined ? arbitrationTexts[active.arbitration] : undefined,
    decision: decisionTexts[decision ?? 0],
    buttons,
  }
}
