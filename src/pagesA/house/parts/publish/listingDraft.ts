/**
 * The draft of a listing that is being published. The form and all pages opened from it share one record, so a late change such
 * as a finished upload appears on whichever page is open.
 */
import { reactive } from 'vue'
import type { ListingTagGroup } from '@/api/houseListings'
import type { HouseOwnerPapers } from '@/api/houseReleases'
import type { Code } from '@/api/values'
import { returnToForm } from '@/components/form/returnToForm'
import type { Id } from '@/core/reply'
import { globalStore } from '@/core/store'
import { onPageReturn } from '@/kit/page'

/** Fields that the user has not touched are absent. Typed numbers stay strings until the listing is submitted. */
interface CommonDraft {
  /** `id` and `publishType` are only set when an existing listing is edited. */
  id?: Id
  publishType?: Code<1 | 2>
  /** Kept when the user goes back to the form. */
  papers: OwnerPapers
  title?: string
  areaSize?: string
  describe?: string
  /** URLs of the uploaded pictures. */
  houseImgList: readonly string[]
  /** All tags and facilities, with the chosen ones marked. Empty until the user has confirmed a choice. */
  houseTipList: ListingTagGroup[]
  houseFacilityList: ListingTagGroup[]
}

export interface OwnerPapers extends HouseOwnerPapers {
  ownerName?: string
}

interface Region {
  /** Names and ids of province, city and district. */
  areaString: string[]
  areaIds: Id[]
}

interface Floors {
  floor?: string
  totalFloor?: string
}

interface Home extends Region, Floors {
  propertyType?: number
  communityName?: string
  room: number
  living: number
  bath: number
  orientation?: string
  buildingNumber?: string
  viewHouseTimeTemplate: ViewingTimeTemplate[]
  viewHouseTimeText: string
}

/** `rent` is in yuan, the others are in months. */
interface Rent {
  rent?: string
  depositMonth?: string
  payMonth?: string
}

interface Lease {
  rentPeriod?: number
  freePeriod?: number
}

/** Metres. */
interface Dimensions {
  cubicContent?: { width: string; height: string; depth: string }
}

export interface ViewingSlot {
  id: number
  name: string
  /** "09:00". */
  startTime: string
  endTime: string
  canBookCount: number
}

export interface ViewingTimeTemplate {
  id: number
  name: string
  /** Working days, then weekends and holidays. */
  dayTypeList: {
    id: number
    name: string
    /** Custom slots, then the whole day. */
    timeTypeList: { id: number; name: string; timeRangeList?: ViewingSlot[] }[]
    timeTypeIndex: 0 | 1
  }[]
  dayTypeIndex: 0 | 1
}

export interface RentDraft extends CommonDraft, Home, Rent {
  type: 'rent'
  /** 1: at any time. 2: from the date in `time` on, such as "2026-05-01". */
  moveInTime?: { id: 1 } | { id: 2; time: string }
  /** Yuan per quarter, per ton of water, and per kilowatt-hour. */
  managementFee?: string
  waterBill?: string
  electricityBill?: string
  /** Months. */
  minRentTime?: number
}

export interface SellDraft extends CommonDraft, Home {
  type: 'sell'
  decoration?: Code<1 | 2 | 3>
  /** Years. */
  propertyAge?: string
  isFullFiveUnique?: Code<0 | 1>
  schoolZone?: string
  ownerType?: string
  propertyStatus?: string
  /** Yuan. */
  price?: string
  houseDetailImgList: readonly string[]
  /** Floor plans. */
  houseTypeImgList: readonly string[]
  exteriorImgList: readonly string[]
}

/** Shops and offices. The fields of one kind are kept when the user switches to the other. */
export interface BuildingDraft extends CommonDraft, Region, Rent, Lease {
  type: 'rentShop' | 'sellShop' | 'rentoffice' | 'selloffice'
  address?: string
  /** `price` and `transferFee` are in units of 10,000 yuan. */
  storeInfo: Floors &
    Dimensions & {
      storeType?: number
      waterBill?: string
      electricityBill?: string
      /** 1 yes, 2 no. */
      isTransferId: 1 | 2
      transferFee?: string
      price?: string
    }
  officeInfo: Floors & {
    officeType?: number
    decoration?: Code<1 | 2 | 3>
    /** Per cent. */
    efficiencyRate?: string
    /** 1 yes, 2 no. */
    isSplit?: Code<1 | 2>
    isRegister?: Code<1 | 2>
    isIncludePropertyFee?: Code<1 | 2>
    price?: string
  }
}

export const isShop = ({ type }: Pick<BuildingDraft, 'type'>) => type.endsWith('Shop')
export const isForRent = ({ type }: Pick<ListingDraft, 'type'>) => type.startsWith('rent')

/** Transfer of a shop business. */
export interface TransferDraft extends CommonDraft, Floors, Rent, Lease, Dimensions {
  type: 'businessTransfer'
  address?: string
  shopType?: string
  /** 1 a new shop, 2 a used one. */
  shopNature?: Code<1 | 2>
  /** 10,000 yuan. */
  transferFee?: string
  name?: string
  phone?: string
}

/** A room in a shared home. */
export interface RoomDraft extends CommonDraft, Rent {
  type: 'room'
  /** 1 available, 2 already rented out. */
  rentStatus: 1 | 2
  orientation?: string
  roomType?: string
  moveInTime?: RentDraft['moveInTime']
  minRentTime?: number
  /** Preferences for new flatmates. */
  sex?: number
  job?: number
  age?: string
  habits?: string[]
}

export type ListingDraft = RentDraft | SellDraft | BuildingDraft | TransferDraft | RoomDraft

const common = () => ({ papers: {}, houseImgList: [], houseTipList: [], houseFacilityList: [] })
const region = () => ({ areaString: [], areaIds: [] })
const home = () => ({ ...region(), room: 0, living: 0, bath: 0, viewHouseTimeTemplate: [], viewHouseTimeText: '随时看房' })

export const newRentDraft = (): RentDraft => ({ type: 'rent', ...common(), ...home() })

export const newSellDraft = (): SellDraft => ({
  type: 'sell',
  ...common(),
  ...home(),
  houseDetailImgList: [],
  houseTypeImgList: [],
  exteriorImgList: [],
})

export const newBuildingDraft = (type: BuildingDraft['type']): BuildingDraft => ({
  type,
  ...common(),
  ...region(),
  storeInfo: { isTransferId: 2 },
  officeInfo: {},
})

export const newTransferDraft = (): TransferDraft => ({ type: 'businessTransfer', ...common() })

export const newRoomDraft = (): RoomDraft => ({ type: 'room', rentStatus: 1, ...common() })

/** For a form: shares its draft, which the pages opened from the form read with `useListingDraft`. */
export function useListingForm<Draft extends ListingDraft>(start: Draft): Draft {
  const draft = reactive(start) as Draft
  const share = () => globalStore.house.setPrivateAddBuildingInfo(draft)
  share()
  // Another form may have shared its own draft in the meantime.
  onPageReturn(share)
  return draft
}

const forms = ['rent/index', 'rent/roomInfo/index', 'sell/usedHouse', 'building/index', 'building/businessTransfer'].map(
  (page) => `/pagesA/house/add/${page}`,
)

/**
 * For pages opened from a form: returns the draft of that form. After a reload there is none; then this returns undefined and
 * leads back to the form, so render nothing.
 */
export function useListingDraft(): ListingDraft | undefined {
  const draft = globalStore.house.privateAddBuildingInfo as Partial<ListingDraft>
  if (draft.type) return draft as ListingDraft
  returnToForm('请重新填写房源信息', forms, '/pagesA/house/add/index')
  return undefined
}
