/** Converts a finished draft to the server's format, and an existing listing back to a draft. */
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

/** Business transfers and single rooms cannot be published yet. */
export type ReleasableDraft = RentDraft | SellDraft | BuildingDraft

type Properties = Omit<api.ReleasedHouse, 'publishType' | 'primary' | 'status' | 'agentRate' | 'area' | 'areaStr' | 'houseTipList'>

/** Converts a price typed in 10,000 yuan. */
const toYuan = (wan?: string) => multiplyDecimal(wan, 10_000)
const toWan = (yuan?: Amount) => toText(divideDecimal(yuan, 10_000) || undefined)
const toText = (value?: Amount) => (value === undefined ? undefined : `${value}`)
const toNumber = (value?: Amount) => (value === undefined ? undefined : Number(value))

/** Server code of the payment cycle by number of months. Other periods have no code. */
const cycles: Record<string, 1 | 2 | 3> = { 1: 1, 3: 2, 12: 3 }

const rentTerms = ({ rent, depositMonth, payMonth, houseFacilityList }: RentDraft | BuildingDraft) => ({
  rentalType: 1 as const,
  depositMonth,
  payMonth,
  deposit: multiplyDecimal(depositMonth, rent),
  facilities: JSON.stringify(houseFacilityList),
})

/** Fields that homes for rent and homes for sale share. */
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
  // The form has no field for this. An edited listing keeps its type.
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
          // A fee that was typed before the user chose "no" does not count.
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
  const typeProperties = draft.type === 'rent' ? rentedHome(draft) : draft.type === 'sell' ? soldHome(draft) : premises(draft)
  return {
    ...(draft.type === 'rent' && { propertiesLayoutList: [{ ...layoutOf(draft), layoutImage: draft.houseImgList[0], price: draft.rent }] }),
    ...(draft.type === 'sell' && {
      propertiesLayoutList: [{ ...layoutOf(draft), layoutImage: [...draft.houseTypeImgList], price: draft.price }],
    }),
    properties: {
      ...typeProperties,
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
      isTopFloor: typeProperties.floor === typeProperties.totalFloor ? 1 : 0,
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

/** Type of draft for an existing listing, and the key of its tags in `houseTipTable`. */
function kindOf({ ilk, properties: { propertyType } }: api.OwnHouse): [type: ReleasableDraft['type'], tips: number] {
  const isRent = ilk === 'rent'
  if (Number(propertyType ?? 0) <= 5) return isRent ? ['rent', 1] : ['sell', 3]
  if (Number(propertyType) === 6) return [isRent ? 'rentShop' : 'sellShop', 4]
  return [isRent ? 'rentoffice' : 'selloffice', 4]
}

/** Converts an existing listing back to a draft for its form. */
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
    areaSize: toText(layout.areaSize ?? ext.areaSize),
    areaIds: readJsonList<number>(properties.area),
    areaString: readJsonList<string>(properties.areaStr),
    houseImgList: properties.houseImgList ?? [],
    houseTipList: toTagGroups(houseTipTable[tips], properties.houseTipList),
    houseFacilityList: readJsonList<ListingTagGroup>(rent.facilities ?? sale.facilities),
  }
  const floors = { floor: toText(properties.floor), totalFloor: toText(properties.totalFloor) }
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
  const terms = { rent: toText(properties.price), depositMonth: toText(rent.depositMonth), payMonth: toText(rent.payMonth) }
  const bills = { waterBill: toText(rent.waterBill), electricityBill: toText(rent.electricityBill) }

  if (type === 'rent')
    return {
      ...newRentDraft(),
      ...common,
      ...home,
      ...terms,
      ...bills,
      moveInTime: properties.moveInDate ? { id: 2, time: properties.moveInDate } : { id: 1 },
      managementFee: toText(properties.managementFee),
      minRentTime: toNumber(rent.leaseTerm),
    }
  if (type === 'sell')
    return {
      ...newSellDraft(),
      ...common,
      ...home,
      decoration: properties.decoration,
      propertyAge: toText(sale.ownershipTerm),
      isFullFiveUnique: sale.fiveYearsOnly,
      schoolZone: sale.schoolDistrictQuota,
      ownerType: properties.ownerType,
      propertyStatus: properties.propertyStatus,
      price: toText(properties.price),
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
      efficiencyRate: toText(ext.efficiencyRate),
      isSplit: ext.split,
      isRegister: ext.register,
      isIncludePropertyFee: ext.isIncludePropertyFee,
    }
  return building
}
