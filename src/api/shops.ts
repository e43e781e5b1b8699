/** The mall's shops: their pages, followers and the user's own store application. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { ProductCard } from './goods'
import { joinIds, path, type Amount, type Code, type Flag, type SortOrder } from './values'

export interface ShopRecord {
  id: Id
  businessName: string
  /** The logo's URL. */
  storeBannerId: string
  /** 1 自营店, 2 专营店, 3 旗舰店. */
  storeType: Code<1 | 2 | 3>
  isFavorite: Flag
  fans: number
  /** JSON texts of pictures, separated by "^^^". */
  carouselPic?: string
  hotPic?: string
  licenseImageId?: string
}

export interface FollowedShop {
  id: Id
  businessName: string
  storeBannerId: string
  /** 2 marks a special follow. */
  isFavoriteSpecial: Code<number>
  favoriteTime: string
  productList?: ProductCard[]
}

export interface FollowedShopFilter {
  /** 1 recently followed, 2 with new goods, 3 special follows, 4 live now. */
  type?: '1' | '2' | '3' | '4'
  /** Sent empty by the search, instead of `type`. */
  fType?: ''
  businessName?: string
  businessTypeId?: Id
}

/** 1 under review, 2 approved, 3 refused. Life-services stores use 0 for refused. */
export type AuditState = Code<0 | 1 | 2 | 3>

/** The owner of a store, and the bank account for its income. Pictures are URLs. */
export interface OwnerPapers {
  storeOwer: string
  storeOwerCard: string
  phone: string
  licenseLegalIdcardImageId: string
  licenseLegalIdcardImage2Id: string
  bankName: string
  bankAccountName: string
  bankCAccount: string
  bankAccountPermit: string
}

/** A user's application to open a store in the mall. */
export interface StoreApplicationForm extends OwnerPapers {
  /** 1 for a person's store, otherwise a company's. */
  businessTypeId: Id
  licenseImageId: string
  businessName: string
  storeType: Id
  businessNature: Id
  licenseBusinessScope: Id
  /** The region's names, and the ids of its levels. */
  licenseCAddress: string
  provinceId: Id
  cityId: Id
  areaId: Id
  /** The id of the region level that the applicant has chosen: one of the three above. */
  regionId: Id
  licenseAddress: string
}

export interface StoreApplication extends StoreApplicationForm {
  id: Id
  isAuditing: AuditState
  /** Why the application was refused. */
  reason?: string
}

export const getBusinessInfo = (store: { id: Id }) =>
  request<ApiResponse<Pick<ShopRecord, 'businessName' | 'storeBannerId'>>>({
    url: '/business/info',
    method: 'POST',
    data: store,
  })

export const getShopDetail = (shopId: Id) => request<ApiResponse<ShopRecord>>({ url: path`/business/${shopId}` })

/** A category that a shop has defined for its own goods. There are two levels. */
export interface ShopCategory {
  shopCategoryId: Id
  shopCategoryName: string
  /** Second level only. */
  image?: string
  children?: ShopCategory[] | null
}

export const listShopCategories = (shopId: Id) => request<ApiResponse<ShopCategory[]>>({ url: path`/product/categoryByShop/${shopId}` })

/** Returns all goods of a category, without paging. */
export const listShopCategoryProducts = (filter: { cateId: Id; shopId: Id; price: SortOrder | null; soldNum: SortOrder | null }) =>
  request<ApiResponse<ProductCard[]>>({ url: '/product/getProd/shopCateId', method: 'POST', data: filter })

export const followShop = (shop: { businessId: Id }) => request<ApiResponse>({ url: '/business/favorite/add', method: 'POST', data: shop })

export const unfollowShop = (shopIds: Id | readonly Id[]) =>
  request<ApiResponse>({ url: path`/business/favorite/del/${joinIds(shopIds)}`, method: 'DELETE' })

export const specialFollowShop = (shop: { businessId: Id }) =>
  request<ApiResponse>({ url: '/business/favorite/special', method: 'POST', data: shop })

export const cancelSpecialFollowShop = ({ businessId }: { businessId: Id }) =>
  request<ApiResponse>({ url: path`/business/favorite/special/del/${businessId}`, method: 'POST' })

export const listFollowedShops = (filter: FollowedShopFilter) =>
  request<ApiResponse<FollowedShop[]>>({ url: '/business/favorite/list', method: 'POST', data: filter })

export interface BusinessFilter {
  name?: string
  sort?: unknown[]
  typeId?: Id
  typeIndex?: number
}

/** A shop whose goods can go into shop windows. */
export interface ShowcaseShop {
  id: Id
  pic: string
  name: string
  /** The score. */
  exp: Amount
  monthSalesCount: number
  /** How many streamers work with the shop. */
  corCount: number
}

export const listBusinesses = (filter: BusinessFilter, pageNum: number, pageSize: number) =>
  request<ApiRows<ShowcaseShop>>({ url: path`/business/list/${pageNum}/${pageSize}`, method: 'POST', data: filter })

export const listBusinessTypes = () => request<ApiResponse<{ id: Id; gradeName: string }[]>>({ url: '/business/type/get' })

export const listStoreIndustries = () =>
  request<ApiResponse<{ id: Id; industry: string }[]>>({ url: '/business/get/storeIndustry', method: 'POST', data: {} })

export const listStoreRanges = () =>
  request<ApiResponse<{ id: Id; categoryName: string }[]>>({
    url: '/business/get/storeRange',
    method: 'POST',
    data: {},
  })

export const submitStoreApplication = (application: StoreApplicationForm) =>
  request<ApiResponse>({ url: '/business/add', method: 'POST', data: application })

/** `status` 0 means that the user has not applied, whatever `data` contains. */
export const getMyBusinessInfo = () => request<ApiResponse<StoreApplication | null> & { status: number }>({ url: '/business/businessInfo' })

/** Replies with the token for the console of the user's store. */
export const getBusinessToken = () => request<ApiResponse<string>>({ url: '/business/token', method: 'POST' })
