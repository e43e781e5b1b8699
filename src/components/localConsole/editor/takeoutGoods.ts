import type { TakeoutSellerProd } from '@/api/takeoutSellerGoods'
import { globalStore } from '@/core/store'

/** Goods in the making hold what has been filled in so far. */
export type EditedProd = Partial<TakeoutSellerProd>

/** Takeout goods on their way from the shelf to their editor, or between its pages. */
export const takeoutGoods = {
  get edited() {
    return globalStore.takeoutSeller.takeawayMerchantsData as EditedProd | null
  },
  set edited(goods) {
    globalStore.takeoutSeller.setShopManageDate(goods)
  },
}
