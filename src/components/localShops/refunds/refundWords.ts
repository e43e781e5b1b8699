import { reasonText, type ChosenReason } from './chosenReason'

/** Why a buyer wants money back. */
export interface RefundWords {
  reason?: ChosenReason
  supplement: string
  pictures: readonly string[]
}

/** As a filled-in form sends it. */
export const toApplication = ({ reason, supplement, pictures }: RefundWords) => ({
  applyReasonId: reason!.id,
  applyReason: reasonText(reason!),
  supplement,
  supplementPic: pictures.join(','),
})
