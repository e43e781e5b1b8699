import type { HouseProperty, ListingTagGroup } from '@/api/houseListings'
import type { Platform } from '../../platform'
import type { Listing } from './records/listings'
import { publisherOf } from './records/people'

const CHIPS = 4

/** The first facilities of a listing, taken from each group in turn. */
function chipsOf(facilities = '[]'): string[] {
  const groups = (JSON.parse(facilities) as ListingTagGroup[]).map(({ list }) => list.filter(({ select }) => select))
  const ranked = groups.flatMap((list) => list.map(({ name }, rank) => ({ name, rank })))
  return ranked
    .sort((a, b) => a.rank - b.rank)
    .slice(0, CHIPS)
    .map(({ name }) => name)
}

/** Yuan per square metre. */
const perSquareMetre = (price = 0, areaSize = 0) => (areaSize ? Math.round(price / areaSize) : 0)

/** The app reads pictures and tags as JSON text. */
const asTexts = (lists: Partial<Record<string, string[]>>) =>
  Object.fromEntries(Object.entries(lists).flatMap(([name, list]) => (list ? [[name, JSON.stringify(list)]] : [])))

/** A listing as others see it: without the owner's documents, the exact door, and fields that only the form needs. */
export function toProperty(db: Platform['db'], { id, ilk, ownerId, status, release, project }: Listing): HouseProperty {
  const { properties, propertiesLayoutList: [layout] = [] } = release
  const { title, communityName, address, sitePlan, propertyType, floor, totalFloor, isTopFloor, price, transferFee, managementFee } =
    properties
  const { propertyStatus, ownerType, decoration, describe, viewHouseTimeText, moveInDate, publishType } = properties
  const { houseTipList, houseImgList, houseDetailImgList, exteriorImgList, propertiesRent, propertiesSale, propertiesExt } = properties
  const plans = [layout?.layoutImage ?? []].flat()
  return {
    id, ilk, status, publishType, title, communityName, address, sitePlan, propertyType, floor, totalFloor, isTopFloor, price, transferFee,
    managementFee, propertyStatus, ownerType, decoration, describe, viewHouseTimeText, moveInDate, propertiesRent, propertiesSale, propertiesExt,
    ...asTexts({ houseTipList, houseImgList, houseDetailImgList, exteriorImgList }),
    primary: project ? 1 : 0,
    facilities: chipsOf((propertiesRent ?? propertiesSale)?.facilities),
    qmUser: publisherOf(db, ownerId, Number(publishType) === 2),
    ...(layout && {
      propertiesLayout: {
        ...layout,
        layoutImage: JSON.stringify(plans),
        avgPrice: perSquareMetre(Number(price), Number(layout.areaSize)),
      },
    }),
    ...(project && {
      propertiesPrimaryPhase: { propertyType: JSON.stringify(project.propertyTypes), progress: project.progress },
      propertiesPrimaryLayoutList: project.layouts.map((shape) => ({
        propertiesLayoutList: [{ ...shape, layoutImage: JSON.stringify([shape.layoutImage]) }],
      })),
    }),
  } // prettier-ignore
}

/** A listing as a list row. Phone numbers are left out, so that nobody can collect them from the lists. */
export function toRow(db: Platform['db'], listing: Listing): HouseProperty {
  const { qmUser, ...house } = toProperty(db, listing)
  const { phone: _, ...publisher } = qmUser!
  return { ...house, qmUser: publisher }
}
