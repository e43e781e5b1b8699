/** Where the merchants of takeout and of the life services keep the categories of their menus. */
import * as life from '@/api/lifeStoreGoods'
import * as takeout from '@/api/takeoutSellerGoods'

export interface CategorySide {
  /** Where its pages stand. */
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

/** The states of a category, as the lists ask for them. */
export const IN_USE = 4
export const IN_REVIEW = 1
export const REFUSED = 3
