/** A finished draft as the server takes it, and an own listing as the draft from which it was made. */
import type { ListingTagGroup } from '@/api/houseListings'
import * as api from '@/api/houseReleases'
import type { Amount, Code } from '@/api/values'
import { readJsonList } from '@/core/jsonText'
import { divideDecimal, multiplyDecimal } from '@/core/money'
import {
  isForRent,
  isShop,
  newBuildingDraft,
  newRentDraft,
  newSellDraft,
  type BuildingDraft,
  type ListingDraft,
  type OwnerPapers,
  type RentDraft,
  type SellDraft,
  type ViewingTimeTemplate,
} from './listingDraft'
import { houseTipTable, tickedNames, toTagGroups } from './options'

/** Business transfers and single rooms have no place on the server yet. */
export type ReleasableDraft = RentDraft | SellDraft | BuildingDraft

type Properties = Omit<api.ReleasedHouse, 'publishType' | 'primary' | 'status' | 'agentRate' | 'area' | 'areaStr' | 'houseTipList'>

/** Prices typed in 10,000 yuan. */
const toYuan = (wan?: string) => multiplyDecimal(wan, 10_000)
const toWan = (yuan?: Amount) => toTyped(divideDecimal(yuan, 10_000) || undefined)
const toTyped = (value?: Amount) => (value === undefined ? undefined : `${value}`)
const toNumber = (value?: Amount) => (value === undefined ? undefined : Number(value))

/** How often one pays, where there is a word for it. */
const cycles: Record<string, 1 | 2 | 3> = { 1: 1, 3: 2, 12: 3 }

const rentTerms = ({ rent, depositMonth, payMonth, houseFacilityList }: RentDraft | BuildingDraft) => ({
  rentalType: 1 as const,
  depositMonth,
  payMonth,
  deposit: multiplyDecimal(depositMonth, rent),
  facilities: JSON.stringify(houseFacilityList),
})

/** What both kinds of homes have. */
const homeOf = (draft: RentDraft | SellDraft): Properties => ({
  communityName: draft.communityName,
  address: draft.communityName,
  floor: draft.floor,
  totalFloor: draft.totalFloor,
  buildingNumber: draft.buildingNumber,
  viewHouseTimeText: draft.viewHouseTimeText,
  viewHouseTimeTemplate: JSON.stringify(draft.viewHouseTimeTemplate),
})

const layoutOf = (draft: RentDraft | SellDraft) => ({
  room: draft.room,
  living: draft.living,
  bath: draft.bath,
  orientation: draft.orientation,
  areaSize: draft.areaSize,
})

const rentedHome = (draft: RentDraft): Properties => ({
  ...homeOf(draft),
  sitePlan: draft.houseImgList[0],
  // The form does not ask; a listing that is changed stays what it is.
  propertyType: draft.propertyType ?? 1,
  price: draft.rent,
  managementFee: draft.managementFee,
  electricityType: 1,
  waterType: 1,
  houseImgList: [...draft.houseImgList],
  moveInDate: draft.moveInTime?.id === 2 ? draft.moveInTime.time : undefined,
  propertiesRent: {
    ...rentTerms(draft),
    paymentCycle: cycles[draft.payMonth ?? ''],
    waterBill: draft.waterBill,
    electricityBill: draft.electricityBill,
    leaseTerm: draft.minRentTime,
  },
})

const soldHome = (draft: SellDraft): Properties => ({
  ...homeOf(draft),
  sitePlan: draft.houseDetailImgList[0],
  propertyType: draft.propertyType,
  price: draft.price,
  propertyStatus: draft.propertyStatus,
  ownerType: draft.ownerType,
  decoration: draft.decoration,
  houseDetailImgList: [...draft.houseDetailImgList],
  exteriorImgList: [...draft.exteriorImgList],
  propertiesSale: {
    ownershipTerm: draft.propertyAge,
    schoolDistrictQuota: draft.schoolZone,
    fiveYearsOnly: draft.isFullFiveUnique,
    completed: 2,
    origin: 2,
    facilities: JSON.stringify(draft.houseFacilityList),
  },
})

function premises(draft: BuildingDraft): Properties {
  const { storeInfo, officeInfo, areaSize } = draft
  const { floor, totalFloor, price } = isShop(draft) ? storeInfo : officeInfo
  const bills = isShop(draft) && { waterBill: storeInfo.waterBill, electricityBill: storeInfo.electricityBill }
  return {
    communityName: draft.address,
    address: draft.address,
    floor,
    totalFloor,
    sitePlan: draft.houseImgList[0],
    houseImgList: [...draft.houseImgList],
    propertyType: isShop(draft) ? 6 : 7,
    price: isForRent(draft) ? draft.rent : toYuan(price),
    ...(isForRent(draft)
      ? { propertiesRent: { ...rentTerms(draft), ...bills, leaseTerm: draft.rentPeriod, rentFreePeriod: draft.freePeriod } }
      : { propertiesSale: { facilities: JSON.stringify(draft.houseFacilityList) } }),
    ...(isShop(draft)
      ? {
          // Whoever takes "no" after having typed a fee asks for none.
          transferFee: storeInfo.isTransferId === 1 ? toYuan(storeInfo.transferFee) : 0,
          propertiesExt: {
            areaSize,
            storeType: storeInfo.storeType,
            frontage: storeInfo.cubicContent?.width,
            floorHeight: storeInfo.cubicContent?.height,
            depth: storeInfo.cubicContent?.depth,
          },
        }
      : {
          decoration: officeInfo.decoration,
          propertiesExt: {
            areaSize,
            officeType: officeInfo.officeType,
            split: officeInfo.isSplit,
            register: officeInfo.isRegister,
            efficiencyRate: officeInfo.efficiencyRate,
            ...(isForRent(draft) && { isIncludePropertyFee: officeInfo.isIncludePropertyFee }),
          },
        }),
  }
}

export function toRelease(draft: ReleasableDraft, publishType: Code<1 | 2>, papers: OwnerPapers): api.HouseRelease {
  const own = draft.type === 'rent' ? rentedHome(draft) : draft.type === 'sell' ? soldHome(draft) : premises(draft)
  return {
    ...(draft.type === 'rent' && { propertiesLayoutList: [{ ...layoutOf(draft), layoutImage: draft.houseImgList[0], price: draft.rent }] }),
    ...(draft.type === 'sell' && {
      propertiesLayoutList: [{ ...layoutOf(draft), layoutImage: [...draft.houseTypeImgList], price: draft.price }],
    }),
    properties: {
      ...own,
      ...papers,
      id: draft.id,
      publishType: draft.publishType ?? publishType,
      primary: 0,
      status: 1,
      agentRate: 0,
      title: draft.title,
      describe: draft.describe,
      area: JSON.stringify(draft.areaIds),
      areaStr: JSON.stringify(draft.areaString),
      isTopFloor: own.floor === own.totalFloor ? 1 : 0,
      houseTipList: tickedNames(draft.houseTipList),
    },
  }
}

const releases = {
  rent: api.releaseHouseEntireUnit,
  sell: api.releaseHouseSecondHandSale,
  rentShop: api.releaseHouseShopRent,
  sellShop: api.releaseHouseShopSale,
  rentoffice: api.releaseHouseOfficeRent,
  selloffice: api.releaseHouseOfficeSale,
}

export const isReleasable = (draft: ListingDraft): draft is ReleasableDraft => draft.type in releases

export const releaseDraft = (draft: ReleasableDraft, publishType: 1 | 2, papers: OwnerPapers) =>
  releases[draft.type](toRelease(draft, publishType, papers))

/** The kind of draft from which an own listing was made, and of its tags. */
function kindOf({ ilk, properties: { propertyType } }: api.OwnHouse): [type: ReleasableDraft['type'], tips: number] {
  const isRent = ilk === 'rent'
  if (Number(propertyType ?? 0) <= 5) return isRent ? ['rent', 1] : ['sell', 3]
  if (Number(propertyType) === 6) return [isRent ? 'rentShop' : 'sellShop', 4]
  return [isRent ? 'rentoffice' : 'selloffice', 4]
}

/** An own listing in its form again. */
export function toDraft(house: api.OwnHouse): ReleasableDraft {
  const { properties, propertiesLayoutList: [layout = {}] = [] } = house
  const { propertiesRent: rent = {}, propertiesSale: sale = {}, propertiesExt: ext = {} } = properties
  const [type, tips] = kindOf(house)
  const { ownerIdFrontImg, ownerIdBackImg, hukoubookletImg, passportImg } = properties
  const { houseBookIndexPageImg, houseBookInfoPageImg, otherInfoImg, ownerName } = properties
  const common = {
    id: properties.id,
    publishType: properties.publishType,
    papers: {
      ownerIdFrontImg, ownerIdBackImg, hukoubookletImg, passportImg, houseBookIndexPageImg, houseBookInfoPageImg, otherInfoImg, ownerName,
    }, // prettier-ignore
    title: properties.title,
    describe: properties.describe,
    areaSize: toTyped(layout.areaSize ?? ext.areaSize),
    areaIds: readJsonList<number>(properties.area),
    areaString: readJsonList<string>(properties.areaStr),
    houseImgList: properties.houseImgList ?? [],
    houseTipList: toTagGroups(houseTipTable[tips], properties.houseTipList),
    houseFacilityList: readJsonList<ListingTagGroup>(rent.facilities ?? sale.facilities),
  }
  const floors = { floor: toTyped(properties.floor), totalFloor: toTyped(properties.totalFloor) }
  const home = {
    ...floors,
    propertyType: toNumber(properties.propertyType),
    communityName: properties.communityName,
    room: Number(layout.room ?? 0),
    living: Number(layout.living ?? 0),
    bath: Number(layout.bath ?? 0),
    orientation: layout.orientation,
    buildingNumber: properties.buildingNumber,
    viewHouseTimeText: properties.viewHouseTimeText ?? '随时看房',
    viewHouseTimeTemplate: readJsonList<ViewingTimeTemplate>(properties.viewHouseTimeTemplate),
  }
  const terms = { rent: toTyped(properties.price), depositMonth: toTyped(rent.depositMonth), payMonth: toTyped(rent.payMonth) }
  const bills = { waterBill: toTyped(rent.waterBill), electricityBill: toTyped(rent.electricityBill) }

  if (type === 'rent')
    return {
      ...newRentDraft(),
      ...common,
      ...home,
      ...terms,
      ...bills,
      moveInTime: properties.moveInDate ? { id: 2, time: properties.moveInDate } : { id: 1 },
      managementFee: toTyped(properties.managementFee),
      minRentTime: toNumber(rent.leaseTerm),
    }
  if (type === 'sell')
    return {
      ...newSellDraft(),
      ...common,
      ...home,
      decoration: properties.decoration,
      propertyAge: toTyped(sale.ownershipTerm),
      isFullFiveUnique: sale.fiveYearsOnly,
      schoolZone: sale.schoolDistrictQuota,
      ownerType: properties.ownerType,
      propertyStatus: properties.propertyStatus,
      price: toTyped(properties.price),
      houseDetailImgList: properties.houseDetailImgList ?? [],
      houseTypeImgList: [layout.layoutImage ?? []].flat(),
      exteriorImgList: properties.exteriorImgList ?? [],
    }

  const start = newBuildingDraft(type)
  const price = house.ilk === 'sale' ? toWan(properties.price) : undefined
  const { frontage, floorHeight, depth } = ext
  const building: BuildingDraft = {
    ...start,
    ...common,
    ...(house.ilk === 'rent' && terms),
    address: properties.address,
    rentPeriod: toNumber(rent.leaseTerm),
    freePeriod: toNumber(rent.rentFreePeriod),
  }
  if (isShop(start))
    building.storeInfo = {
      ...floors,
      ...bills,
      price,
      storeType: toNumber(ext.storeType),
      ...(frontage && floorHeight && depth && { cubicContent: { width: `${frontage}`, height: `${floorHeight}`, depth: `${depth}` } }),
      isTransferId: Number(properties.transferFee) > 0 ? 1 : 2,
      transferFee: toWan(properties.transferFee),
    }
  else
    building.officeInfo = {
      ...floors,
      price,
      officeType: toNumber(ext.officeType),
      decoration: properties.decoration,
      efficiencyRate: toTyped(ext.efficiencyRate),
      isSplit: ext.split,
      isRegister: ext.register,
      isIncludePropertyFee: ext.isIncludePropertyFee,
    }
  return building
}
