import type { LocalServeOrder } from '@/api/localOrders'
import { interventionText } from '../orders/orderTexts'

type Stage = 'application' | 'platform' | 'shop' | 'interference' | 'money'

/** The steps of a refund that the shop has to review. Each area adds its own pictures. */
export function caseSteps(record: LocalServeOrder, shopAnswer = '', isRefused = false): { stage: Stage; title: string; note: string }[] {
  const { applyTime = '', revieweTime, businessRevieweTime, interfereTime } = record
  const intervention = interventionText(record)
  return [
    { stage: 'application', title: '提交申请', note: applyTime },
    { stage: 'platform', title: '平台审核', note: revieweTime || '预计1小时内完成' },
    { stage: 'shop', title: shopAnswer, note: businessRevieweTime || '预计12小时内完成' },
    ...(intervention
      ? [{ stage: 'interference' as const, title: intervention.title, note: interfereTime || '将在24小时内为您跟进处理' }]
      : []),
    ...(isRefused && !intervention ? [] : [{ stage: 'money' as const, title: '退款到账', note: '预计1-3个工作日到账' }]),
  ]
}
