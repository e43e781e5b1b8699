import { defineStore } from 'pinia'
import type { SystemInfo } from '@/kit/device'
import { saveHouseToken } from '../tokens'
import type { AddressInfo, AppConfig, DealerStatus, Draft, HouseUser, MapPick, Position, ShopRemark, UserInfo } from './records'

const noAddress = (): AddressInfo => ({ longitude: undefined, latitude: undefined, address: undefined })

/** Fields that pages assign directly, most of them to hand something to the next page. */
export const useRootFields = defineStore('root', {
  state: () => ({
    appPlatform: {} as Partial<SystemInfo>,
    /** The last position. */
    locationData: {} as Position,
    mapDataUrl: {} as MapPick,
    /** The warehouse tab to open next, and a short video's release settings. */
    skipNumber: {} as { wareHouseNumber?: number | null; releaseStatus?: Draft },
    wareHouseData: null as Draft | null,
    warehouseSearchType: undefined as number | undefined,
    classifyShopId: undefined as number | string | null | undefined,
    warehouseStoreInfomation: undefined as Draft | null | undefined,
    /** The profile form while its editors are open. */
    editorParams: undefined as Draft | null | undefined,
    /** The address form while the region picker or the map is open. */
    editorAddressData: undefined as Draft | null | undefined,
  }),
})

const useUser = defineStore('user', {
  state: () => ({ userInfo: {} as UserInfo }),
  actions: {
    /** A log-out leaves the empty text, of which every field is absent. */
    setUserInfo(info: UserInfo | '') {
      this.userInfo = info as UserInfo
    },
  },
})

const useConfig = defineStore('config', {
  state: () => ({ appConfig: {} as AppConfig }),
  actions: {
    setAppConfig(config: AppConfig) {
      this.appConfig = config
    },
  },
})

const useShop = defineStore('shop', {
  state: () => ({
    storeToken: '',
    storeInfo: {} as Draft,
    prodInfo: {} as Draft,
    warehouseStoreToken: '',
    warehouseStoreInfo: {} as Draft,
    warehouseProdInfo: {} as Draft,
    unReadMsg: 0,
    unReadMsgWarehouse: 0,
  }),
  actions: {
    setStoreToken(token: string) {
      this.storeToken = token
    },
    setStoreInfo(info: Draft) {
      this.storeInfo = info
    },
    setProdInfo(info: Draft) {
      this.prodInfo = info
    },
    warehouseSetStoreToken(token: string) {
      this.warehouseStoreToken = token
    },
    warehouseSetStoreInfo(info: Draft) {
      this.warehouseStoreInfo = info
    },
    warehouseSetProdInfo(info: Draft) {
      this.warehouseProdInfo = info
    },
    setUnReadMsg(count: number) {
      this.unReadMsg = count
    },
  },
})

const useTakeout = defineStore('takeout', {
  state: () => ({ payNotes: [] as ShopRemark[], addressInfo: noAddress() }),
  actions: {
    setPayNotes(notes: ShopRemark[]) {
      this.payNotes = notes
    },
    setAddressInfo(info: AddressInfo) {
      this.addressInfo = info
    },
  },
})

const useTakeoutSeller = defineStore('takeoutSeller', {
  state: () => ({
    takeawayMerchantsData: null as Draft | null,
    takeoutSellerShopData: null as Draft | null,
    OpenStoreInfo: null as Draft | null,
    unReadMsg: 0,
  }),
  actions: {
    setShopManageDate(goods: Draft | null) {
      this.takeawayMerchantsData = goods
    },
    setShop(shop: Draft | null) {
      this.takeoutSellerShopData = shop
    },
    setOpenStoreInfo(application: Draft | null) {
      this.OpenStoreInfo = application
    },
    setUnReadMsg(count: number) {
      this.unReadMsg = count
    },
  },
})

const useLifeServices = defineStore('lifeServices', {
  state: () => ({ payNotes: [] as ShopRemark[], addressInfo: noAddress() }),
  actions: {
    setPayNotes(notes: ShopRemark[]) {
      this.payNotes = notes
    },
    setAddressInfo(info: AddressInfo) {
      this.addressInfo = info
    },
  },
})

const useLifeServicesSeller = defineStore('lifeServicesSeller', {
  state: () => ({
    lifeServicesSellerProdInfo: null as Draft | null,
    lifeServicesSellerShopData: null as Draft | null,
    OpenStoreInfo: null as Draft | null,
    unReadMsgCount: 0,
  }),
  actions: {
    setLifeServicesSellerProdInfo(goods: Draft | null) {
      this.lifeServicesSellerProdInfo = goods
    },
    setShop(shop: Draft | null) {
      this.lifeServicesSellerShopData = shop
    },
    setOpenStoreInfo(application: Draft | null) {
      this.OpenStoreInfo = application
    },
    setUnReadMsg(count: number) {
      this.unReadMsgCount = count
    },
  },
})

const useLifeServicesStaff = defineStore('lifeServicesStaff', {
  state: () => ({ lifeServicesStaffUserInfo: null as Draft | null, unReadMsgCount: 0 }),
  actions: {
    setLifeServicesStaffUserInfo(info: Draft | null) {
      this.lifeServicesStaffUserInfo = info
    },
    setUnReadMsg(count: number) {
      this.unReadMsgCount = count
    },
  },
})

const useHouse = defineStore('house', {
  state: () => ({
    payNotes: [] as ShopRemark[],
    addressInfo: noAddress(),
    companyAddBuildingInfoList: [] as Draft[],
    privateAddBuildingInfo: {} as Draft,
    token: undefined as string | undefined,
    userInfo: undefined as HouseUser | undefined,
  }),
  actions: {
    setPayNotes(notes: ShopRemark[]) {
      this.payNotes = notes
    },
    setAddressInfo(info: AddressInfo) {
      this.addressInfo = info
    },
    setCompanyAddBuildingInfoList(drafts: Draft[]) {
      this.companyAddBuildingInfoList = drafts
    },
    setPrivateAddBuildingInfo(draft: Draft) {
      this.privateAddBuildingInfo = draft
    },
    setHouseToken(token: string | undefined) {
      this.token = token
      saveHouseToken(token)
    },
    setUserInfo(info: HouseUser | undefined) {
      this.userInfo = info
    },
  },
})

const useAgent = defineStore('agent', {
  state: () => ({ agentStatusData: {} as DealerStatus }),
  actions: {
    setAgentStatusData(status: DealerStatus) {
      this.agentStatusData = status
    },
  },
})

const useUsedCarSeller = defineStore('usedCarSeller', {
  state: () => ({
    usedCarSellerCarInfo: null as Draft | null,
    usedCarSellerShopData: null as Draft | null,
    unReadMsgCount: 0,
  }),
  actions: {
    setCarInfo(car: Draft | null) {
      this.usedCarSellerCarInfo = car
    },
    setShop(shop: Draft | null) {
      this.usedCarSellerShopData = shop
    },
    setUnReadMsg(count: number) {
      this.unReadMsgCount = count
    },
  },
})

export const modules = {
  user: useUser,
  config: useConfig,
  shop: useShop,
  takeout: useTakeout,
  takeoutSeller: useTakeoutSeller,
  lifeServices: useLifeServices,
  lifeServicesSeller: useLifeServicesSeller,
  lifeServicesStaff: useLifeServicesStaff,
  house: useHouse,
  agent: useAgent,
  usedCarSeller: useUsedCarSeller,
}
