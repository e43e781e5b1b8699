import type { ConsoleLogin } from '@/api/takeoutSeller'
import { dataOf, type ApiResponse } from '@/core/request'
import { getToken } from '@/core/tokens'

/**
 * The shop whose console is open. The way in has usually left it; after a reload the console's login tells it anew.
 * Undefined when that fails, and the person knows why.
 */
export async function needShop<Shop extends object>(
  held: Shop | null,
  logIn: (login: { token: string }) => Promise<ApiResponse<ConsoleLogin>>,
  keep: (login: ConsoleLogin) => void,
) {
  if (held) return held
  const login = await dataOf(logIn({ token: getToken() }))
  if (!login?.access_token) return undefined
  keep(login)
  return login.QmBusiness
}
