import type { HouseProperty } from '@/api/houseListings'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'
import { isHome } from './texts'

/** The details page for a listing. Undefined if it has none, for example without a property type. */
function detailOf(house: HouseProperty): [page: string, query: { id: HouseProperty['id']; type?: string }] | undefined {
  const { id, ilk, propertyType } = house
  if (!propertyType || (ilk !== 'rent' && ilk !== 'sale')) return undefined
  if (!isHome(house)) return ['/pagesA/house/categoryPage/office/detail', { id, type: ilk }]
  return ilk === 'rent' ? ['/pagesA/house/categoryPage/rent/detail', { id }] : ['/pagesA/house/categoryPage/used/detail', { id, type: ilk }]
}

export function openHousePropertyDetail(house: HouseProperty) {
  if (Number(house.primary) === 1) return toast('新房页面开发中...')
  const detail = detailOf(house)
  if (detail) nav.push(...detail)
}
