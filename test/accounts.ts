/** Signs in with a demo account the way the app does, for page tests and end-to-end tests. */
import { addresses } from '~platform/addresses'
import { demoAccounts, demoPassword } from '~platform/domains/people/records'

/** `buyer` only buys, `seller` owns every kind of shop, and `new` has just registered. */
export type Account = 'buyer' | 'seller' | 'new'

const phones: Record<Account, string> = {
  seller: demoAccounts[0]!.phone,
  buyer: demoAccounts[1]!.phone,
  new: demoAccounts[2]!.phone,
}

/** Sends a request to a path of the platform. */
type Send = (path: string, request: RequestInit) => Promise<Response>

interface Reply {
  code: number
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each login has its own
  data: any
}

/** Consoles that the platform doesn't provide, so that each is only requested once. */
const missingConsoles = new Set<string>()

/** Returns what a login leaves in the device's storage. For the seller, this includes the tokens of the consoles. */
export async function signInTokens(send: Send, account: Account): Promise<Record<string, string>> {
  async function post(path: string, body: object, token = ''): Promise<Reply> {
    if (missingConsoles.has(path)) return { code: 404, data: null }
    const headers = { 'Content-Type': 'application/json', ...(token && { Authorization: `Bearer ${token}` }) }
    const response = await send(path, { method: 'POST', headers, body: JSON.stringify(body) })
    if (response.status === 404) missingConsoles.add(path)
    return response.json()
  }

  const login = await post(`${addresses.api}/user/login`, { userName: phones[account], password: demoPassword })
  const userToken: string | undefined = login.data?.access_token
  if (!userToken) throw new Error(`The demo account "${account}" cannot log in: ${JSON.stringify(login)}`)
  const tokens: Record<string, string | undefined> = { userToken }
  if (account === 'seller') {
    const requestToken = (path: string) => post(path, { token: userToken }, userToken)
    const [mall, warehouses, takeout, life] = await Promise.all([
      requestToken(`${addresses.api}/business/token`),
      requestToken(`${addresses.api}/warehouse/token`),
      requestToken(`${addresses.storeApi}/wmstore/takeout/login`),
      requestToken(`${addresses.lifeAdmin}/city-store/login`),
    ])
    const warehouseStores = JSON.parse(warehouses.data || '[]') as Record<string, { token: string }>[]
    tokens.storeToken = mall.data
    tokens.warehouseStoreToken = warehouseStores.flatMap((stores) => Object.values(stores))[0]?.token
    tokens.takeoutSellerToken = takeout.data?.access_token
    tokens.lifeServicesSellerToken = life.data?.access_token
  }
  return Object.fromEntries(Object.entries(tokens).flatMap(([key, token]) => (token ? [[key, JSON.stringify(token)]] : [])))
}
