/** The mall's shops: their pages, followers and the user's own store application. */
import { request, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import type { ProductCard } from './goods'
import { joinIds, path, type Amount, type Code, type Flag, type SortOrder } from './values'

export interface ShopRecord {
  id: Id
  businessName: string
  /** The logo's address. */
  storeBannerId: string
  /** 1 自营店, 2 专营店, 3 旗舰店. */
  storeType: Code<1 | 2 | 3>
  isFavorite: Flag
  fans: number
  /** Pictures as JSON texts, joined with "^^^". */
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
  /** The search sends it empty, in place of `type`. */
  fType?: ''
  businessName?: string
  businessTypeId?: Id
}

/** 1 under review, 2 approved, 3 refused. Life-services stores use 0 for refused. */
export type AuditState = Code<0 | 1 | 2 | 3>

/** Who owns a store, and the account that gets its income. Pictures are addresses. */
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

/** What a user fills in to open a store in the mall. */
export interface StoreApplicationForm extends OwnerPapers {
  /** 1 is a person's store, any other a company's. */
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
  /** One of the three ids. */
  regionId: Id
  licenseAddress: string
}

export interface StoreApplication extends StoreApplicationForm {
  id: Id
  isAuditing: AuditState
  /** Why it was refused. */
  reason?: string
}

export const getBusinessInfo = (store: { id: Id }) =>
  request<ApiResponse<Pick<ShopRecord, 'businessName' | 'storeBannerId'>>>({
    url: '/business/info',
    method: 'POST',
    data: store,
  })

export const getShopDetail = (shopId: Id) => request<ApiResponse<ShopRecord>>({ url: path`/business/${shopId}` })

/** A shop sorts its goods into categories of its own, on two levels. */
export interface ShopCategory {
  shopCategoryId: Id
  shopCategoryName: string
  /** Second level only. */
  image?: string
  children?: ShopCategory[] | null
}

export const listShopCategories = (shopId: Id) => request<ApiResponse<ShopCategory[]>>({ url: path`/product/categoryByShop/${shopId}` })

/** All goods of a category at once. */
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

/** `status` 0: the user has not applied, whatever `data` holds. */
export const getMyBusinessInfo = () => request<ApiResponse<StoreApplication | null> & { status: number }>({ url: '/business/businessInfo' })

/** The token that opens the user's store. */
export const getBusinessToken = () => request<ApiResponse<string>>({ url: '/business/token', method: 'POST' })
