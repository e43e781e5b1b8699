/** Opens the form for editing one of the user's own listings. */
import type { HouseProperty } from '@/api/houseListings'
import { nav } from '@/kit/nav'
import { isHome } from '../../listing/texts'

type OwnListing = Pick<HouseProperty, 'id' | 'ilk' | 'propertyType' | 'publishType' | 'refuseReason'>

export function openListingForm(house: OwnListing) {
  const { id, ilk, publishType, refuseReason } = house
  const query = { ownId: id, ilk, isBusiness: Number(publishType) === 2, refuseReason }
  if (!isHome(house)) {
    const [deal, label] = ilk === 'rent' ? [1, '商铺/写字楼出租'] : [2, '商铺/写字楼出售']
    nav.push('/pagesA/house/add/building/index', { id: deal, label, ...query })
  } else nav.push(ilk === 'rent' ? '/pagesA/house/add/rent/index' : '/pagesA/house/add/sell/usedHouse', query)
}
