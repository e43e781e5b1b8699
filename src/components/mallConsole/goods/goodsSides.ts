/** Mall stores and cloud-warehouse stores look after their goods on twin pages: what these differ in. */
import * as api from '@/api/storeGoods'
import type { SellerGoods, SellerSku } from '@/api/storeGoods'
import type { Amount } from '@/api/values'
import { readAddresses, readDescription, type Medium } from '@/components/goodsEditor/media'
import * as editors from '@/components/goodsEditor/editorSides'
import { mallButtons, warehouseButtons, type ShelfButton } from './shelf'

export type Facts = Record<string, string | number | null | undefined>

export interface ConsoleSide {
  /** What its editor knows, such as where its pages stand. */
  editor: editors.GoodsSide
  /** What the search pages call its goods. */
  searchTarget: string
  buttons: (status: number, isSearch: boolean) => readonly ShelfButton[]
  /** A tap beside the buttons opens the editor. */
  opensRows: boolean
  hasTimes: boolean
  /** A dialog that asks before a change closes with the answer, and not when the server has taken the change. */
  asksBriefly: boolean
  listGoods: typeof api.listStoreProds
  changeStatus: typeof api.updateStoreProdStatus
  deleteGoods: typeof api.delStoreProd
  deleteSpecifications: typeof api.delStoreProdProps
  deleteSpecificationValue: typeof api.delStoreProdPropValue

  /** The pictures of goods open in full size. */
  hasPreviews: boolean
  picturesOf: (goods: SellerGoods) => Medium[]
  goodsFacts: (goods: SellerGoods) => Facts
  skuFacts: (sku: SellerSku) => Facts
}

/** "3.5 kg"; nothing for what is empty or 0. */
export const measure = (amount: Amount | null | undefined, unit: string) => (Number(amount) ? `${amount}${unit}` : '')
const percent = (ratio: Amount | null | undefined) => (ratio || ratio === 0 ? `${ratio}%` : '')

export const mallShelf: ConsoleSide = {
  editor: editors.mallEditor,
  searchTarget: 'myStoreProd',
  buttons: mallButtons,
  opensRows: true,
  hasTimes: false,
  asksBriefly: false,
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
    商品价格: measure(sku.price, ' 元'),
    商品重量: measure(sku.weight, ' kg'),
    商品体积: measure(sku.volume, ' m³'),
    商品货号: sku.partyCode,
  }),
}

export const warehouseShelf: ConsoleSide = {
  editor: editors.warehouseEditor,
  searchTarget: 'warehouseProdMyStore',
  buttons: warehouseButtons,
  opensRows: false,
  hasTimes: true,
  asksBriefly: true,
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
    商品分销佣金: measure(commissionRatio, '%'),
  }),
  skuFacts: (sku) => ({
    规格名称: sku.skuName,
    库存量: sku.actualStocks,
    预警: sku.earlyWarningNum,
    商品价格: measure(sku.price, ' 元'),
    商品重量: measure(sku.weight, ' kg'),
    商品体积: measure(sku.volume, ' m3'),
  }),
}
