/** The differences between the goods editors of mall stores and cloud warehouses. */
import * as api from '@/api/storeGoods'
import type { SellerGoods } from '@/api/storeGoods'
import { getWarehouseStoreInfo } from '@/api/storeHome'
import { findStoreInfo, currentStores } from '@/components/ownShops/storeInfo'
import { dataOf, type Id } from '@/core/request'
import { globalStore } from '@/core/store'

/** Goods being edited, with the fields filled in so far. */
export type EditedGoods = Partial<SellerGoods>

interface Store {
  id: Id
  businessName: string
}

export interface GoodsSide {
  /** Path prefix of the editor's pages. */
  pathPrefix: string
  /** Routes of the editor itself, without its sub-pages. */
  editorRoutes: readonly string[]
  prodType: 1 | 2
  /** The record shared by the editor and its sub-pages. */
  readonly goods: EditedGoods
  setGoods: (goods: EditedGoods) => void
  /** Resolves with the store's record, or with undefined after an error that has been shown. */
  findStore: () => Promise<Store | undefined>
  listGoods: typeof api.listStoreProds
  getGoods: typeof api.getStoreProd
  addGoods: typeof api.addStoreProd
  updateGoods: typeof api.updateStoreProd
  listServices: typeof api.listStoreMerchantServices
  listCategories: typeof api.listStoreCategories
  listChildCategories: typeof api.listStoreChildCategories
  listCommonCategories: typeof api.listStoreCommonCategories
  listSpecifications: typeof api.listStoreProdProps
  getSpecification: typeof api.getStoreProdProp
  addSpecification: typeof api.addStoreProdProp
  updateSpecification: typeof api.updateStoreProdProp
}

export const mallEditor: GoodsSide = {
  pathPrefix: '/pagesA/myStore/',
  editorRoutes: ['/pagesA/myStore/editProd', '/pagesA/warehouse/myStore/editorAddress'],
  prodType: 1,
  get goods() {
    return globalStore.shop.prodInfo as EditedGoods
  },
  setGoods: (goods) => globalStore.shop.setProdInfo(goods),
  findStore: findStoreInfo,
  listGoods: api.listStoreProds,
  getGoods: api.getStoreProd,
  addGoods: api.addStoreProd,
  updateGoods: api.updateStoreProd,
  listServices: api.listStoreMerchantServices,
  listCategories: api.listStoreCategories,
  listChildCategories: api.listStoreChildCategories,
  listCommonCategories: api.listStoreCommonCategories,
  listSpecifications: api.listStoreProdProps,
  getSpecification: api.getStoreProdProp,
  addSpecification: api.addStoreProdProp,
  updateSpecification: api.updateStoreProdProp,
}

export const warehouseEditor: GoodsSide = {
  pathPrefix: '/pagesA/warehouse/myStore/',
  editorRoutes: ['/pagesA/warehouse/myStore/editProd'],
  prodType: 2,
  get goods() {
    return globalStore.shop.warehouseProdInfo as EditedGoods
  },
  setGoods: (goods) => globalStore.shop.warehouseSetProdInfo(goods),
  async findStore() {
    const held = currentStores.warehouse
    if (held.id) return held as Store
    const store = await dataOf(getWarehouseStoreInfo())
    if (store) currentStores.warehouse = store
    return store
  },
  listGoods: api.listWarehouseStoreProds,
  getGoods: api.getWarehouseStoreProd,
  addGoods: api.addWarehouseStoreProd,
  updateGoods: api.updateWarehouseStoreProd,
  listServices: api.listWarehouseStoreMerchantServices,
  listCategories: api.listWarehouseStoreCategories,
  listChildCategories: api.listWarehouseStoreChildCategories,
  listCommonCategories: api.listWarehouseStoreCommonCategories,
  listSpecifications: api.listWarehouseStoreProdProps,
  getSpecification: api.getWarehouseStoreProdProp,
  addSpecification: api.addWarehouseStoreProdProp,
  updateSpecification: api.updateWarehouseStoreProdProp,
}
