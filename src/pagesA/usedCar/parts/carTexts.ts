/** Texts about a car and its store. */
import type { CarSummary } from '@/api/cars'
import type { UsedCarStore } from '@/api/carStores'
import type { Amount } from '@/api/values'

export const yearOf = (date: string | null | undefined) => (date ?? '').split(/[-/]/)[0]!

/** "3.2万公里" */
export const carMileage = (mileage: Amount | undefined) => (mileage == null ? '' : `${mileage}万公里`)

/** "2021年/3.2万公里/杭州市" */
export const carSubtitle = ({ firstRegist, mileage, registEare }: CarSummary) =>
  [`${yearOf(firstRegist)}年`, carMileage(mileage), registEare].filter(Boolean).join('/')

/** "12.5万" */
export const carPrice = (price: Amount) => `${Number(price) || 0}万`

/** "¥12.50万", as shown to dealers. */
export const listingPrice = (price: Amount | null | undefined) => `¥${Number(price) ? Number(price).toFixed(2) : ''}万`

/** Address of a store. `areaName` and `street` may repeat the city or region, which then appears only once. */
export function storeAddress({
  areaName = '',
  cityName = '',
  street = '',
}: Partial<Pick<UsedCarStore, 'areaName' | 'cityName' | 'street'>>): string {
  const region = areaName.includes(cityName) ? areaName : cityName + areaName
  if (street.startsWith(region)) return street
  return cityName && street.startsWith(cityName) ? region.replace(cityName, '') + street : region + street
}
