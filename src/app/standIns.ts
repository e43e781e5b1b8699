import { sendRequest } from '@/kit/http'
import { playPhoneApps } from '@/kit/native'
import type { ApiResponse } from '@/core/reply'
import { appSettings } from '@/core/settings'

async function report(url: string, data: object, fault: string) {
  const { body } = await sendRequest<ApiResponse>({ url, method: 'POST', data })
  if (Number(body?.code) !== 200) throw new Error(body?.msg || fault)
}

/** The local platform marks the page that it serves (`platform/vitePlugin.ts`). The app may still ask another server. */
const isLocal = () => document.documentElement.dataset.platform === 'local' && appSettings.baseUrl === `${location.origin}/api`

/**
 * The local platform has no pay companies, no WeChat and no scanners in its shops: the browser plays them and tells it
 * the outcome. On any other server a played WeChat account would open the same login to everybody.
 */
export const playForLocalPlatform = () =>
  playPhoneApps(
    isLocal()
      ? {
          settle: (request) => report('/pay-apps/paid', request, '支付结果未确认'),
          readCode: (code) => report('/counter/scan', { code }, '核销失败'),
        }
      : undefined,
  )
