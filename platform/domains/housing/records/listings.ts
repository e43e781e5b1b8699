import type { HouseIlk, HouseLayout } from '@/api/houseListings'
import type { HouseRelease } from '@/api/houseReleases'
import type { Platform } from '../../../platform'
import { table, type TableDefinition } from '../../../records'
import { demoRentals, demoSales } from './demoListings'

export const listingState = { refused: 0, inReview: 1, shown: 2, rented: 3, sold: 4, takenDown: 5 } as const

/** A home or commercial property that a user has published. */
export interface Listing {
  /** Unique only together with `ilk`: rentals and sales are numbered separately. */
  id: number
  ilk: HouseIlk
  ownerId: number
  status: 0 | 1 | 2 | 3 | 4 | 5
  /** Whether the current version has passed the review. */
  hasPassed: boolean
  refuseReason?: string
  /** What the publisher submitted. Numbers that were sent as text are converted. */
  release: HouseRelease
  longitude: number
  latitude: number
  /** A demo listing that is copied to every town where users search. */
  isTemplate?: boolean
  /** A copy of a demo listing in another town. */
  isCopy?: boolean
  /** Set for a new building, which is sold by its layouts. */
  project?: { progress: string; propertyTypes: number[]; layouts: HouseLayout[] }
}

const rentals = table<Listing>('houseRentals', demoRentals)
const sales = table<Listing>('houseSales', demoSales)

export const listingsOf: Record<HouseIlk, TableDefinition<Listing>> = { rent: rentals, sale: sales }

export const isIlk = (text: string): text is HouseIlk => text === 'rent' || text === 'sale'

export const allListings = (db: Platform['db']) => [...db(rentals).list(), ...db(sales).list()]
