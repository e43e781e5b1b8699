/** Mall stores and cloud-warehouse stores edit their goods on twin pages: what these differ in. */
import * as api from '@/api/storeGoods'
import type { SellerGoods } from '@/api/storeGoods'
import { getWarehouseStoreInfo } from '@/api/storeHome'
import { needStoreInfo, openStores } from '@/components/ownShops/storeInfo'
import { dataOf, type Id } from '@/core/request'
import { globalStore } from '@/core/store'

/** Goods in the making hold what has been filled in so far. */
export type WorkingGoods = Partial<SellerGoods>

interface Store {
  id: Id
  businessName: string
}

export interface GoodsSide {
  /** Where its pages stand. */
  folder: string
  /** The editor's own routes. */
  editors: readonly string[]
  prodType: 1 | 2
  /** The one record that the editor and its sub-pages share. */
  readonly goods: WorkingGoods
  setGoods: (goods: WorkingGoods) => void
  /** The store's record. Undefined when it could not be loaded, and the person knows why. */
  needStore: () => Promise<Store | undefined>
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
  folder: '/pagesA/myStore/',
  editors: ['/pagesA/myStore/editProd', '/pagesA/warehouse/myStore/editorAddress'],
  prodType: 1,
  get goods() {
    return globalStore.shop.prodInfo as WorkingGoods
  },
  setGoods: (goods) => globalStore.shop.setProdInfo(goods),
  needStore: needStoreInfo,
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
  folder: '/pagesA/warehouse/myStore/',
  editors: ['/pagesA/warehouse/myStore/editProd'],
  prodType: 2,
  get goods() {
    return globalStore.shop.warehouseProdInfo as WorkingGoods
  },
  setGoods: (goods) => globalStore.shop.warehouseSetProdInfo(goods),
  async needStore() {
    const held = openStores.warehouse
    if (held.id) return held as Store
    const store = await dataOf(getWarehouseStoreInfo())
    if (store) openStores.warehouse = store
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
