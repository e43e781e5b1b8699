/** Texts about homes for sale. */
import type { HouseProperty } from '@/api/houseListings'
import { formatHouseLayout, houseDecorationName, housePropertyTypeName, withUnit } from '../listing/texts'
import type { Fact } from './FactRows.vue'

export function saleFacts({ propertiesLayout = {} }: HouseProperty) {
  const { avgPrice, areaSize } = propertiesLayout
  return {
    单价: withUnit(avgPrice, '元/m²'),
    房型: formatHouseLayout(propertiesLayout),
    建筑面积: withUnit(areaSize, 'm²'),
  }
}

export function saleRows(house: HouseProperty): Fact[][] {
  const { ownerType, propertyType, floor, totalFloor, propertiesSale = {}, propertiesLayout, decoration, propertyStatus } = house
  const { ownershipTerm, schoolDistrictQuota, fiveYearsOnly } = propertiesSale
  const floors = [withUnit(floor, '层'), Number(totalFloor) && `（共${totalFloor}层）`].filter(Boolean).join('')
  return [
    [['权属', ownerType], ['类型', housePropertyTypeName(propertyType)]],
    [['楼层', floors], ['年代', ownershipTerm === undefined ? '' : `${ownershipTerm}年`]],
    [['朝向', propertiesLayout?.orientation || '南'], ['学区名额', schoolDistrictQuota]],
    [['装修', houseDecorationName(decoration)], ['房源状态', propertyStatus]],
    [['满五唯一', Number(fiveYearsOnly) === 1 ? '满足' : '不满足']],
  ] // prettier-ignore
}
