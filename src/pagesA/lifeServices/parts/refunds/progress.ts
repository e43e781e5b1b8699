/** How far a buyer's money is. Tickets that were not used have a shorter way: the shop has no say. */
import type { TicketServeOrder } from '@/api/lifeServicesOrders'
import { interferenceText } from '@/components/localShops/orders/orderTexts'
import type { ProgressStep } from '@/components/localShops/refunds/progressStep'

const step = (title = '', note = '', isPending = false): ProgressStep => ({
  picture: `/static/lifeServices/order_refund_icon${isPending ? 6 : 5}.png`,
  title,
  note,
  isPending,
})

export const scheduleOf = ({ onlyReturnSchedule }: TicketServeOrder) => Number(onlyReturnSchedule)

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
  const { applyTime, revieweTime, businessRevieweTime, interfereTime } = record
  const schedule = scheduleOf(record)
  const isInterfered = Number(record.isInterfere) === 1
  return [
    step('提交申请', applyTime),
    step('平台审核', revieweTime || '预计1小时内完成'),
    step(shopAnswers[schedule], businessRevieweTime || '预计12小时内完成', schedule < 2),
    ...(isInterfered ? [step(interferenceText(record)?.title, interfereTime || '将在24小时内为您跟进处理')] : []),
    ...(schedule === 4 && !isInterfered ? [] : [step('退款到账', '预计1-3个工作日到账', schedule < 5)]),
  ]
}
