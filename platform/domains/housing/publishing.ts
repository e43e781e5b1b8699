/*
 * Lets publishers submit, edit and manage their own house listings. A submitted form goes through
 * `readRelease`, which keeps only known fields that can be read as their type. `submit` then
 * settles the property type and the kind of publisher, `check` refuses impossible values, and the
 * stored listing enters `review`. There a timer later moves it to shown or refused, unless its
 * release or status has changed meanwhile. The actions on own listings move between the same
 * states, so `status` and `hasPassed` tie the timer, the edits and the actions together.
 */
import type { HouseIlk, HousePremises, HouseRentTerms, HouseSaleTerms } from '@/api/houseListings'
import type { HouseRelease, OwnHouse, ReleasedHouse, ReleasedHouseLayout } from '@/api/houseReleases'
import type { Platform } from '../../platform'
import { ok, refuse, rows } from '../../replies'
import type { Call } from '../../routes'
import { locateAddress } from '../places/map/regionsOnMap'
import { needListing } from './browse'
import { listingsOf, listingState, type Listing } from './records/listings'
import { certificationOf } from './records/people'
import { toRow } from './shownListing'

/** How long the simulated review takes. It refuses texts that contain "拒绝". */
const REVIEW_DELAY = 6_000
const REASON = '房源信息与证件不符，请核对后重新提交'

const { refused, inReview, shown, takenDown } = listingState

type Fields = Record<string, unknown>
type Reader = (value: unknown) => unknown

const isFields = (value: unknown): value is Fields => typeof value === 'object' && value !== null && !Array.isArray(value)
/**
 * Text that is empty after trimming becomes `undefined`, so that `readFields` leaves it out.
 * `toNumber` builds on this: without it an empty input would count as 0, because `Number('')` is
 * 0. A real 0 survives as the text "0".
 */
const toText: Reader = (value) => (typeof value === 'string' || typeof value === 'number' ? String(value).trim() || undefined : undefined)
/** Typed numbers arrive as strings. */
const toNumber: Reader = (value) => {
  const text = toText(value)
  return text !== undefined && Number.isFinite(Number(text)) ? Number(text) : undefined
}
const toTexts: Reader = (value) => (Array.isArray(value) ? value.map(toText).filter(Boolean) : undefined)
const toPlans: Reader = (value) => (Array.isArray(value) ? toTexts(value) : toText(value))
/** Accepts only the JSON text of a list. */
const toListText: Reader = (value) => {
  // Returns the text itself, not the parsed list. A missing value turns into the text "undefined",
  // which fails to parse, so it is left out just like a broken one.
  try {
    return Array.isArray(JSON.parse(String(value))) ? String(value) : undefined
  } catch {
    return undefined
  }
}

/** Reads the named fields, each as its own type. Missing, empty and invalid values are left out. */
function readFields<Form>(
  fields: unknown,
  readers: { [kind in 'numbers' | 'texts']?: string } & { others?: Record<string, Reader> },
): Form {
  const named = (names = '', reader: Reader) => names.split(/\s+/).map((name) => [name, reader] as const)
  const all = [...named(readers.numbers, toNumber), ...named(readers.texts, toText), ...Object.entries(readers.others ?? {})]
  const values = all.map(([name, reader]) => [name, reader(isFields(fields) ? fields[name] : undefined)] as const)
  return Object.fromEntries(values.filter(([, value]) => value !== undefined)) as Form
}

const facilitiesReader = { others: { facilities: toListText } }

function readRelease(body: unknown): HouseRelease {
  const { properties, propertiesLayoutList } = isFields(body) ? body : {}
  if (!isFields(properties)) throw refuse('请填写房源信息')
  const { propertiesRent, propertiesSale, propertiesExt } = properties
  // Only the fields named here get through. A `status`, `agentRate` or `id` sent by the client is
  // dropped, and a new field of the form has no effect until it is added to one of these lists.
  const house = readFields<ReleasedHouse>(properties, {
    numbers: 'propertyType floor totalFloor price transferFee managementFee decoration publishType',
    texts: `title communityName sitePlan address propertyStatus ownerType describe viewHouseTimeText buildingNumber moveInDate ownerName
      ownerIdFrontImg ownerIdBackImg hukoubookletImg passportImg houseBookIndexPageImg houseBookInfoPageImg otherInfoImg`,
    others: {
      area: toListText,
      areaStr: toListText,
      viewHouseTimeTemplate: toListText,
      houseTipList: toTexts,
      houseImgList: toTexts,
      houseDetailImgList: toTexts,
      exteriorImgList: toTexts,
    },
  })
  // `isTopFloor` asks for a floor first, because two missing numbers would also be equal. Floor 6
  // of 6 gives 1, floor 5 of 6 gives 0. Terms sent as `null` become an empty object, while absent
  // ones add no key at all.
  return {
    properties: {
      ...house,
      houseTipList: house.houseTipList ?? [],
      primary: 0,
      status: 1,
      agentRate: 0,
      isTopFloor: house.floor && house.floor === house.totalFloor ? 1 : 0,
      ...(propertiesRent !== undefined && {
        propertiesRent: readFields<HouseRentTerms>(propertiesRent, {
          numbers: 'rentalType depositMonth payMonth deposit paymentCycle leaseTerm rentFreePeriod waterBill electricityBill',
          ...facilitiesReader,
        }),
      }),
      ...(propertiesSale !== undefined && {
        propertiesSale: readFields<HouseSaleTerms>(propertiesSale, {
          numbers: 'ownershipTerm fiveYearsOnly completed origin',
          texts: 'schoolDistrictQuota',
          ...facilitiesReader,
        }),
      }),
      ...(propertiesExt !== undefined && {
        propertiesExt: readFields<HousePremises>(propertiesExt, {
          numbers: `areaSize storeType officeType warehouseType parkingType landType frontage floorHeight depth split register
            isIncludePropertyFee efficiencyRate`,
        }),
      }),
    },
    ...(Array.isArray(propertiesLayoutList) && {
      propertiesLayoutList: propertiesLayoutList.map((layout) =>
        readFields<ReleasedHouseLayout>(layout, {
          numbers: 'room living bath areaSize price',
          texts: 'orientation',
          others: { layoutImage: toPlans },
        }),
      ),
    }),
  }
}

/** The limit of the app's text fields, in characters. */
const MAX_TEXT_LENGTH = 30

/** Refuses a listing with missing or impossible values. */
function check({ properties, propertiesLayoutList }: HouseRelease) {
  const { title, communityName, price, areaStr, area, sitePlan, propertiesExt } = properties
  // The first layout gives the area, or else `propertiesExt`. With neither, this is NaN, which
  // `!(areaSize > 0)` catches together with 0 and negative numbers; `areaSize <= 0` would let it
  // pass. The floor test works the other way: a missing number makes the comparison false, so the
  // listing is accepted.
  const areaSize = Number(propertiesLayoutList?.[0]?.areaSize ?? propertiesExt?.areaSize)
  const checks: [isFault: boolean, text: string][] = [
    [!title, '请输入房源标题'],
    [`${title}`.length > MAX_TEXT_LENGTH, '房源标题不得超过30个字符'],
    [!area || !areaStr, '请选择所在城区'],
    [!communityName, '请输入房源地址'],
    [!!propertiesLayoutList && `${communityName}`.length > MAX_TEXT_LENGTH, '小区名称不得超过30个字符'],
    [!(areaSize > 0), '请输入有效的面积'],
    [Number(properties.floor) > Number(properties.totalFloor), '所在楼层不能高于总楼层'],
    [!(Number(price) > 0), '请输入有效的价格'],
    [!sitePlan, '请上传房源图片'],
    [!(properties.houseBookIndexPageImg && properties.houseBookInfoPageImg) && !properties.otherInfoImg, '请上传房产证件材料'],
  ]
  // Only the first fault is reported, so the order of the list decides which message appears when
  // several apply.
  const error = checks.find(([isFault]) => isFault)
  if (error) throw refuse(error[1])
}

interface Kind {
  ilk: HouseIlk
  propertyTypes: readonly number[]
}
const homes = [1, 2, 3, 4, 5]
const releases: Record<string, Kind> = {
  releaseEntireUnitProperties: { ilk: 'rent', propertyTypes: homes },
  releaseSecondHandHouseSale: { ilk: 'sale', propertyTypes: homes },
  releaseShopRent: { ilk: 'rent', propertyTypes: [6] },
  releaseShopSale: { ilk: 'sale', propertyTypes: [6] },
  releaseOfficeBuildingRent: { ilk: 'rent', propertyTypes: [7] },
  releaseOfficeBuildingSale: { ilk: 'sale', propertyTypes: [7] },
}

/** Publishers' listings: submitting, review, taking down, putting up again and deleting. */
export function serveHousePublishing(platform: Platform) {
  const { api, db, schedule } = platform

  // Puts a listing in review and decides on it after `REVIEW_DELAY`. The release object marks
  // which text is being reviewed: `submit` stores a new object for each edit, so the timer of the
  // earlier text finds a different one and does nothing.
  function review(listing: Listing) {
    const { release } = listing
    const { title, communityName = '', describe = '' } = release.properties
    // Clearing `hasPassed` matters to `putUpAgain`: a listing that had passed, was edited and then
    // withdrawn from review has to be reviewed again, not shown at once. The old reason goes too,
    // since the publisher's lists return it.
    Object.assign(listing, { status: inReview, hasPassed: false, refuseReason: undefined })
    schedule.after(REVIEW_DELAY, () => {
      // The listing has been changed or withdrawn during the review.
      if (listing.release !== release || listing.status !== inReview) return
      // `join` puts commas between the texts, so a title ending in "拒" followed by a community
      // name starting with "绝" does not count as a refusal.
      const isRefused = [title, communityName, describe].join().includes('拒绝')
      Object.assign(listing, isRefused ? { status: refused, refuseReason: REASON } : { status: shown, hasPassed: true })
    })
  }

  function submit({ ilk, propertyTypes }: Kind, { body, user }: Call<'house'>) {
    const release = readRelease(body)
    const { properties } = release
    // Without a type, the first one of the form applies.
    properties.propertyType ??= propertyTypes[0]
    if (!propertyTypes.includes(Number(properties.propertyType))) throw refuse('房源类型不正确')
    // `readRelease` has dropped the id, so it is read from the raw body. The cast holds because
    // `readRelease` throws when `properties` is not an object. An id means an edit, and the
    // `ownerId` condition limits it to the user's own listings.
    const id = toText((body as { properties: Fields }).properties.id)
    const earlier = id === undefined ? undefined : db(listingsOf[ilk]).need(String(id), '房源不存在', { ownerId: user.id })
    if (earlier && ![refused, inReview, shown, takenDown].some((status) => status === earlier.status))
      throw refuse('该房源已成交，不能修改')
    // An edit cannot move a listing between private person and business.
    properties.publishType = earlier?.release.properties.publishType ?? (properties.publishType === 2 ? 2 : 1)
    // Tests the publish type settled above, not the one sent: editing a business listing needs the
    // certification even if the form says 1.
    if (properties.publishType === 2 && !certificationOf(db, user.id)) throw refuse('请先完成企业或中介认证')
    check(release)
    // Has to follow `check`, which makes sure that `areaStr` is present. `toListText` has let only
    // the JSON text of a list through, so parsing works here. `["浙江省","杭州市","西湖区"]` becomes
    // "浙江省杭州市西湖区".
    const location = locateAddress(JSON.parse(properties.areaStr).join(''), `${properties.communityName}`)
    if (!location) throw refuse('请选择所在城区')
    const record = { ...location, release, isTemplate: false }
    const listing = earlier
      ? Object.assign(earlier, record)
      : db(listingsOf[ilk]).add({ ...record, ilk, ownerId: user.id, status: inReview, hasPassed: false })
    // Comes after the new release is stored, because `review` remembers the one it finds on the
    // listing. Called earlier in an edit, its timer would hold the old release and never decide.
    review(listing)
    return ok(null, '提交成功')
  }
  for (const [name, kind] of Object.entries(releases)) api.post(`/house/${name}`, 'house', (call) => submit(kind, call))

  /** Listings published as a private person and as a business have separate lists. */
  const ownLists: [name: string, ilk: HouseIlk, publishType: 1 | 2][] = [
    ['userReleaseRentList', 'rent', 1],
    ['userReleaseSaleList', 'sale', 1],
    ['businessReleaseRentList', 'rent', 2],
    ['businessReleaseSaleList', 'sale', 2],
  ]
  for (const [name, ilk, publishType] of ownLists)
    api.post(`/house/${name}/:pageNum/:pageSize`, 'house', (call) => {
      const states = call.list('propertyStatus').map(Number)
      // `filter` makes a new array, so `reverse`, which works in place, leaves the one from `list`
      // as it was. A call that names no states gets all of them.
      const own = db(listingsOf[ilk])
        .list(({ ownerId, release }) => ownerId === call.user.id && release.properties.publishType === publishType)
        .filter(({ status }) => !states.length || states.includes(status))
      // Newest first.
      return rows(own.reverse(), call, (listing) => ({ ...toRow(db, listing), refuseReason: listing.refuseReason }))
    })

  /** Adds an action on the user's own listings, allowed in the states `from`. */
  function addOwnAction(name: string, from: readonly Listing['status'][], act: (listing: Listing) => unknown) {
    api.post(`/house/own/${name}`, 'house', (call) => {
      const listing = needListing(platform, call, 'ilk', { ownerId: call.user.id })
      if (!from.includes(listing.status)) throw refuse('房源状态已更新，请刷新后重试')
      return ok(act(listing) ?? null)
    })
  }
  const takeDown = (listing: Listing) => void (listing.status = takenDown)
  // A listing in review cannot be deleted directly; `cancelReview` has to take it down first.
  addOwnAction('delete', [refused, shown, takenDown], ({ ilk, id }) => void db(listingsOf[ilk]).remove(id))
  addOwnAction('takeDown', [shown], takeDown)
  addOwnAction('cancelReview', [inReview], takeDown)
  // A listing that has passed returns at once, the others go through review. `review` sets the
  // status before it returns, so the reply already tells which of the two happened.
  addOwnAction('putUpAgain', [takenDown], (listing) => {
    if (listing.hasPassed) listing.status = shown
    else review(listing)
    return { status: listing.status }
  })
  // Supplies the form for an edit. The id goes into `properties`, which is where `submit` looks
  // for it.
  addOwnAction('read', [refused, shown, takenDown], ({ id, ilk, release }): OwnHouse => ({
    ...release,
    ilk,
    properties: { ...release.properties, id },
  }))
}
