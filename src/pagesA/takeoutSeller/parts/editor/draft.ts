import { getTakeoutSellerProd, type TakeoutSellerProd } from '@/api/takeoutSellerGoods'
import type { GoodsDraft } from '@/components/localConsole/editor/goodsDraft'
import { needData } from '@/core/request'
import { globalStore } from '@/core/store'
import { dish, medicine } from './kinds'

/** Goods in the making hold what has been filled in so far. */
export type EditedProd = Partial<TakeoutSellerProd>

const kinds = { '/pagesA/takeoutSeller/editProd': dish, '/pagesA/takeoutSeller/medicineEditProd': medicine }

export const prodDraft: GoodsDraft<EditedProd> = {
  get goods() {
    return globalStore.takeoutSeller.takeawayMerchantsData as EditedProd | null
  },
  set goods(goods) {
    globalStore.takeoutSeller.setShopManageDate(goods)
  },
  editors: Object.keys(kinds),
  load: async ({ path, query }) =>
    query.prodId ? needData(getTakeoutSellerProd(query.prodId)) : kinds[path as keyof typeof kinds].blank(),
}

/** What a page for a part has filled in; the editor takes it back. */
export const changeProd = (changes: EditedProd) => Object.assign(prodDraft.goods!, changes)
