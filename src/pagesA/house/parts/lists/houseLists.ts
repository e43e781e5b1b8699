/** The lists of each kind: where they load from, and what their cards show. */
import {
  listHousePrimaryProperties,
  listHouseRentProperties,
  listHouseSaleProperties,
  listHouseTypeProperties,
  type HouseProperty,
} from '@/api/houseListings'
import type { Amount } from '@/api/values'
import { readJsonList } from '@/core/jsonText'
import type { HouseCardContent } from '../listing/HouseCard.vue'
import { addIlkToRows } from '../listing/ilk'
import { housePropertyTypeName, houseTips, withUnit } from '../listing/texts'

const homes = [1, 2, 3, 4, 5]
const premises = [6, 7, 8, 9, 10, 11]

const withTips = (house: HouseProperty): HouseCardContent => ({ chips: houseTips(house) })

export const withKind = ({ propertyType, facilities }: HouseProperty): HouseCardContent => ({
  kind: housePropertyTypeName(propertyType),
  chips: facilities ?? [],
})

const forSale = ({ facilities, propertiesLayout }: HouseProperty): HouseCardContent => ({
  chips: facilities ?? [],
  note: withUnit(propertiesLayout?.avgPrice, ' 元/m²'),
})

/** A new building shows the sizes of its layouts and the price of the first one. */
function describeNewBuilding({ communityName, propertiesPrimaryLayoutList, propertiesPrimaryPhase }: HouseProperty): HouseCardContent {
  const layouts = (propertiesPrimaryLayoutList ?? []).flatMap((group) => group.propertiesLayoutList?.[0] ?? [])
  const areas = layouts
    .map(({ areaSize }) => Number(areaSize))
    .filter((area) => area > 0)
    .sort((a, b) => a - b)
  const types = readJsonList<Amount>(propertiesPrimaryPhase?.propertyType).map(housePropertyTypeName)
  return {
    title: communityName,
    summary: [areas.length && `${areas[0]} - ${areas.at(-1)}㎡`, types.join('/')].filter(Boolean).join(' | '),
    chips: [propertiesPrimaryPhase?.progress ?? []].flat(),
    price: { amount: `${layouts[0]?.avgPrice ?? ''}`, unit: ' 元/㎡' },
  }
}

export interface HouseListKind {
  load: typeof listHouseRentProperties
  propertyTypes?: number[]
  describe: (house: HouseProperty) => HouseCardContent
  placeholder?: string
}

export const houseLists = {
  rent: { load: (...args) => addIlkToRows('rent', listHouseRentProperties(...args)), propertyTypes: homes, describe: withTips },
  used: { load: (...args) => addIlkToRows('sale', listHouseSaleProperties(...args)), propertyTypes: homes, describe: forSale },
  office: { load: listHouseTypeProperties, propertyTypes: premises, describe: withTips, placeholder: '输入商圈/写字楼/厂房仓库/土地车位' },
  new: { load: listHousePrimaryProperties, describe: describeNewBuilding },
} satisfies Record<string, HouseListKind>
