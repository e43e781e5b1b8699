import { succeeds, type ApiResponse } from '@/core/request'
import { maskWhile, toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'

/** Submits a certification form and opens the result page. */
export async function sendCertification(sending: Promise<ApiResponse>) {
  const isStillHere = nav.rememberPage()
  if (!(await maskWhile(succeeds(sending), '提交中...'))) return
  toast('认证提交成功')
  if (isStillHere()) nav.relaunch('/pagesA/house/mine/entryCertify/result/index')
}
