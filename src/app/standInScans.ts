import { sendRequest } from '@/kit/http'
import { settleStandInScans } from '@/kit/native'
import { appSettings } from '@/core/settings'
import type { ApiResponse } from '@/core/reply'

/** The shops of the local platform have no scanner: the app tells what theirs would have read from its screen. */
export function reportStandInScans() {
  if (appSettings.baseUrl !== `${location.origin}/api`) return
  settleStandInScans(async (code) => {
    const { body } = await sendRequest<ApiResponse>({ url: '/counter/scan', method: 'POST', data: { code } })
    if (Number(body?.code) !== 200) throw new Error(body?.msg || '核销失败')
  })
}
