/** Checks whether the user is a product agent, and sends others to the application pages. */
import { nav } from '@/kit/nav'
import { getDealerStatus } from './account'
import { dataOf } from './reply'
import { globalStore, type DealerStatus } from './store'

/** Whether the user is an approved agent, according to the last known status. */
export const isAgent = () => Number(globalStore.agent.agentStatusData.status) === 1

/** Loads the user's agent application into the store. Resolves with undefined if it cannot be loaded. */
export async function loadApplication(options?: { quiet?: boolean }): Promise<DealerStatus | undefined> {
  const application = (await dataOf(getDealerStatus(), options)) ?? undefined
  if (application) globalStore.agent.setAgentStatusData(application)
  return application
}

/**
 * Opens the status page of an application. Only the status goes into the URL, because browsers keep URLs in their history and the
 * application contains personal data.
 */
export const openApplicationResult = ({ status }: DealerStatus, open: typeof nav.push = nav.push) =>
  open('/pagesA/agent/agentApplyResult', { applyInfo: JSON.stringify({ status }) })

/** Status of a user who never applied. The server may also leave the status out. */
const NEVER_APPLIED = 999

/** For users who are not agents yet: opens the introduction, or the status of their application. */
export function showApplication(application: DealerStatus, open: typeof nav.push = nav.push) {
  const status = Number(application.status ?? NEVER_APPLIED)
  if (status === NEVER_APPLIED) open('/pagesA/agent/agentIntroduce')
  if (status === 0 || status === 2) openApplicationResult(application, open)
}

/** Resolves with true for an approved agent. Other users are sent to the application pages. */
export async function checkAgent(): Promise<boolean> {
  if (isAgent()) return true
  const isStillHere = nav.rememberPage()
  // Any other stored status may be out of date.
  const application = await loadApplication()
  if (application && !isAgent() && isStillHere()) showApplication(application)
  return isAgent()
}
