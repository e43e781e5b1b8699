/**
 * Renews the logins of the consoles and the housing service, which expire earlier than the user's. The user's token is exchanged
 * for a new one.
 */
import { foreignReplyError, sendRequest } from '@/kit/http'
import { isFromGateway, isOk, readForeignStatus, type ApiResponse } from './reply'
import { roles, type Role, type RoleName } from './roles'
import { appSettings } from './settings'
import { bearer, getToken } from './tokens'

/** Requests a role's next token with the user's token. Resolves with an empty string if there is none. */
async function requestToken(name: RoleName, expired: string): Promise<string> {
  const { source, ...role }: Role = roles[name]
  const user = getToken()
  /**
   * If a page has signed in to this role meanwhile, that token is used. Not for warehouses, where it may belong to another store.
   */
  const savedMeanwhile = () => (getToken() !== user || name === 'warehouseStore' ? '' : role.getToken())
  if (!source || !user) return ''
  if (role.getToken() !== expired) return savedMeanwhile()
  const reply = await sendRequest<ApiResponse>({
    url: appSettings[source.host] + source.url,
    method: 'POST',
    data: source.sendsUserToken ? { token: user } : undefined,
    header: bearer(user),
  })
  const { status, body } = reply
  // An error from a gateway says nothing about the login.
  if (status === 429 || status > 500 || isFromGateway(reply)) throw foreignReplyError(readForeignStatus(reply))
  const token = (isOk(body) && source.readToken(body.data)) || ''
  if (getToken() !== user || role.getToken() !== expired) return savedMeanwhile()
  if (token) role.saveToken(token)
  return token
}

/** Renewals by role, login and expired token, so that several refused requests share one. */
const renewals = new Map<string, Promise<string>>()

/** Renews a role's token without involving the user. Resolves with an empty string if only a new login helps. */
export function renewToken(name: RoleName, expired: string): Promise<string> {
  const key = [name, getToken(), expired].join(' ')
  const known = renewals.get(key)
  if (known) return known
  const renewal = requestToken(name, expired)
  renewals.set(key, renewal)
  const forget = () => renewals.delete(key)
  renewal.then((token) => token || forget(), forget)
  return renewal
}
