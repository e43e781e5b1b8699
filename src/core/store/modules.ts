import { defineStore } from 'pinia'
import type { SystemInfo } from '@/kit/device'
import { saveHouseToken } from '../tokens'
import type { AddressInfo, AppConfig, DealerStatus, HouseUser, MapPick, Position, ShopRemark, UserInfo } from './records'

const noAddress = (): AddressInfo => ({ longitude: undefined, latitude: undefined, address: undefined })

/** Fields that pages assign directly, mostly to pass something to the next page. */
export const useRootFields = defineStore('root', {
  state: () => ({
    appPlatform: {} as Partial<SystemInfo>,
    /** The last known position. */
    locationData: {} as Position,
    mapDataUrl: {} as MapPick,
    /** The warehouse tab to open next, and a short video's release settings. */
    skipNumber: {} as { wareHouseNumber?: number | null; releaseStatus?: unknown },
    wareHouseData: null as unknown,
    warehouseSearchType: undefined as number | undefined,
    classifyShopId: undefined as number | string | null | undefined,
    warehouseStoreInfomation: undefined as unknown,
    /** The profile form while its editors are open. */
    editorParams: undefined as unknown,
    /** The address form while the region picker or the map is open. */
    editorAddressData: undefined as unknown,
  }),
})

const useUser = defineStore('user', {
  state: () => ({ userInfo: {} as UserInfo }),
  actions: {
    /** After a logout this is an empty string, whose fields are all undefined. */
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
    storeInfo: {} as unknown,
    prodInfo: {} as unknown,
    warehouseStoreToken: '',
    warehouseStoreInfo: {} as unknown,
    warehouseProdInfo: {} as unknown,
    unReadMsg: 0,
    unReadMsgWarehouse: 0,
  }),
  actions: {
    setStoreToken(token: string) {
      this.storeToken = token
    },
    setStoreInfo(info: unknown) {
      this.storeInfo = info
    },
    setProdInfo(info: unknown) {
      this.prodInfo = info
    },
    warehouseSetStoreToken(token: string) {
      this.warehouseStoreToken = token
    },
    warehouseSetStoreInfo(info: unknown) {
      this.warehouseStoreInfo = info
    },
    warehouseSetProdInfo(info: unknown) {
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
    takeawayMerchantsData: null as unknown,
    takeoutSellerShopData: null as unknown,
    OpenStoreInfo: null as unknown,
    unReadMsg: 0,
  }),
  actions: {
    setShopManageDate(goods: unknown) {
      this.takeawayMerchantsData = goods
    },
    setShop(shop: unknown) {
      this.takeoutSellerShopData = shop
    },
    setOpenStoreInfo(application: unknown) {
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
    lifeServicesSellerProdInfo: null as unknown,
    lifeServicesSellerShopData: null as unknown,
    OpenStoreInfo: null as unknown,
    unReadMsgCount: 0,
  }),
  actions: {
    setLifeServicesSellerProdInfo(goods: unknown) {
      this.lifeServicesSellerProdInfo = goods
    },
    setShop(shop: unknown) {
      this.lifeServicesSellerShopData = shop
    },
    setOpenStoreInfo(application: unknown) {
      this.OpenStoreInfo = application
    },
    setUnReadMsg(count: number) {
      this.unReadMsgCount = count
    },
  },
})

const useLifeServicesStaff = defineStore('lifeServicesStaff', {
  state: () => ({ lifeServicesStaffUserInfo: null as unknown, unReadMsgCount: 0 }),
  actions: {
    setLifeServicesStaffUserInfo(info: unknown) {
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
    companyAddBuildingInfoList: [] as unknown[],
    privateAddBuildingInfo: {} as unknown,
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
    setCompanyAddBuildingInfoList(drafts: unknown[]) {
      this.companyAddBuildingInfoList = drafts
    },
    setPrivateAddBuildingInfo(draft: unknown) {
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
    usedCarSellerCarInfo: null as unknown,
    usedCarSellerShopData: null as unknown,
    unReadMsgCount: 0,
  }),
  actions: {
    setCarInfo(car: unknown) {
      this.usedCarSellerCarInfo = car
    },
    setShop(shop: unknown) {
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
