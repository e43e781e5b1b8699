/** The popups of order cards. They can be opened from anywhere, and the back key closes them. */
import type { Id } from '@/core/request'
import { copyToClipboard } from '@/core/shareCode'
import type { Transfer } from '@/core/uploads'
import type { PickSource } from '@/kit/device'
import { confirmDialog } from '@/kit/feedback'
import { openOverlay } from '@/kit/feedback/overlays'
import AssignPopup from './AssignPopup.vue'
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
  picturesOptional?: boolean
  /** What goes along with each picture; the user's token unless it says so. */
  transfer?: Transfer
  /** Asks where the pictures come from, and for leave to go there. */
  chooseSource?: () => Promise<PickSource | undefined>
  /** The popup stays, with what was entered, until this says true. */
  send: (evidence: Evidence) => Promise<boolean | undefined>
}

/** A text and up to six pictures. */
export const askForEvidence = (question: EvidenceQuestion) => openOverlay(EvidencePopup, question, true)

export interface AssignQuestion<Employee> {
  load: () => Promise<Employee[]>
  /** How an employee is shown. */
  describe: (employee: Employee) => { id: Id; name: string; line: string }
  /** How many have to go; absent where it is always one. */
  count?: number
  /** A tap on another one takes the place of the chosen one. */
  replaces?: boolean
  cancelText?: string
  confirmText?: string
  /** When nobody was chosen, and when there is nobody to choose. */
  missingText: string
  emptyText: string
  /** The popup stays until this says true. */
  assign: (employees: Employee[]) => Promise<boolean | undefined>
}

/** "分配给": who of the staff goes, or receives somebody. */
export const askWhoGoes = <Employee>(question: AssignQuestion<Employee>) => openOverlay(AssignPopup, question, true)
