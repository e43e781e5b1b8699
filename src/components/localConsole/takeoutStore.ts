import { loginTakeoutSeller } from '@/api/takeoutSeller'
import { globalStore } from '@/core/store'
import { saveTakeoutSellerToken } from '@/core/tokens'
import { needShop } from './consoleShop'

/** The takeout shop whose console is open: see `needShop`. */
export const needTakeoutStore = () =>
  needShop(globalStore.takeoutSeller.takeoutSellerShopData, loginTakeoutSeller, (login) => {
    saveTakeoutSellerToken(login.access_token)
    globalStore.takeoutSeller.setShop(login.QmBusiness)
  })
