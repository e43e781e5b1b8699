import { isTaken, type ApiResponse } from '@/core/request'
import { maskWhile, toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'

/** The end of every certification form: its papers go into review. */
export async function sendCertification(sending: Promise<ApiResponse>) {
  const isStillHere = nav.here()
  if (!(await maskWhile(isTaken(sending), '提交中...'))) return
  toast('认证提交成功')
  if (isStillHere()) nav.relaunch('/pagesA/house/mine/entryCertify/result/index')
}
