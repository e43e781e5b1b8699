import { reasonText, type ChosenReason } from './chosenReason'

/** What a buyer enters to ask for a refund. */
export interface RefundForm {
  reason?: ChosenReason
  supplement: string
  pictures: readonly string[]
}

/** The request fields for a completed form. */
export const toRefundRequest = ({ reason, supplement, pictures }: RefundForm) => ({
  applyReasonId: reason!.id,
  applyReason: reasonText(reason!),
  supplement,
  supplementPic: pictures.join(','),
})
