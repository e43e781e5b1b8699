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

export const confirmCall = (phone: string) => void openOverlay(CallPopup, { phone }, true)

export async function showAddress(address: string) {
  if (await confirmDialog({ title: '服务地址', content: address, confirmText: '复制', cancelText: '关闭' })) await copyToClipboard(address)
}

export interface Evidence {
  text: string
  /** Image addresses joined with ",". */
  pictures: string
}

export interface EvidenceQuestion {
  title: string
  placeholder: string
  /** Shown as a toast when the text is missing. */
  missingText: string
  picturesOptional?: boolean
  /** Upload settings. By default, the user's token is sent. */
  transfer?: Transfer
  /** Asks where the pictures come from, and for the permission that this needs. */
  chooseSource?: () => Promise<PickSource | undefined>
  /** The popup stays open with its entries until this resolves with true. */
  send: (evidence: Evidence) => Promise<boolean | undefined>
}

/** Asks for a text and up to six pictures. */
export const askForEvidence = (question: EvidenceQuestion) => openOverlay(EvidencePopup, question, true)

export interface AssignQuestion<Employee> {
  load: () => Promise<Employee[]>
  /** How an employee is shown in the list. */
  describe: (employee: Employee) => { id: Id; name: string; details: string }
  /** How many employees are needed. Undefined if it is always one. */
  count?: number
  /** Tapping another employee replaces the chosen one. */
  replaces?: boolean
  cancelText?: string
  confirmText?: string
  /** Shown when nobody was chosen, and when there is nobody to choose. */
  missingText: string
  emptyText: string
  /** The popup stays open until this resolves with true. */
  assign: (employees: Employee[]) => Promise<boolean | undefined>
}

/** "分配给": asks which employees go to the customer, or receive them in the shop. */
export const askForAssignees = <Employee>(question: AssignQuestion<Employee>) => openOverlay(AssignPopup, question, true)
