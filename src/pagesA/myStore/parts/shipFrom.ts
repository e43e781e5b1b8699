import type { StoreDeliveryAddress } from '@/api/storeFreight'
import type { RegionNode } from '@/api/addresses'
import { deliveryPhoneRules } from '@/components/address/deliveryPhone'
import type { FormRule } from '@/components/form/formCheck'

export type ShipFromForm = Omit<StoreDeliveryAddress, 'id'> & Partial<Pick<StoreDeliveryAddress, 'id'>>

export const newShipFrom = (): ShipFromForm => ({
  storeId: '',
  storeName: '',
  deliveryCompany: '',
  contactPerson: '',
  contactNumber: '',
  areaCode: '+86',
  provinceId: '',
  provinceName: '',
  cityId: '',
  cityName: '',
  areaId: '',
  areaName: '',
  address: '',
  deliveryAddress: '',
  isEnable: 0,
})

export const shipFromRules: readonly FormRule<ShipFromForm>[] = [
  ...deliveryPhoneRules('contactNumber'),
  ['deliveryCompany', '门店名称不能为空'],
  ['contactPerson', '寄件人不能为空'],
  ['areaId', '地区不能为空'],
  ['address', '详细地址不能为空'],
]

/** The first three levels of a chosen region. Clears the street, which belonged to the previous one. */
export const regionOf = ([province, city, area]: readonly RegionNode[]) => ({
  provinceId: province?.id ?? '',
  provinceName: province?.name ?? '',
  cityId: city?.id ?? '',
  cityName: city?.name ?? '',
  areaId: area?.id ?? '',
  areaName: area?.name ?? '',
  streetName: undefined,
})

export const regionTextOf = ({ provinceName, cityName, areaName, streetName }: ShipFromForm) =>
  [provinceName, cityName, areaName, streetName].join('')

export const fullAddressOf = ({ provinceName, cityName, areaName, address }: ShipFromForm) =>
  [provinceName, cityName, areaName, address].join('')
