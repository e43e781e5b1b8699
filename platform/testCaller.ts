import type { Platform } from './index'
import { demoPassword } from './domains/people/records'

/** Calls a platform's API in a test: `await call('POST /user/bank', { … }, token)` returns the reply's body. */
export const testCaller =
  (platform: Platform, prefix = '/api') =>
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each endpoint has its own
  async (address: string, body?: unknown, token?: string): Promise<any> => {
    const [method = '', path = ''] = address.split(' ')
    const response = await platform.fetch(
      new Request(`http://platform.test${prefix}${path}`, {
        method,
        headers: { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) },
        body: body === undefined ? undefined : typeof body === 'string' ? body : JSON.stringify(body),
      }),
    )
    return response.json()
  }

/** Signs in with a demo account and returns the user token. */
export async function signIn(platform: Platform, phone = '13800000002'): Promise<string> {
  const reply = await testCaller(platform)('POST /user/login', { userName: phone, password: demoPassword })
  return reply.data.access_token
}
