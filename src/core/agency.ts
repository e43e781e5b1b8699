/** Who may buy as a product agent. */
import { nav } from '@/kit/nav'
import { getDealerStatus } from './account'
import { dataOf } from './reply'
import { globalStore, type DealerStatus } from './store'
import { getToken } from './tokens'

/** Whether the user is an approved agent, as far as is known. */
export const isAgent = () => Number(globalStore.agent.agentStatusData.status) === 1

/** How the user's application stands. The store keeps it for every page; undefined when it could not be asked. */
export async function loadApplication(options?: { quiet?: boolean }): Promise<DealerStatus | undefined> {
  const token = getToken()
  const application = (await dataOf(getDealerStatus(), options)) ?? undefined
  // Someone else may have signed in meanwhile.
  if (application && getToken() === token) globalStore.agent.setAgentStatusData(application)
  return application
}

/** How an application stands. An address stays in the browser's history: the applicant's papers have no place there. */
export const openApplicationResult = ({ status }: DealerStatus, open: typeof nav.push = nav.push) =>
  open('/pagesA/agent/agentApplyResult', { applyInfo: JSON.stringify({ status }) })

/** Of someone without an application; a server may leave it out. */
const NEVER_APPLIED = 999

/** For someone who is no agent yet: where to apply, or how the application stands. */
export function showApplication(application: DealerStatus, open: typeof nav.push = nav.push) {
  const status = Number(application.status ?? NEVER_APPLIED)
  if (status === NEVER_APPLIED) open('/pagesA/agent/agentIntroduce')
  if (status === 0 || status === 2) openApplicationResult(application, open)
}

/** True for an approved agent. Others are taken to their application. */
export async function checkAgent(): Promise<boolean> {
  if (isAgent()) return true
  // Any other status may have changed since it was kept.
  const application = await loadApplication()
  if (application && !isAgent()) showApplication(application)
  return isAgent()
}
