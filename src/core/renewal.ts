/** Consoles and the housing service end their logins sooner than the user's: the next token is got for the user's. */
import { foreignReplyError, sendRequest } from '@/kit/http'
import { isFromGateway, isOk, readCode, type ApiResponse } from './reply'
import { roles, type Role, type RoleName } from './roles'
import { appSettings } from './settings'
import { bearer, getToken } from './tokens'

/** Gets a role's next token for the user's. Empty when there is none to be had. */
async function getNextToken(name: RoleName, expired: string): Promise<string> {
  const { source, ...role }: Role = roles[name]
  const user = getToken()
  /** A page may have signed in meanwhile. Only a warehouse's token could speak for another store then. */
  const savedMeanwhile = () => (getToken() !== user || name === 'warehouseStore' ? '' : role.getToken())
  if (!source || !user) return ''
  if (role.getToken() !== expired) return savedMeanwhile()
  const { status, body } = await sendRequest<ApiResponse>({
    url: appSettings[source.host] + source.url,
    method: 'POST',
    data: source.namesUser ? { token: user } : undefined,
    header: bearer(user),
  })
  // A gateway that is busy, or finds no server, says nothing of the login.
  if (status === 429 || status > 500 || isFromGateway(body)) throw foreignReplyError(Math.max(status, readCode(body)))
  const token = (isOk(body) && source.readToken(body.data)) || ''
  if (getToken() !== user || role.getToken() !== expired) return savedMeanwhile()
  if (token) role.saveToken(token)
  return token
}

/** The next tokens by login and expired token: of several requests that are refused, also late, only the first asks. */
const renewals = new Map<string, Promise<string>>()

/** The next token of a role, got without a word to the person; empty when only a new login helps. */
export function renewToken(name: RoleName, expired: string): Promise<string> {
  const key = [name, getToken(), expired].join(' ')
  const known = renewals.get(key)
  if (known) return known
  const renewal = getNextToken(name, expired)
  renewals.set(key, renewal)
  const forget = () => renewals.delete(key)
  renewal.then((token) => token || forget(), forget)
  return renewal
}
