/**
 * Records that pages share through the store. Those that belong to a single area are `unknown` here: the area reads and writes
 * each of them in one typed place, such as `currentStores` or `prodDraft`.
 */
import type { Id } from '../reply'

export interface UserInfo {
  userId?: Id
  userCode?: string
  userName?: string
  nickName?: string
  avatar?: string
  phonenumber?: string
  /** 1 while the mode for minors is on. */
  isTeen?: number
  /** 1 when the real name is verified. */
  isReal?: number
  trueName?: string
  point?: number
  fans?: number
  follow?: number
  [field: string]: unknown
}

/** The user's record in the housing service. */
export interface HouseUser {
  id?: Id
  username?: string
  avatar?: string
  phone?: string
}

export interface Position {
  latitude?: number
  longitude?: number
}

/** The location around which shops are listed. Coordinates come as numbers or as strings. */
export interface AddressInfo {
  longitude?: number | string
  latitude?: number | string
  address?: string
  /** Only for housing: the user has chosen the place on its home page. */
  isChosen?: boolean
}

/** A place picked on the map (type "1") or in the place search (type "2"). */
export interface MapPick extends Position {
  type?: '1' | '2'
  address?: string
  /** Type "1": the province and the city. */
  addressParams?: string
  /** Type "2": the place's name, and the city in which it was found. */
  activeAddress?: string
  city?: string
}

export interface ShopRemark {
  shopId: Id
  notes: string
}

export interface DealerStatus {
  /** 1 approved, 2 in review, 0 refused, 999 never applied. */
  status?: number
  [field: string]: unknown
}

export interface AppConfig {
  androidVersion?: string
  iosVersion?: string
  androidDownloadUrl?: string
  [field: string]: unknown
}
