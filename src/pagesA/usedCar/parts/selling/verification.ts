import { getUsedCarUser } from '@/api/carStores'
import { dataOf } from '@/core/request'
import { confirmDialog } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { isVerified } from '../sellerStates'

/**
 * Only users with a verified name can sell a car. Others can go and verify it now, and find their draft again when they come
 * back. Resolves with true if they go, or if they have already left the page.
 */
export async function leaveToVerify(): Promise<boolean> {
  const isStillHere = nav.rememberPage()
  const user = await dataOf(getUsedCarUser(), { quiet: true })
  if (!user || isVerified(user)) return false
  if (!isStillHere()) return true
  const content = '实名认证后才能发布车辆，已填写的内容会保留'
  const isConfirmed = await confirmDialog({ title: '请先进行实名认证', content, confirmText: '去认证', cancelText: '稍后认证' })
  if (isConfirmed) nav.push('/pagesA/usedCar/mine/realName')
  return isConfirmed
}
