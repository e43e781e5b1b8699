import { ref } from 'vue'
import { followCityShop, unfollowCityShop } from '@/api/lifeServicesAccount'
import { followTakeoutShop, unfollowTakeoutShop } from '@/api/takeoutAccount'
import { closeOnBack } from '@/components/popup/closeOnBack'
import type { ApiResponse, Id } from '@/core/request'
import type { ShopArea } from '../../nearby/shopPlace'

interface Following {
  follow: (shop: { businessId: Id }) => Promise<ApiResponse>
  unfollow: (shopId: Id) => Promise<ApiResponse>
}

export const followings: Record<ShopArea, Following> = {
  takeout: { follow: followTakeoutShop, unfollow: unfollowTakeoutShop },
  lifeServices: { follow: followCityShop, unfollow: unfollowCityShop },
}

/** Tells lists below the page of a shop that the person has followed or left it there. */
export const followEvent = (area: ShopArea) => `${area}ShopFollowed` as const
export interface FollowChange {
  shopId: Id
  follows: boolean
}

/** The id of the card whose menu is open: one at a time, and the back key closes it. */
export function useOpenMenu() {
  const openMenu = ref<Id>()
  closeOnBack(
    () => openMenu.value !== undefined,
    () => (openMenu.value = undefined),
  )
  return openMenu
}
