import { getTakeoutSellerProd } from '@/api/takeoutSellerGoods'
import type { GoodsDraft } from '@/components/localConsole/editor/goodsDraft'
import { takeoutGoods, type EditedProd } from '@/components/localConsole/editor/takeoutGoods'
import { needData } from '@/core/request'
import { dish, medicine } from './kinds'

export type { EditedProd }

const kinds = { '/pagesA/takeoutSeller/editProd': dish, '/pagesA/takeoutSeller/medicineEditProd': medicine }

export const prodDraft: GoodsDraft<EditedProd> = {
  get goods() {
    return takeoutGoods.edited
  },
  set goods(goods) {
    takeoutGoods.edited = goods
  },
  editors: Object.keys(kinds),
  load: async ({ path, query }) =>
    query.prodId ? needData(getTakeoutSellerProd(query.prodId)) : kinds[path as keyof typeof kinds].blank(),
}

/** Stores what a page for one part has changed, for the editor to pick up. */
export const changeProd = (changes: EditedProd) => Object.assign(prodDraft.goods!, changes)
