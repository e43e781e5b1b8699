/** The form of the application for cloud warehouses: its fields, its checks, and the request body. */
import type { RegionNode } from '@/api/addresses'
import type { WarehouseApplication, WarehouseApplyItem } from '@/api/warehouse'
import { toAddressRegion } from '@/components/address/region'
import type { FormRule } from '@/components/form/formCheck'

type Pictures = 'ownership' | 'storeBannerId' | 'images'

export interface WarehouseItemForm extends Omit<WarehouseApplyItem, Pictures>, Record<Pictures, string[]> {
  /** The number of the warehouse in the form. */
  index: number
}

export interface WarehouseForm extends Omit<WarehouseApplication, 'warehouses'> {
  warehouses: WarehouseItemForm[]
}

export const newWarehouseForm = (): WarehouseForm => ({
  mobile: '',
  phoneCode: '+86',
  name: '',
  idNumber: '',
  idCard: '',
  idCard2: '',
  licenseBusinessScope: '',
  licenseBusinessScopeName: '',
  warehouses: [],
})

function regionOf(path: readonly RegionNode[] = []) {
  const { lon: _, lat: __, ...region } = toAddressRegion(path)
  return region
}

/** Continues after the last number, even if others have been deleted. */
export const newWarehouse = (warehouses: readonly WarehouseItemForm[]): WarehouseItemForm => ({
  index: (warehouses.at(-1)?.index ?? 0) + 1,
  businessName: '',
  area: '',
  addressInfo: { ...regionOf(), info: '' },
  longitude: '',
  latitude: '',
  regionSelectIndex: -1,
  ownership: [],
  storeBannerId: [],
  images: [],
})

const regionIdAt = ({ province_id, city_id, area_id }: WarehouseItemForm['addressInfo'], level: number) =>
  [province_id, city_id, area_id][level] || undefined

/** Chooses the region that the warehouse belongs to: 0 is its province, 1 its city, 2 its district. */
export function chooseLevel(item: WarehouseItemForm, level: number) {
  item.regionSelectIndex = level
  item.regionId = regionIdAt(item.addressInfo, level)
}

/** Also replaces the street and the id of the region. */
export function changeRegion(item: WarehouseItemForm, path: readonly RegionNode[]) {
  item.addressInfo = { ...regionOf(path), info: item.addressInfo.info }
  item.regionId = regionIdAt(item.addressInfo, item.regionSelectIndex)
}

/** The required fields of a warehouse, in the order of its card. */
export const toRequiredFields = ({ businessName, area, addressInfo, regionId, ownership, storeBannerId, images }: WarehouseItemForm) => ({
  businessName,
  area,
  region: addressInfo.province_id,
  info: addressInfo.info,
  regionId,
  ownership,
  storeBannerId,
  images,
})
const requiredFields = ['businessName', 'area', 'region', 'info', 'regionId', 'ownership', 'storeBannerId', 'images'] as const
export const warehouseItemRules = requiredFields.map((field) => [field, '请将必填内容填写完整'] as const)

const WRONG_MOBILE = '手机号格式错误'

export const warehouseRules: readonly FormRule<WarehouseForm>[] = [
  ['warehouses', '请添加自云仓内容'],
  ['idCard', '请上传身份证照片'],
  ['idCard2', '请上传身份证照片'],
  ['mobile', WRONG_MOBILE],
  ['mobile', WRONG_MOBILE, (mobile: string) => /^1[34578]\d{9}$/.test(mobile)],
  ['name', '请填写联系人姓名'],
  ['idNumber', '请填写联系人身份证号'],
]

export const toWarehouseApplication = (form: WarehouseForm): WarehouseApplication => ({
  ...form,
  warehouses: form.warehouses.map(({ index: _, ownership, storeBannerId, images, ...item }) => ({
    ...item,
    ownership: ownership.join(','),
    storeBannerId: storeBannerId.join(','),
    images: images.join(','),
  })),
})
