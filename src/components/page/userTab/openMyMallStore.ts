import { getMyBusinessInfo } from '@/api/shops'
import { isOk, showFailure } from '@/core/request'
import { nav } from '@/kit/nav'

/** Opens the user's own mall shop, or the application for one, or its status. */
export async function openMyMallStore() {
  const isStillHere = nav.rememberPage()
  const reply = await getMyBusinessInfo().catch(showFailure)
  if (!reply || !isOk(reply) || !isStillHere()) return
  if (Number(reply.status) === 0) nav.push('/pagesA/createStore/personApplyStore')
  else if (Number(reply.data?.isAuditing) === 2) nav.push('/pagesA/myStore/index')
  else nav.push('/pagesA/createStore/applyStoreStatus')
}
