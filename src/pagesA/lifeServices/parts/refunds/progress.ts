/** The progress of a refund. Unused tickets need fewer steps, because the shop is not asked. */
import type { TicketServeOrder } from '@/api/lifeServicesOrders'
import { caseSteps } from '@/components/localShops/refunds/caseSteps'
import type { ProgressStep } from '@/components/localShops/refunds/progressStep'

const step = (title = '', note = '', isPending = false): ProgressStep => ({
  picture: `/static/lifeServices/order_refund_icon${isPending ? 6 : 5}.png`,
  title,
  note,
  isPending,
})

/** A case without a stage has just been opened. */
export const stageOf = ({ onlyReturnSchedule }: TicketServeOrder) => Number(onlyReturnSchedule) || 1

const isRefused = ({ serveStatus }: TicketServeOrder) => Number(serveStatus) === 4

export const refundText = (record: TicketServeOrder) => (stageOf(record) === 4 ? '退款成功' : isRefused(record) ? '退款失败' : '退款中')

export function refundSteps(record: TicketServeOrder): ProgressStep[] {
  const { applyTime } = record
  const caseStage = stageOf(record)
  const arrivalEstimate = '预计1—3个工作日到账'
  const lastSteps: Record<number, [title: string, note?: string]> = {
    1: ['退款到账', arrivalEstimate],
    2: ['申请受理完成，等待退款到账', arrivalEstimate],
    4: ['退款到账成功', applyTime],
  }
  if (isRefused(record)) return [step('提交申请', applyTime), step('退款失败', record.rejectReason)]
  return [
    step('提交申请', applyTime),
    caseStage === 1 ? step('等待平台审核', '预计12小时完成') : step('平台审核通过', applyTime),
    step(...(lastSteps[caseStage] ?? ['', '']), caseStage !== 4),
  ]
}

const shopAnswers = ['', '商家审核', '商家审核', '商家审核通过', '商家审核不通过', '商家审核通过']

export function afterSaleSteps(record: TicketServeOrder): ProgressStep[] {
  const caseStage = stageOf(record)
  const isPending = { application: false, platform: false, shop: caseStage < 2, interference: false, money: caseStage < 5 }
  return caseSteps(record, shopAnswers[caseStage], caseStage === 4).map(({ stage, title, note }) => step(title, note, isPending[stage]))
}
