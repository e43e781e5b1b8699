import type { Platform } from '../../platform'
import { refuse } from '../../replies'
import { formatPast } from '../../times'
import { toYuan, type Cents } from '../money/cents'

/** A customer wants money back. */
export interface LocalServe {
  id: number
  amount: Cents
  /** `reviewed`: the platform has looked at it. */
  step: 'applied' | 'reviewed' | 'agreed' | 'refused' | 'paid' | 'withdrawn'
  reason: string
  supplement: string
  /** Addresses joined with ",". */
  supplementPic: string
  rejectReason: string
  rejectPic: string
  appliedAt: number
  reviewedAt: number
  answeredAt: number
  paidAt: number
  /** The customer has called the platform: 0 asked, 1 agreed, 2 refused. */
  interfere?: { status: 0 | 1 | 2; reason: string; at: number }
}

const REVIEW_AFTER = 4000
export const ANSWER_AFTER = 8000
export const PAY_AFTER = 5000
export const DECIDE_AFTER = 10_000
/** A refused application stands so long, then the order goes its way again. */
const REFUSED_STANDS = 10 * 60_000

export const isServeOpen = ({ step }: LocalServe) => ['applied', 'reviewed', 'agreed'].includes(step)

export const isHopeless = ({ reason, supplement }: LocalServe) => `${reason}${supplement}`.includes('拒绝')

/** What every new case begins with. */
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

type Move = [ms: number, move: () => void]

interface Moves {
  /** What follows the review. Absent when it is the turn of a shop that somebody runs. */
  reviewed?: Move
  pay: () => void
}

/** Goes on with a case, unless it has gone another way meanwhile. */
export function moveOn(platform: Platform, serve: LocalServe, moves: Moves) {
  const { schedule } = platform
  const review = () => {
    Object.assign(serve, { step: 'reviewed', reviewedAt: schedule.now() })
    moveOn(platform, serve, moves)
  }
  const course: Partial<Record<LocalServe['step'], Move>> = {
    applied: [REVIEW_AFTER, review],
    reviewed: moves.reviewed,
    agreed: [PAY_AFTER, moves.pay],
  }
  const { step } = serve
  const next = course[step]
  if (!next) return
  const [ms, move] = next
  schedule.after(ms, () => {
    if (serve.step === step) move()
  })
}

/** While the platform looks into a refused case, it stays. */
export const closeRefused = ({ schedule }: Platform, serve: LocalServe, onClosed = () => {}) =>
  schedule.after(REFUSED_STANDS, () => {
    if (serve.step !== 'refused' || serve.interfere?.status === 0) return
    serve.step = 'withdrawn'
    onClosed()
  })

/** The customer calls the platform against the shop's answer. */
export function interfere({ schedule }: Platform, serve: LocalServe, { agree, leave }: Record<'agree' | 'leave', () => void>) {
  if (serve.step !== 'refused' || serve.interfere) throw refuse('当前售后不能申请平台介入')
  const request: NonNullable<LocalServe['interfere']> = { status: 0, reason: '', at: schedule.now() }
  serve.interfere = request
  schedule.after(DECIDE_AFTER, () => {
    // The customer has withdrawn it meanwhile.
    if (serve.step !== 'refused') return
    if (isHopeless(serve)) {
      Object.assign(request, { status: 2, reason: '凭证不足，维持商家的处理结果' })
      return leave()
    }
    Object.assign(request, { status: 1, reason: '平台核实后支持您的申请，退款将原路退回' })
    agree()
  })
}

/** A case as its customer reads it. */
export const showServe = (serve: LocalServe) => ({
  price: toYuan(serve.amount),
  applyTime: formatPast(serve.appliedAt),
  applyReason: serve.reason,
  supplement: serve.supplement,
  revieweTime: formatPast(serve.reviewedAt),
  businessRevieweTime: formatPast(serve.answeredAt),
  rejectReason: serve.rejectReason,
  reasonPic: serve.rejectPic,
  isInterfere: serve.interfere ? (1 as const) : (0 as const),
  interfereStatus: serve.interfere?.status ?? 0,
  interfereReason: serve.interfere?.reason ?? '',
  interfereTime: formatPast(serve.interfere?.at),
})
