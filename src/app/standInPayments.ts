import { sendRequest } from '@/kit/http'
import { settleStandInPayments } from '@/kit/native'
import { appSettings } from '@/core/settings'
import type { ApiResponse } from '@/core/reply'

/**
 * A pay company tells the platform when money has arrived. For the payments that a browser only plays, the app
 * tells it to the local platform. A real platform, which has an address of its own, hears nothing of them.
 */
export function reportStandInPayments() {
  if (appSettings.baseUrl !== `${location.origin}/api`) return
  settleStandInPayments(async (request) => {
    const { body } = await sendRequest<ApiResponse>({ url: '/pay-apps/paid', method: 'POST', data: request })
    if (Number(body?.code) !== 200) throw new Error(body?.msg || '支付结果未确认')
  })
}
