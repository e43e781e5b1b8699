import type { AddressForm, AddressRegion, RegionNode, UserAddress } from '@/api/addresses'
import { readJsonText } from '@/core/jsonText'
import { nav } from '@/kit/nav'

/** The names of a chosen path as one text. */
export const regionText = (path: readonly Pick<RegionNode, 'name'>[]) => path.map(({ name }) => name).join('')

/** The chosen path as the server stores it; levels that were not chosen are empty. */
export function toAddressRegion([province, city, area, street]: readonly RegionNode[] = []): AddressRegion {
  return {
    lon: '',
    lat: '',
    province_id: province?.id ?? '',
    province_name: province?.name ?? '',
    city_id: city?.id ?? '',
    city_name: city?.name ?? '',
    area_id: area?.id ?? '',
    area_name: area?.name ?? '',
    street_id: street?.id ?? '',
    street_name: street?.name ?? '',
  }
}

/** An address with its region parsed from JSON. */
export type ParsedAddress = Omit<UserAddress, 'address'> & { address: AddressRegion }

/** Parses the region of an address from its JSON text. Damaged text gives an empty region. */
export const readRegion = (text: string | null | undefined): AddressRegion => ({
  ...toAddressRegion(),
  ...readJsonText<AddressRegion>(text),
})

export const readAddress = (address: UserAddress): ParsedAddress => ({ ...address, address: readRegion(address.address) })

/** Province, city, district and street as one text. */
export const addressRegionText = ({ province_name, city_name, area_name, street_name }: Partial<AddressRegion>) =>
  [province_name, city_name, area_name, street_name].join('')

export const isDefaultAddress = ({ status }: Pick<UserAddress, 'status'>) => Number(status) === 1

/** The address used unless the user chooses another: the default one, or else the first. */
export const defaultOrFirstAddress = <Address extends Pick<UserAddress, 'status'>>(book: readonly Address[]) =>
  book.find(isDefaultAddress) ?? book[0]

/** The tag of an address. Older records store the word "null" when there is none. */
export const tagOf = ({ title }: Pick<UserAddress, 'title'>) => (title && title !== 'null' ? title : '')

/** The address in the form that the server expects when it is saved. */
export const toAddressForm = (row: ParsedAddress): AddressForm => ({
  id: row.id,
  consignee: row.consignee,
  phone: row.phone,
  areaCode: row.areaCode || '+86',
  title: tagOf(row),
  status: isDefaultAddress(row) ? '1' : '0',
  info: row.info,
  address: row.address,
})

export const openAddressEditor = (row: ParsedAddress, fromPage?: string) =>
  nav.push('/pagesA/mine/editorAddress', { ...toAddressForm(row), address: JSON.stringify(row.address), fromPage })
