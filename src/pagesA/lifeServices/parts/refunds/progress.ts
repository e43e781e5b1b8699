/** How far a buyer's money is. Tickets that were not used have a shorter way: the shop has no say. */
import type { TicketServeOrder } from '@/api/lifeServicesOrders'
import { caseSteps } from '@/components/localShops/refunds/caseSteps'
import type { ProgressStep } from '@/components/localShops/refunds/progressStep'

const step = (title = '', note = '', isPending = false): ProgressStep => ({
  picture: `/static/lifeServices/order_refund_icon${isPending ? 6 : 5}.png`,
  title,
  note,
  isPending,
})

/** Without a code it has just begun. */
export const scheduleOf = ({ onlyReturnSchedule }: TicketServeOrder) => Number(onlyReturnSchedule) || 1

const isRefused = ({ serveStatus }: TicketServeOrder) => Number(serveStatus) === 4

export const refundText = (record: TicketServeOrder) => (scheduleOf(record) === 4 ? '退款成功' : isRefused(record) ? '退款失败' : '退款中')

export function refundSteps(record: TicketServeOrder): ProgressStep[] {
  const { applyTime } = record
  const schedule = scheduleOf(record)
  const soon = '预计1—3个工作日到账'
  const ends: Record<number, [title: string, note?: string]> = {
    1: ['退款到账', soon],
    2: ['申请受理完成，等待退款到账', soon],
    4: ['退款到账成功', applyTime],
  }
  if (isRefused(record)) return [step('提交申请', applyTime), step('退款失败', record.rejectReason)]
  return [
    step('提交申请', applyTime),
    schedule === 1 ? step('等待平台审核', '预计12小时完成') : step('平台审核通过', applyTime),
    step(...(ends[schedule] ?? ['', '']), schedule !== 4),
  ]
}

const shopAnswers = ['', '商家审核', '商家审核', '商家审核通过', '商家审核不通过', '商家审核通过']

export function afterSaleSteps(record: TicketServeOrder): ProgressStep[] {
  const schedule = scheduleOf(record)
  const isPending = { application: false, platform: false, shop: schedule < 2, interference: false, money: schedule < 5 }
  return caseSteps(record, shopAnswers[schedule], schedule === 4).map(({ stage, title, note }) => step(title, note, isPending[stage]))
}
