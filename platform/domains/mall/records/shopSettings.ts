/** What each shop manages itself: its application, ship-from addresses, freight templates and specifications. */
import type { StoreApplicationForm } from '@/api/shops'
import type { StoreDeliveryAddress, StoreTransport, TransportFeeRow } from '@/api/storeFreight'
import type { ProdPropValue } from '@/api/storeGoods'
import type { TableDefinition } from '../../../records'
import { table } from '../../../records'
import { demoPictures } from '../../../demoPictures'
import { products, shops, warehouseProducts, type Product } from './goods'

/** The application for opening a shop. Its id is the shop's. */
export interface ShopApplication {
  id: number
  form: StoreApplicationForm
  /** Why it was refused. */
  reason: string
}

export const shopApplications = table<ShopApplication>('shopApplications', ({ db }) => [
  {
    id: 1,
    reason: '',
    form: {
      businessTypeId: '1',
      storeOwer: '林夏',
      storeOwerCard: '330106199003070028',
      phone: '13800000001',
      licenseLegalIdcardImageId: demoPictures.identityCards[0]!,
      licenseLegalIdcardImage2Id: demoPictures.identityCards[1]!,
      licenseImageId: '',
      businessName: db(shops).need(1, '').businessName,
      storeType: '2',
      businessNature: '1',
      licenseBusinessScope: '10000',
      licenseCAddress: '浙江省杭州市西湖区',
      provinceId: 330000,
      cityId: 330100,
      areaId: 330106,
      regionId: 330106,
      licenseAddress: '文苑路66号',
      bankName: '招商银行',
      bankAccountName: '林夏',
      bankCAccount: '6225880100001234',
      bankAccountPermit: '',
    },
  },
])

/** An address that a shop ships from. One address of each shop is the default. */
export interface ShipFromAddress extends Omit<StoreDeliveryAddress, 'id' | 'storeId' | 'storeName' | 'isEnable' | 'status'> {
  id: number
  shopId: number
  isDefault: boolean
}

export const shipFromAddresses = table<ShipFromAddress>('shipFromAddresses', () => {
  const hangzhou = { shopId: 1, areaCode: '+86', provinceId: 330000, provinceName: '浙江省', cityId: 330100, cityName: '杭州市' }
  return [
    {
      ...hangzhou,
      deliveryCompany: '西湖总仓',
      contactPerson: '林夏',
      contactNumber: '13800000001',
      areaId: 330106,
      areaName: '西湖区',
      address: '文苑路66号',
      isDefault: true,
    },
    {
      ...hangzhou,
      deliveryCompany: '滨江分仓',
      contactPerson: '周小棠',
      contactNumber: '13900000012',
      areaId: 330108,
      areaName: '滨江区',
      address: '江南大道1300号',
      isDefault: false,
    },
    {
      ...hangzhou,
      deliveryCompany: '萧山大件仓',
      contactPerson: '吴一帆',
      contactNumber: '13900000013',
      areaId: 330109,
      areaName: '萧山区',
      address: '建设一路66号',
      isDefault: false,
    },
  ].map((row) => ({ ...row, deliveryAddress: row.provinceName + row.cityName + row.areaName + row.address }))
})

export interface FreightTemplate extends StoreTransport {
  id: number
  shopId: number
}

/** Freight fees as JSON text: first the whole country, then cities with their own fees. */
const feeRows = (...rows: [cityId: number | string, cityName: string, ...fees: [number, number, number, number]][]) =>
  JSON.stringify(
    rows.map(([cityId, cityName, transWeight, transFee, transAddWeight, transAddFee]): TransportFeeRow => ({
      cityId,
      cityName,
      transWeight,
      transFee,
      transAddWeight,
      transAddFee,
    })),
  )

export const freightTemplates = table<FreightTemplate>('freightTemplates', () => {
  const none = JSON.stringify([{ cityId: -1, cityName: '全国', transWeight: '', transFee: '', transAddWeight: '', transAddFee: '' }])
  const shared = {
    shopId: 1,
    transTime: '',
    transMailStatus: 0 as const,
    transMailInfo: none,
    transExpressStatus: 1 as const,
    transEmsStatus: 0 as const,
    transEmsInfo: none,
  }
  return [
    {
      ...shared,
      transName: '小件快递',
      transType: 1,
      freePostage: '99',
      freePostageStatus: 1,
      transExpressInfo: feeRows([-1, '全国', 1, 8, 1, 2], ['540100,650100', '拉萨市,乌鲁木齐市', 1, 20, 1, 10]),
    },
    {
      ...shared,
      transName: '按重量计费',
      transType: 2,
      freePostage: '',
      freePostageStatus: 0,
      transExpressInfo: feeRows([-1, '全国', 1, 10, 1, 4], ['330100', '杭州市', 1, 6, 1, 2]),
    },
    {
      ...shared,
      transName: '大件物流',
      transType: 3,
      freePostage: '',
      freePostageStatus: 0,
      transExpressInfo: feeRows([-1, '全国', 1, 60, 1, 40]),
    },
  ]
})

/** A specification in a shop's catalogue, such as the colour. Goods refer to it and to its values by id. */
export interface ShopSpecification {
  id: number
  shopId: number
  propName: string
  sort: number
  remarkName?: string
  parentCategoryId?: string
  prodCategoryIds?: string
  values: (ProdPropValue & { valueId: number })[]
}

/** Declares a table with the specifications that the goods of these shops use. */
const specificationsOf = (name: string, shelf: TableDefinition<Product>, shopIds: number[]) =>
  table<ShopSpecification>(name, ({ db }) => {
    const found = new Map<number, ShopSpecification>()
    for (const { shopId, skuTree, categoryId } of db(shelf).list(({ shopId }) => shopIds.includes(shopId)))
      for (const { id, name, children } of skuTree) {
        const specification = found.get(Number(id)) ?? {
          id: Number(id),
          shopId,
          propName: name,
          sort: found.size + 1,
          parentCategoryId: String(Math.floor(categoryId / 10000) * 10000),
          prodCategoryIds: `,${categoryId},`,
          values: [],
        }
        found.set(specification.id, specification)
        for (const value of children)
          if (!specification.values.some(({ valueId }) => valueId === value.id))
            specification.values.push({ valueId: Number(value.id), propValue: value.name, pic: '', sort: '' })
      }
    return [...found.values()].sort((a, b) => a.id - b.id)
  })

export const shopSpecifications = specificationsOf('shopSpecifications', products, [1])
export const warehouseSpecifications = specificationsOf('warehouseSpecifications', warehouseProducts, [901, 902])
