/** The endpoints and pages for menu categories, one set for takeout and one for life services. */
import * as life from '@/api/lifeStoreGoods'
import * as takeout from '@/api/takeoutSellerGoods'

export interface CategorySide {
  /** The folder of its pages. */
  folder: string
  list: typeof takeout.listTakeoutSellerCategories
  add: typeof takeout.addTakeoutSellerCategory
  update: typeof takeout.updateTakeoutSellerCategory
  get: typeof takeout.getTakeoutSellerCategory
}

export const takeoutCategories: CategorySide = {
  folder: '/pagesA/takeoutSeller/',
  list: takeout.listTakeoutSellerCategories,
  add: takeout.addTakeoutSellerCategory,
  update: takeout.updateTakeoutSellerCategory,
  get: takeout.getTakeoutSellerCategory,
}

export const lifeCategories: CategorySide = {
  folder: '/pagesA/lifeServicesSeller/',
  list: life.listLifeStoreShopCategories,
  add: life.addLifeStoreShopCategory,
  update: life.updateLifeStoreShopCategory,
  get: life.getLifeStoreShopCategory,
}

/** The states of a category, as list requests send them. */
export const IN_USE = 4
export const IN_REVIEW = 1
export const REFUSED = 3
