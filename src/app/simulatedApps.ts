import { sendRequest } from '@/kit/http'
import { simulatePhoneApps } from '@/kit/native'
import type { ApiResponse } from '@/core/reply'
import { isLocalPlatform } from '@/core/settings'

async function report(url: string, data: object, fallbackMessage: string) {
  const { body } = await sendRequest<ApiResponse>({ url, method: 'POST', data })
  if (Number(body?.code) !== 200) throw new Error(body?.msg || fallbackMessage)
}

/**
 * The local platform has no payment providers, no WeChat and no scanners in shops, so the browser simulates them and reports the
 * outcome. Never with another server: a simulated WeChat account would open the same login to everybody.
 */
export const setUpSimulatedApps = () =>
  simulatePhoneApps(
    isLocalPlatform()
      ? {
          reportPayment: (request) => report('/pay-apps/paid', request, '支付结果未确认'),
          submitCode: (code) => report('/counter/scan', { code }, '核销失败'),
        }
      : undefined,
  )
