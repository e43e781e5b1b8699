/** Who may buy as a product agent. */
import { nav } from '@/kit/nav'
import { getDealerStatus } from './account'
import { globalStore } from './store'

/** True for an approved agent. Others are taken to where they can apply, or see how their application stands. */
export async function checkAgent(): Promise<boolean> {
  // The home page and the mine tab keep the status; whoever came by a link has none yet.
  if (globalStore.agent.agentStatusData?.status === undefined) {
    const reply = await getDealerStatus().catch(() => null)
    if (!reply?.data) return false
    globalStore.agent.setAgentStatusData(reply.data)
  }
  const application = globalStore.agent.agentStatusData
  const status = Number(application.status)
  if (status === 999) nav.push('/pagesA/agent/agentIntroduce')
  if (status === 0 || status === 2) nav.push('/pagesA/agent/agentApplyResult', { applyInfo: JSON.stringify(application) })
  return status === 1
}
