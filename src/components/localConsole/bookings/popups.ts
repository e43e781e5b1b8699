/** The popups of order cards. They can be opened from anywhere, and the back key closes them. */
import { copyToClipboard } from '@/core/shareCode'
import { confirmDialog } from '@/kit/feedback'
import { openOverlay } from '@/kit/feedback/overlays'
import CallPopup from './CallPopup.vue'
import EvidencePopup from './EvidencePopup.vue'

export const askToCall = (phone: string) => void openOverlay(CallPopup, { phone }, true)

export async function showAddress(address: string) {
  if (await confirmDialog({ title: '服务地址', content: address, confirmText: '复制', cancelText: '关闭' })) await copyToClipboard(address)
}

export interface Evidence {
  text: string
  /** Addresses joined with ",". */
  pictures: string
}

export interface EvidenceQuestion {
  title: string
  placeholder: string
  /** The toast when nothing was written. */
  missingText: string
  /** The popup stays, with what was entered, until this says true. */
  send: (evidence: Evidence) => Promise<boolean | undefined>
}

/** A text and up to six pictures. */
export const askForEvidence = (question: EvidenceQuestion) => openOverlay(EvidencePopup, question, true)
