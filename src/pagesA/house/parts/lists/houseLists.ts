/** The lists of one kind each: where they come from, and what their cards show. */
import {
  listHousePrimaryProperties,
  listHouseRentProperties,
  listHouseSaleProperties,
  listHouseTypeProperties,
  type HouseProperty,
} from '@/api/houseListings'
import type { Amount } from '@/api/values'
import { readJsonList } from '@/core/jsonText'
import type { HouseLook } from '../listing/HouseCard.vue'
import { allOf } from '../listing/ilk'
import { housePropertyTypeName, houseTips, measured } from '../listing/texts'

const homes = [1, 2, 3, 4, 5]
const premises = [6, 7, 8, 9, 10, 11]

const withTips = (house: HouseProperty): HouseLook => ({ chips: houseTips(house) })

export const withKind = ({ propertyType, facilities }: HouseProperty): HouseLook => ({
  kind: housePropertyTypeName(propertyType),
  chips: facilities ?? [],
})

const forSale = ({ facilities, propertiesLayout }: HouseProperty): HouseLook => ({
  chips: facilities ?? [],
  note: measured(propertiesLayout?.avgPrice, ' 元/m²'),
})

/** A new building shows the sizes of its layouts, and what the first of them costs. */
function newBuildingLook({ communityName, propertiesPrimaryLayoutList, propertiesPrimaryPhase }: HouseProperty): HouseLook {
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
  /** The types of property that it asks for. */
  propertyTypes?: number[]
  look: (house: HouseProperty) => HouseLook
  placeholder?: string
}

export const houseLists = {
  rent: { load: (...question) => allOf('rent', listHouseRentProperties(...question)), propertyTypes: homes, look: withTips },
  used: { load: (...question) => allOf('sale', listHouseSaleProperties(...question)), propertyTypes: homes, look: forSale },
  office: { load: listHouseTypeProperties, propertyTypes: premises, look: withTips, placeholder: '输入商圈/写字楼/厂房仓库/土地车位' },
  new: { load: listHousePrimaryProperties, look: newBuildingLook },
} satisfies Record<string, HouseListKind>
