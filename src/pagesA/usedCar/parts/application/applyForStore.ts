import { getUsedCarUser, type UsedCarUser } from '@/api/carStores'
import { dataOf } from '@/core/request'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { applicationPage, isVerified } from '../sellerStates'

/** "我要入驻": opens the application form for a store, or the status of its review. */
export async function applyForStore(loadedUser?: UsedCarUser) {
  const isStillHere = nav.rememberPage()
  // Somebody who comes back verified may tap before the new record has loaded.
  const user = isVerified(loadedUser) ? loadedUser : await dataOf(getUsedCarUser())
  if (!user || !isStillHere()) return
  if (!isVerified(user)) return toast('请先进行实名认证')
  const page = applicationPage(user)
  if (page) nav.push(page)
}
