import type { HouseListingKey } from '@/api/houseListings'
import type { Platform } from '../../platform'
import { ok, refuse, rows } from '../../replies'
import type { Call } from '../../routes'
import { kilometres, readPlace, readKeywords } from '../localShops/nearby'
import { allListings, isIlk, listingsOf, listingState, type Listing } from './records/listings'
import { toProperty, toRow } from './shownListing'
import { ensureTown } from './towns'

const propertyTypes = '普通住宅 公寓 别墅 平房 商住楼 商铺 写字楼 厂房 仓库 车位 土地'.split(' ')
const LAST_HOME_TYPE = 5

/** The text that a keyword search looks through. */
function searchTextOf({ ilk, release, project }: Listing): string {
  const { properties, propertiesLayoutList: [layout] = [] } = release
  const { title, communityName, address, describe, houseTipList, areaStr, propertiesRent } = properties
  const room = Number(layout?.room) || 0
  // People use these words for homes, not for shops or offices.
  const isHome = Number(properties.propertyType) <= LAST_HOME_TYPE
  const rent = ['出租', ...(isHome ? ['租房', propertiesRent?.rentalType === 2 ? '合租' : '整租'] : [])]
  return [
    title, communityName, address, describe, ...houseTipList, areaStr, propertyTypes[Number(properties.propertyType) - 1],
    ...(room ? [`${room}室`, `${'一二三四五六七八九'[room - 1]}居`, room === 2 ? '两居' : ''] : []),
    ...(ilk === 'rent' ? rent : ['出售', ...(isHome ? ['买房', project ? '新房' : '二手房'] : [])]),
  ].join(' ') // prettier-ignore
}

const MAX_RADIUS = 50

/** The radius in km. Requests send "50000" (metres) or "5km". */
function readRadius({ text }: Call): number {
  const [, size, unit] = text('dis').match(/^(\d+(?:\.\d+)?)(km)?$/i) ?? []
  return size ? Number(size) / (unit ? 1 : 1000) : MAX_RADIUS
}

/** The listings that match a request, in the requested order, otherwise the nearest first. */
function findListings(listings: Listing[], call: Call): Listing[] {
  const place = readPlace(call)
  const keywords = readKeywords(call)
  const types = call.list('propertyTypes').map(Number)
  // A keyword such as a community's name can mean a place far away, so it lifts the limit.
  const radius = keywords.hasKeywords && !call.text('dis') ? Infinity : readRadius(call)
  const found = listings
    .filter(({ release }) => !types.length || types.includes(Number(release.properties.propertyType)))
    .filter((listing) => keywords.matches(searchTextOf(listing)))
    .map((listing) => ({
      listing,
      km: place ? kilometres(listing, place) : 0,
      price: Number(listing.release.properties.price),
    }))
    // Demo listings only show nearby, because every town has its own copies.
    .filter(({ km, listing }) => km <= (listing.isTemplate || listing.isCopy ? Math.min(radius, MAX_RADIUS) : radius))
    .filter(({ listing }) => place || !listing.isCopy)
  const direction = { asc: 1, desc: -1 }[call.text('priceSort')] ?? 0
  return found.sort((a, b) => direction * (a.price - b.price) || a.km - b.km).map(({ listing }) => listing)
}

/** By `recommendType`: nearby, in the same community, at a similar price. */
const isSimilar: Record<number, (a: Listing, b: Listing) => boolean> = {
  1: () => true,
  2: (a, b) => a.release.properties.communityName === b.release.properties.communityName,
  3: (a, b) => Math.abs(Number(a.release.properties.price) / Number(b.release.properties.price) - 1) <= 0.25,
}

/** Finds a listing by id and kind. Some requests call the kind `type`. */
export function needListing({ db }: Platform, { text }: Pick<Call, 'text'>, field: 'type' | 'ilk', owner: Partial<Listing> = {}): Listing {
  const ilk = text(field)
  if (!isIlk(ilk)) throw refuse('房源不存在')
  return db(listingsOf[ilk]).need(text('id'), '房源不存在', owner)
}

const isSameListing = (a: HouseListingKey, b: HouseListingKey) => a.id === b.id && a.ilk === b.ilk

/** Lists, search, details and recommendations of listings. */
export function serveHouseBrowsing(platform: Platform) {
  const { api, db } = platform
  const { shown } = listingState
  const show = (listing: Listing) => toRow(db, listing)
  const listShown = () => allListings(db).filter(({ status }) => status === shown)

  function searchListings(belongs: (listing: Listing) => boolean, call: Call) {
    const place = readPlace(call)
    if (place) ensureTown(platform, place)
    return rows(findListings(listShown().filter(belongs), call), call, show)
  }

  api.post('/house/homeProperties/:pageNum/:pageSize', 'anyone', (call) => searchListings(() => true, call))

  const lists: Record<string, (listing: Listing) => boolean> = {
    rentProperties: ({ ilk, release }) => ilk === 'rent' && Number(release.properties.propertyType) <= LAST_HOME_TYPE,
    saleProperties: ({ ilk, release, project }) => ilk === 'sale' && !project && Number(release.properties.propertyType) <= LAST_HOME_TYPE,
    typeProperties: ({ project }) => !project,
    primaryProperties: ({ project }) => !!project,
  }
  for (const [name, belongs] of Object.entries(lists))
    api.post(`/house/${name}/:pageNum/:pageSize`, 'house', (call) => searchListings(belongs, call))

  api.post('/house/properties/detailInfo', 'house', (call) => {
    const listing = needListing(platform, call, 'type')
    // Publishers can open their own listings in every state.
    if (listing.status !== shown && listing.ownerId !== call.user.id) throw refuse('该房源已下架')
    const { longitude, latitude } = listing
    return ok({ ...toProperty(db, listing), longitude, latitude })
  })

  api.post('/house/recommendProperties/:pageNum/:pageSize', 'house', (call) => {
    const listing = needListing(platform, call, 'type')
    const types = call.list('propertyTypes').map(Number)
    const fitting = listShown()
      .filter((other) => other.ilk === listing.ilk && !other.project && !isSameListing(other, listing))
      .filter(({ release }) => !types.length || types.includes(Number(release.properties.propertyType)))
      .filter((other) => (isSimilar[call.number('recommendType')] ?? isSimilar[1]!)(other, listing))
      .sort((a, b) => kilometres(a, listing) - kilometres(b, listing))
    return rows(fitting, call, show)
  })
}
