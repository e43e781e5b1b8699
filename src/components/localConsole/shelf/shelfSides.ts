/** What differs between the goods pages of takeout merchants and of life-services merchants. */
import * as lifeApi from '@/api/lifeStoreGoods'
import * as takeoutApi from '@/api/takeoutSellerGoods'
import type { Amount, Paging } from '@/api/values'
import { findTakeoutStore } from '@/components/ownShops/ownStore'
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
  /** Identifies its goods on the search pages. */
  searchTarget: string
  /** The read-only page about goods. */
  viewPage: string
  /** See `usePagedList`. */
  endsBelow: number
  listGoods: (filter: Paging & { status: number; shopCategoryIds: Id; prodName?: string }) => Promise<ApiRows<Row>>
  setStatus: (row: Row, status: number) => Promise<ApiResponse>
  remove: (row: Row) => Promise<ApiResponse>
  /** Toast after goods were submitted for review from the list. A search shows the same toast as for its other changes. */
  sentText: string
  /** Whether changes made in a search need a confirmation, as they do in the list. */
  confirmsInSearch: boolean
  edit: (row: Row) => void
  add: () => unknown
}

const openTakeoutEditor = (isMedicine: boolean, prodId?: Id) =>
  nav.push(`/pagesA/takeoutSeller/${isMedicine ? 'medicineEditProd' : 'editProd'}`, { prodId })

export const takeoutShelf: ShelfSide<takeoutApi.TakeoutSellerProd> = {
  categories: takeoutCategories,
  searchTarget: 'takeoutSellerProd',
  viewPage: '/pagesA/takeoutSeller/myStore/applicationDetail',
  endsBelow: 16,
  listGoods: takeoutApi.listTakeoutSellerProds,
  setStatus: (row, status) => takeoutApi.updateTakeoutSellerProd({ ...row, status }),
  remove: (row) => takeoutApi.updateTakeoutSellerProd({ ...row, isDel: 1 }),
  sentText: '商品上架成功',
  confirmsInSearch: false,
  edit(row) {
    // The editor changes the record that it is given, so it gets a copy. After a reload, it loads the goods by the id in the
    // page's address.
    takeoutGoods.edited = deepClone(row)
    openTakeoutEditor(!!row.medicineType, row.prodId)
  },
  async add() {
    const isStillHere = nav.rememberPage()
    const store = await findTakeoutStore()
    if (store && isStillHere()) openTakeoutEditor(String(store.businessType) === '2')
  },
}

const LIFE_EDITOR = '/pagesA/lifeServicesSeller/editProd'

export const lifeShelf: ShelfSide<lifeApi.LifeStoreProduct> = {
  categories: lifeCategories,
  searchTarget: 'lifeServicesSellerProd',
  viewPage: '/pagesA/lifeServicesSeller/applicationDetail',
  endsBelow: 0,
  listGoods: lifeApi.listLifeStoreProducts,
  setStatus: (row, status) => lifeApi.updateLifeStoreProduct({ ...row, status }),
  remove: ({ prodId }) => lifeApi.deleteLifeStoreProduct(prodId!),
  sentText: '商品提交审核成功,请等待后台审核',
  confirmsInSearch: true,
  edit: ({ prodId }) => nav.push(LIFE_EDITOR, { prodId }),
  add: () => nav.push(LIFE_EDITOR),
}
