import type { HouseIlk, HouseLayout } from '@/api/houseListings'
import type { HouseRelease } from '@/api/houseReleases'
import type { Platform } from '../../../platform'
import { table, type TableOf } from '../../../records'
import { demoRentals, demoSales } from './demoListings'

export const listingState = { refused: 0, inReview: 1, shown: 2, let: 3, sold: 4, down: 5 } as const

/** A home or premises that somebody has published. */
export interface Listing {
  /** To let and for sale are counted apart: a listing is known by its `ilk` too. */
  id: number
  ilk: HouseIlk
  ownerId: number
  status: 0 | 1 | 2 | 3 | 4 | 5
  /** Whether the operator has let it pass as it is now. */
  hasPassed: boolean
  refuseReason?: string
  /** As the publisher has sent it, with numbers in place of typed texts. */
  release: HouseRelease
  longitude: number
  latitude: number
  /** A demo listing: each town gets one like it. */
  isEverywhere?: boolean
  /** The one like it in another town. */
  isCopy?: boolean
  /** A new building, which is sold by its layouts. */
  project?: { progress: string; propertyTypes: number[]; layouts: HouseLayout[] }
}

const rentals = table<Listing>('houseRentals', demoRentals)
const sales = table<Listing>('houseSales', demoSales)

export const listingsOf: Record<HouseIlk, TableOf<Listing>> = { rent: rentals, sale: sales }

/** A listing of either kind has to be asked for by its kind. */
export const isIlk = (text: string): text is HouseIlk => text === 'rent' || text === 'sale'

export const allListings = (db: Platform['db']) => [...db(rentals).list(), ...db(sales).list()]
