/** How pages write what they know of a car and its store. */
import type { CarSummary } from '@/api/cars'
import type { UsedCarStore } from '@/api/carStores'
import type { Amount } from '@/api/values'

export const yearOf = (date: string | null | undefined) => (date ?? '').split(/[-/]/)[0]!

/** "3.2万公里" */
export const carMileage = (mileage: Amount | undefined) => (mileage == null ? '' : `${mileage}万公里`)

/** "2021年/3.2万公里/杭州市" */
export const carLine = ({ firstRegist, mileage, registEare }: CarSummary) =>
  [`${yearOf(firstRegist)}年`, carMileage(mileage), registEare].filter(Boolean).join('/')

/** "12.5万" */
export const carPrice = (price: Amount) => `${Number(price) || 0}万`

/** "¥12.50万", as dealers read it. */
export const shelfPrice = (price: Amount | null | undefined) => `¥${Number(price) ? Number(price).toFixed(2) : ''}万`

/** Where a store stands. Region and street may each hold the region already: it is written once. */
export function storePlace({
  areaName = '',
  cityName = '',
  street = '',
}: Partial<Pick<UsedCarStore, 'areaName' | 'cityName' | 'street'>>): string {
  const region = areaName.includes(cityName) ? areaName : cityName + areaName
  if (street.startsWith(region)) return street
  return cityName && street.startsWith(cityName) ? region.replace(cityName, '') + street : region + street
}
