import { getUsedCarUser } from '@/api/carStores'
import { dataOf } from '@/core/request'
import { confirmDialog } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { isVerified } from '../sellerStates'

/** Only who has a verified name can sell. Others are offered the way there, and find their car again when they come back. */
export async function offerVerification() {
  const user = await dataOf(getUsedCarUser(), { quiet: true })
  if (!user || isVerified(user)) return
  const content = '实名认证后才能发布车辆，已填写的内容会保留'
  if (await confirmDialog({ title: '请先进行实名认证', content, confirmText: '去认证', cancelText: '稍后认证' }))
    nav.push('/pagesA/usedCar/mine/realName')
}
