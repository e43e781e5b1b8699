/** Merchants of takeout and of the life services look after their goods on twin pages: what these differ in. */
import * as lifeApi from '@/api/lifeStoreGoods'
import * as takeoutApi from '@/api/takeoutSellerGoods'
import type { Amount, Paging } from '@/api/values'
import { needTakeoutStore } from '@/components/ownShops/ownStore'
import { deepClone } from '@/core/format'
import type { ApiResponse, ApiRows, Id } from '@/core/request'
import { nav } from '@/kit/nav'
import { lifeCategories, takeoutCategories, type CategorySide } from '../categories/categorySides'
import { takeoutGoods } from '../editor/takeoutGoods'

export interface ShelfRow {
  prodId?: Id
  prodName?: string
  pic?: string
  price?: Amount | null
  status: number
  reason?: string
  createTime?: string
}

export interface ShelfSide<Row extends ShelfRow> {
  categories: CategorySide
  /** What the search pages call its goods. */
  searchTarget: string
  /** The page that shows goods for reading. */
  view: string
  /** See `usePagedList`. */
  endsBelow: number
  listGoods: (filter: Paging & { status: number; shopCategoryIds: Id; prodName?: string }) => Promise<ApiRows<Row>>
  setStatus: (row: Row, status: number) => Promise<ApiResponse>
  remove: (row: Row) => Promise<ApiResponse>
  /** Told when goods have gone into the review from the list; from a search it is as short as for every other change. */
  sentText: string
  /** Changes from a search are asked about first, as they are in the list. */
  asksInSearch: boolean
  edit: (row: Row) => void
  add: () => unknown
}

const openTakeoutEditor = (isMedicine: boolean, prodId?: Id) =>
  nav.push(`/pagesA/takeoutSeller/${isMedicine ? 'medicineEditProd' : 'editProd'}`, { prodId })

export const takeoutShelf: ShelfSide<takeoutApi.TakeoutSellerProd> = {
  categories: takeoutCategories,
  searchTarget: 'takeoutSellerProd',
  view: '/pagesA/takeoutSeller/myStore/applicationDetail',
  endsBelow: 16,
  listGoods: takeoutApi.listTakeoutSellerProds,
  setStatus: (row, status) => takeoutApi.updateTakeoutSellerProd({ ...row, status }),
  remove: (row) => takeoutApi.updateTakeoutSellerProd({ ...row, isDel: 1 }),
  sentText: '商品上架成功',
  asksInSearch: false,
  edit(row) {
    // The editor works on the record that it is handed. After a reload the address tells which it was.
    takeoutGoods.edited = deepClone(row)
    openTakeoutEditor(!!row.medicineType, row.prodId)
  },
  async add() {
    const store = await needTakeoutStore()
    if (store) openTakeoutEditor(String(store.businessType) === '2')
  },
}

const LIFE_EDITOR = '/pagesA/lifeServicesSeller/editProd'

export const lifeShelf: ShelfSide<lifeApi.LifeStoreProduct> = {
  categories: lifeCategories,
  searchTarget: 'lifeServicesSellerProd',
  view: '/pagesA/lifeServicesSeller/applicationDetail',
  endsBelow: 0,
  listGoods: lifeApi.listLifeStoreProducts,
  setStatus: (row, status) => lifeApi.updateLifeStoreProduct({ ...row, status }),
  remove: ({ prodId }) => lifeApi.deleteLifeStoreProduct(prodId!),
  sentText: '商品提交审核成功,请等待后台审核',
  asksInSearch: true,
  edit: ({ prodId }) => nav.push(LIFE_EDITOR, { prodId }),
  add: () => nav.push(LIFE_EDITOR),
}
