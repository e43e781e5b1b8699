import { getMyBusinessInfo } from '@/api/shops'
import { isOk, tellFailure } from '@/core/request'
import { nav } from '@/kit/nav'

/** The user's own shop in the mall, or where the application for one stands. */
export async function openMyMallStore() {
  const reply = await getMyBusinessInfo().catch(tellFailure)
  if (!reply || !isOk(reply)) return
  if (Number(reply.status) === 0) nav.push('/pagesA/createStore/personApplyStore')
  else if (Number(reply.data?.isAuditing) === 2) nav.push('/pagesA/myStore/index')
  else nav.push('/pagesA/createStore/applyStoreStatus')
}
