import type { LocalServeOrder } from '@/api/localOrders'
import { interferenceText } from '../orders/orderTexts'

type Stage = 'application' | 'platform' | 'shop' | 'interference' | 'money'

/** The way of a refund in which the shop has a say; each area has its own pictures for it. */
export function caseSteps(record: LocalServeOrder, shopAnswer = '', isRefused = false): { stage: Stage; title: string; note: string }[] {
  const { applyTime = '', revieweTime, businessRevieweTime, interfereTime } = record
  const interference = interferenceText(record)
  return [
    { stage: 'application', title: '提交申请', note: applyTime },
    { stage: 'platform', title: '平台审核', note: revieweTime || '预计1小时内完成' },
    { stage: 'shop', title: shopAnswer, note: businessRevieweTime || '预计12小时内完成' },
    ...(interference
      ? [{ stage: 'interference' as const, title: interference.title, note: interfereTime || '将在24小时内为您跟进处理' }]
      : []),
    ...(isRefused && !interference ? [] : [{ stage: 'money' as const, title: '退款到账', note: '预计1-3个工作日到账' }]),
  ]
}
