import { sendRequest } from '@/kit/http'
import { playPhoneApps } from '@/kit/native'
import type { ApiResponse } from '@/core/reply'
import { isLocalPlatform } from '@/core/settings'

async function report(url: string, data: object, fault: string) {
  const { body } = await sendRequest<ApiResponse>({ url, method: 'POST', data })
  if (Number(body?.code) !== 200) throw new Error(body?.msg || fault)
}

/**
 * The local platform has no pay companies, no WeChat and no scanners in its shops: the browser plays them and tells it
 * the outcome. On any other server a played WeChat account would open the same login to everybody.
 */
export const playForLocalPlatform = () =>
  playPhoneApps(
    isLocalPlatform()
      ? {
          settle: (request) => report('/pay-apps/paid', request, '支付结果未确认'),
          readCode: (code) => report('/counter/scan', { code }, '核销失败'),
        }
      : undefined,
  )
