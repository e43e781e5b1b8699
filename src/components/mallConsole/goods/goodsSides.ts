/** What differs between the goods pages of mall stores and of cloud warehouses. */
import * as api from '@/api/storeGoods'
import type { SellerGoods, SellerSku } from '@/api/storeGoods'
import type { Amount } from '@/api/values'
import { readAddresses, readDescription, type Medium } from '@/components/goodsEditor/media'
import * as editors from '@/components/goodsEditor/editorSides'
import { mallButtons, warehouseButtons, type ShelfButton } from './shelf'

export type Facts = Record<string, string | number | null | undefined>

export interface ConsoleSide {
  /** The options of its goods editor, such as the folder of its pages. */
  editor: editors.GoodsSide
  /** Identifies its goods on the search pages. */
  searchTarget: string
  buttons: (status: number, isSearch: boolean) => readonly ShelfButton[]
  /** Whether a tap on a card opens the editor. */
  opensRows: boolean
  showsTimes: boolean
  /** Whether the dialog that confirms a change closes at once, without waiting for the server. */
  closesDialogAtOnce: boolean
  listGoods: typeof api.listStoreProds
  changeStatus: typeof api.updateStoreProdStatus
  deleteGoods: typeof api.delStoreProd
  deleteSpecifications: typeof api.delStoreProdProps
  deleteSpecificationValue: typeof api.delStoreProdPropValue

  /** Whether pictures of goods open in full size. */
  hasPreviews: boolean
  picturesOf: (goods: SellerGoods) => Medium[]
  goodsFacts: (goods: SellerGoods) => Facts
  skuFacts: (sku: SellerSku) => Facts
}

/** Such as "3.5 kg". Empty if the amount is missing or 0. */
export const withUnit = (amount: Amount | null | undefined, unit: string) => (Number(amount) ? `${amount}${unit}` : '')
const percent = (ratio: Amount | null | undefined) => (ratio || ratio === 0 ? `${ratio}%` : '')

export const mallShelf: ConsoleSide = {
  editor: editors.mallEditor,
  searchTarget: 'myStoreProd',
  buttons: mallButtons,
  opensRows: true,
  showsTimes: false,
  closesDialogAtOnce: false,
  listGoods: api.listStoreProds,
  changeStatus: api.updateStoreProdStatus,
  deleteGoods: api.delStoreProd,
  deleteSpecifications: api.delStoreProdProps,
  deleteSpecificationValue: api.delStoreProdPropValue,
  hasPreviews: false,
  picturesOf: ({ imgs }) => readAddresses(imgs),
  goodsFacts: ({ deliveryAddress, price, totalStocks, freightConfig, commissionRatio, liveRatio }) => ({
    发货地址: deliveryAddress,
    商品价格: price,
    商品库存: totalStocks,
    运费: Number(freightConfig) === 2 ? '买家承担' : '商家包邮',
    商品分销佣金: percent(commissionRatio),
    橱窗推广比例: percent(liveRatio),
  }),
  skuFacts: (sku) => ({
    规格名称: sku.skuName,
    规格排序: sku.sort,
    库存量: sku.actualStocks,
    预警: sku.earlyWarningNum,
    商品价格: withUnit(sku.price, ' 元'),
    商品重量: withUnit(sku.weight, ' kg'),
    商品体积: withUnit(sku.volume, ' m³'),
    商品货号: sku.partyCode,
  }),
}

export const warehouseShelf: ConsoleSide = {
  editor: editors.warehouseEditor,
  searchTarget: 'warehouseProdMyStore',
  buttons: warehouseButtons,
  opensRows: false,
  showsTimes: true,
  closesDialogAtOnce: true,
  listGoods: api.listWarehouseStoreProds,
  changeStatus: api.updateWarehouseStoreProdStatus,
  deleteGoods: api.delWarehouseStoreProd,
  deleteSpecifications: api.delWarehouseStoreProdProps,
  deleteSpecificationValue: api.delWarehouseStoreProdPropValue,
  hasPreviews: true,
  picturesOf: ({ content }) => readDescription(content).filter(({ type }) => type === 'image'),
  goodsFacts: ({ price, totalStocks, commissionRatio }) => ({
    商品价格: price,
    商品库存: totalStocks,
    商品分销佣金: withUnit(commissionRatio, '%'),
  }),
  skuFacts: (sku) => ({
    规格名称: sku.skuName,
    库存量: sku.actualStocks,
    预警: sku.earlyWarningNum,
    商品价格: withUnit(sku.price, ' 元'),
    商品重量: withUnit(sku.weight, ' kg'),
    商品体积: withUnit(sku.volume, ' m3'),
  }),
}
