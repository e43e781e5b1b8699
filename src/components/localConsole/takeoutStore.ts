import { loginTakeoutSeller } from '@/api/takeoutSeller'
import { dataOf } from '@/core/request'
import { globalStore } from '@/core/store'
import { getToken, saveTakeoutSellerToken } from '@/core/tokens'

/**
 * The takeout shop whose console is open. The way in has usually left it; after a reload the console's login tells it
 * anew. Undefined when that fails, and the person knows why.
 */
export async function needTakeoutStore() {
  const { takeoutSeller } = globalStore
  if (takeoutSeller.takeoutSellerShopData) return takeoutSeller.takeoutSellerShopData
  const login = await dataOf(loginTakeoutSeller({ token: getToken() }))
  if (!login?.access_token) return undefined
  saveTakeoutSellerToken(login.access_token)
  takeoutSeller.setShop(login.QmBusiness)
  return login.QmBusiness
}
