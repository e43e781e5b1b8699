import type { Platform } from '../../platform'
import { refuse } from '../../replies'
import { formatOptionalTime } from '../../times'
import { toYuan, type Cents } from '../money/cents'

/** A customer's request for money back. */
export interface LocalAfterSalesCase {
  id: number
  amount: Cents
  /** `reviewed` means that the platform has checked the request. */
  step: 'applied' | 'reviewed' | 'agreed' | 'refused' | 'paid' | 'withdrawn'
  reason: string
  supplement: string
  /** Picture addresses joined with ",". */
  supplementPic: string
  rejectReason: string
  rejectPic: string
  appliedAt: number
  reviewedAt: number
  answeredAt: number
  paidAt: number
  /** The customer's appeal to the platform: 0 pending, 1 granted, 2 rejected. */
  interfere?: { status: 0 | 1 | 2; reason: string; at: number }
}

const REVIEW_DELAY = 4000
export const ANSWER_DELAY = 8000
export const PAYOUT_DELAY = 5000
export const DECISION_DELAY = 10_000
/** A refused case is closed after this time, and the order continues. */
const CLOSE_REFUSED_AFTER = 10 * 60_000

export const isServeOpen = ({ step }: LocalAfterSalesCase) => ['applied', 'reviewed', 'agreed'].includes(step)

export const shouldRefuse = ({ reason, supplement }: LocalAfterSalesCase) => `${reason}${supplement}`.includes('拒绝')

/** The fields that every new case starts with. */
export const newServe = ({ schedule }: Platform) => ({
  step: 'applied' as const,
  supplement: '',
  supplementPic: '',
  rejectReason: '',
  rejectPic: '',
  appliedAt: schedule.now(),
  reviewedAt: 0,
  answeredAt: 0,
  paidAt: 0,
})

type DelayedStep = [ms: number, move: () => void]

interface ServeSteps {
  /** The step after the review. Absent when the shop's owner has to decide. */
  reviewed?: DelayedStep
  pay: () => void
}

/** Schedules the next step of a case, which is skipped if the case has changed by then. */
export function scheduleServeStep(platform: Platform, serve: LocalAfterSalesCase, steps: ServeSteps) {
  const { schedule } = platform
  const review = () => {
    Object.assign(serve, { step: 'reviewed', reviewedAt: schedule.now() })
    scheduleServeStep(platform, serve, steps)
  }
  const delayedSteps: Partial<Record<LocalAfterSalesCase['step'], DelayedStep>> = {
    applied: [REVIEW_DELAY, review],
    reviewed: steps.reviewed,
    agreed: [PAYOUT_DELAY, steps.pay],
  }
  const { step } = serve
  const next = delayedSteps[step]
  if (!next) return
  const [ms, move] = next
  schedule.after(ms, () => {
    if (serve.step === step) move()
  })
}

/** Closes a refused case after a while, unless the platform is looking into an appeal. */
export const closeRefused = ({ schedule }: Platform, serve: LocalAfterSalesCase, onClosed = () => {}) =>
  schedule.after(CLOSE_REFUSED_AFTER, () => {
    if (serve.step !== 'refused' || serve.interfere?.status === 0) return
    serve.step = 'withdrawn'
    onClosed()
  })

/** The customer appeals to the platform against the shop's refusal. */
export function startAppeal(
  { schedule }: Platform,
  serve: LocalAfterSalesCase,
  { onGranted, onRejected }: Record<'onGranted' | 'onRejected', () => void>,
) {
  if (serve.step !== 'refused' || serve.interfere) throw refuse('当前售后不能申请平台介入')
  const request: NonNullable<LocalAfterSalesCase['interfere']> = { status: 0, reason: '', at: schedule.now() }
  serve.interfere = request
  schedule.after(DECISION_DELAY, () => {
    // The customer has withdrawn the case in the meantime.
    if (serve.step !== 'refused') return
    if (shouldRefuse(serve)) {
      Object.assign(request, { status: 2, reason: '凭证不足，维持商家的处理结果' })
      return onRejected()
    }
    Object.assign(request, { status: 1, reason: '平台核实后支持您的申请，退款将原路退回' })
    onGranted()
  })
}

/** A case as its customer sees it. */
export const showServe = (serve: LocalAfterSalesCase) => ({
  price: toYuan(serve.amount),
  applyTime: formatOptionalTime(serve.appliedAt),
  applyReason: serve.reason,
  supplement: serve.supplement,
  revieweTime: formatOptionalTime(serve.reviewedAt),
  businessRevieweTime: formatOptionalTime(serve.answeredAt),
  rejectReason: serve.rejectReason,
  reasonPic: serve.rejectPic,
  isInterfere: serve.interfere ? (1 as const) : (0 as const),
  interfereStatus: serve.interfere?.status ?? 0,
  interfereReason: serve.interfere?.reason ?? '',
  interfereTime: formatOptionalTime(serve.interfere?.at),
})
