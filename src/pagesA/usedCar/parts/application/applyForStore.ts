import { getUsedCarUser, type UsedCarUser } from '@/api/carStores'
import { dataOf } from '@/core/request'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { applicationPage, isVerified } from '../sellerStates'

/** "我要入驻": to the form of a store, or to how its review stands. */
export async function applyForStore(known?: UsedCarUser) {
  const user = known ?? (await dataOf(getUsedCarUser()))
  if (!user) return
  if (!isVerified(user)) return toast('请先进行实名认证')
  const page = applicationPage(user)
  if (page) nav.push(page)
}
