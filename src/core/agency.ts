/** Who may buy as a product agent. */
import { nav } from '@/kit/nav'
import { getDealerStatus } from './account'
import { dataOf } from './reply'
import { globalStore, type DealerStatus } from './store'

/** For someone who is no agent yet: where to apply, or how the application stands. */
export function showApplication(application: DealerStatus) {
  const status = Number(application.status)
  if (status === 999) nav.push('/pagesA/agent/agentIntroduce')
  if (status === 0 || status === 2) nav.push('/pagesA/agent/agentApplyResult', { applyInfo: JSON.stringify(application) })
}

/** True for an approved agent. Others are taken to their application. */
export async function checkAgent(): Promise<boolean> {
  const isApproved = () => Number(globalStore.agent.agentStatusData.status) === 1
  if (isApproved()) return true
  // Any other status may have changed since it was kept.
  const application = await dataOf(getDealerStatus())
  if (!application) return false
  globalStore.agent.setAgentStatusData(application)
  if (!isApproved()) showApplication(application)
  return isApproved()
}
