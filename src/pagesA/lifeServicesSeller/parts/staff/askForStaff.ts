import type { LifeStoreEmployee } from '@/api/lifeStoreStaff'
import { openOverlay } from '@/kit/feedback/overlays'
import AssignPopup from './AssignPopup.vue'

export interface Visit {
  /** "2026-05-01", "09:00" */
  date: string
  starHour: string
  endHour: string
  /** Absent where one person takes over from another. */
  staffNeeded?: number
}

/** Offers who is free for a visit. `assign` sends the choice; the popup stays until it says true. */
export const askForStaff = (visit: Visit, assign: (staff: LifeStoreEmployee[]) => Promise<boolean | undefined>) =>
  openOverlay(AssignPopup, { visit, assign }, true)
