import type { Position } from '@/kit/device/location'
import type { Platform } from '../../platform'
import { table } from '../../records'
import { demoTown, kilometres } from '../localShops/nearby'
import { regionAt } from '../places/map/regionsOnMap'
import { listingsOf, type Listing } from './records/listings'

/** Where the demo listings stand, and those like them. */
const towns = table<Position & { id: number }>('houseTowns', () => [demoTown])

/** Who looks this far from the middle of every town, in kilometres, would find little there. */
const TOWN_REACH = 45

const round = (value: number) => Number(value.toFixed(6))

function likeIn(town: Position, { id: _, ...model }: Listing): Omit<Listing, 'id'> {
  const { province, city, district } = regionAt(town)
  const properties = { ...model.release.properties, areaStr: JSON.stringify([province, city, district]) }
  return {
    ...model,
    isEverywhere: false,
    isCopy: true,
    longitude: round(town.longitude + model.longitude - demoTown.longitude),
    latitude: round(town.latitude + model.latitude - demoTown.latitude),
    release: { ...model.release, properties },
  }
}

/** Wherever somebody looks for a home, there are some: each town with its own. */
export function openTown({ db }: Platform, place: Position) {
  if (db(towns).find((town) => kilometres(town, place) < TOWN_REACH)) return
  const town = { longitude: Number(place.longitude), latitude: Number(place.latitude) }
  db(towns).add(town)
  for (const kind of Object.values(listingsOf))
    for (const model of db(kind).list(({ isEverywhere }) => !!isEverywhere)) db(kind).add(likeIn(town, model))
}
