/** The ticked cities in the sheet for a fee row. Ticking a province ticks all of its cities. */
import type { ProvinceWithCities } from '@/api/storeFreight'

export interface TickedProvince extends ProvinceWithCities {
  /** Ids of the ticked cities. */
  chooseList: number[]
  isSelectAll: boolean
  /** Whether its cities are shown. */
  showMore: boolean
}

export interface LetterGroup {
  sortCode: string
  address: TickedProvince[]
}

export const groupProvinces = (provinces: readonly ProvinceWithCities[]): LetterGroup[] =>
  [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'].map((sortCode) => ({
    sortCode,
    address: provinces
      .filter((province) => province.sortCode === sortCode)
      .map((province) => ({
        ...province,
        sysAddressList: province.sysAddressList ?? [],
        chooseList: [],
        isSelectAll: false,
        showMore: false,
      })),
  }))

export function toggleProvince(province: TickedProvince) {
  province.isSelectAll = !province.isSelectAll
  province.chooseList = province.isSelectAll ? province.sysAddressList.map(({ id }) => id) : []
}

export function toggleCity(province: TickedProvince, cityId: number) {
  const { chooseList, sysAddressList } = province
  province.chooseList = chooseList.includes(cityId)
    ? chooseList.filter((id) => id !== cityId)
    : [...chooseList, cityId].sort((a, b) => Number(a) - Number(b))
  province.isSelectAll = province.chooseList.length === sysAddressList.length
}

/** The ids of the ticked cities, and their names in the same order. */
export interface CitySelection {
  chooseList: number[]
  chooseListName: string[]
}

export function selectionOf(groups: readonly LetterGroup[]): CitySelection {
  const provinces = groups.flatMap(({ address }) => address)
  const names = new Map(provinces.flatMap(({ sysAddressList }) => sysAddressList.map(({ id, name }) => [id, name])))
  const chooseList = provinces.flatMap((province) => province.chooseList)
  return { chooseList, chooseListName: chooseList.map((id) => names.get(id)!) }
}
