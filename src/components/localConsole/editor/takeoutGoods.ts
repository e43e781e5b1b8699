import type { TakeoutSellerProd } from '@/api/takeoutSellerGoods'
import { globalStore } from '@/core/store'

/** Goods that are being edited only have the fields filled in so far. */
export type EditedProd = Partial<TakeoutSellerProd>

/** Takeout goods on their way from the shelf to the editor, or between the editor's pages. */
export const takeoutGoods = {
  get edited() {
    return globalStore.takeoutSeller.takeawayMerchantsData as EditedProd | null
  },
  set edited(goods) {
    globalStore.takeoutSeller.setShopManageDate(goods)
  },
}
