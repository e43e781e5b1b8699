import type { Position } from '@/kit/device/location'
import type { Platform } from '../../platform'
import { table } from '../../records'
import { demoTown, kilometres } from '../localShops/nearby'
import { regionAt } from '../places/map/regionsOnMap'
import { listingsOf, type Listing } from './records/listings'

/** Centres of the towns that have demo listings. */
const towns = table<Position & { id: number }>('houseTowns', () => [demoTown])

/** In km. A search farther than this from every centre opens a new town. */
const TOWN_RADIUS = 45

const round = (value: number) => Number(value.toFixed(6))

function copyToTown(town: Position, { id: _, ...model }: Listing): Omit<Listing, 'id'> {
  const { province, city, district } = regionAt(town)
  const properties = { ...model.release.properties, areaStr: JSON.stringify([province, city, district]) }
  return {
    ...model,
    isTemplate: false,
    isCopy: true,
    longitude: round(town.longitude + model.longitude - demoTown.longitude),
    latitude: round(town.latitude + model.latitude - demoTown.latitude),
    release: { ...model.release, properties },
  }
}

/** Copies the demo listings to the place of a search, unless a town with listings is near. */
export function ensureTown({ db }: Platform, place: Position) {
  if (db(towns).find((town) => kilometres(town, place) < TOWN_RADIUS)) return
  const town = { longitude: Number(place.longitude), latitude: Number(place.latitude) }
  db(towns).add(town)
  for (const kind of Object.values(listingsOf))
    for (const model of db(kind).list(({ isTemplate }) => !!isTemplate)) db(kind).add(copyToTown(town, model))
}
