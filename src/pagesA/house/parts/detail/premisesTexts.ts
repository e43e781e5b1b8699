/** Texts about commercial premises. */
import type { HouseProperty } from '@/api/houseListings'
import { divideDecimal } from '@/core/money'
import {
  formatHouseLeaseTerms,
  formatHouseShopDimensions,
  formatHouseUtilityPrices,
  houseDailyRentPerSquareMetre,
  houseDecorationLabel,
  houseSubTypeLabel,
  withUnit,
} from '../listing/texts'
import type { Fact } from './FactRows.vue'

const isToLet = ({ ilk }: HouseProperty) => ilk === 'rent'

/** "(押1付3)" */
export const paymentTerms = ({ propertiesRent }: HouseProperty) =>
  `(押${Number(propertiesRent?.depositMonth) || 1}付${Number(propertiesRent?.payMonth) || 1})`

function unitPrice(house: HouseProperty): string {
  if (isToLet(house)) return `${houseDailyRentPerSquareMetre(house)}元/m²/天`
  return `${Math.round(divideDecimal(house.price, house.propertiesExt?.areaSize))}元/m²`
}

export function premisesFacts(house: HouseProperty) {
  const area = Number(house.propertiesExt?.areaSize)
  return { 单价: area > 0 && unitPrice(house), 建筑面积: area > 0 && `${area}m²`, 类型: houseSubTypeLabel(house) }
}

const payment = ({ propertiesRent }: HouseProperty): Fact => [
  '支付',
  `押${propertiesRent?.depositMonth ?? ''}付${propertiesRent?.payMonth ?? ''}`,
]
const lease = (house: HouseProperty): Fact => ['租期', formatHouseLeaseTerms(house)]
const hasDimensions = ({ propertiesExt: { frontage, floorHeight, depth } = {} }: HouseProperty) =>
  [frontage, floorHeight, depth].some(Number)

const shopRows = (house: HouseProperty): Fact[][] => [
  [['楼层', house.floor], ...(isToLet(house) ? [payment(house)] : [])],
  ...(Number(house.transferFee) > 0 ? [[['转让费', `${house.transferFee}元`] satisfies Fact]] : []),
  ...(isToLet(house) ? [[lease(house)], [['费用', formatHouseUtilityPrices(house)] satisfies Fact]] : []),
  ...(hasDimensions(house) ? [[['规格', formatHouseShopDimensions(house)] satisfies Fact]] : []),
]

function officeRows(house: HouseProperty): Fact[][] {
  const { floor, totalFloor, decoration, propertiesExt: { efficiencyRate, register, split, isIncludePropertyFee } = {} } = house
  const fee: Fact[] = Number(isIncludePropertyFee) ? [['物业费', Number(isIncludePropertyFee) === 1 ? '含有' : '不含有']] : []
  return [
    [
      ['楼层', [Number(floor), Number(totalFloor) && `(总楼层${totalFloor})`].filter(Boolean).join('')],
      ['装修', houseDecorationLabel(decoration)],
    ],
    [['得房率', withUnit(efficiencyRate, '%')]],
    [
      ['注册', Number(register) === 1 ? '可注册' : '不可注册'],
      ['分割', Number(split) === 1 ? '可分割' : '不可分割'],
    ],
    ...(isToLet(house) ? [[payment(house), ...fee], [lease(house)]] : []),
  ]
}

/** Only shops and offices have such rows. For other premises, the head of the page already shows everything. */
export function premisesRows(house: HouseProperty): Fact[][] {
  const rows = { 6: shopRows, 7: officeRows }[Number(house.propertyType)]
  return rows?.(house) ?? []
}
