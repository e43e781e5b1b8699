import { ref } from 'vue'
import { followCityShop, unfollowCityShop } from '@/api/lifeServicesAccount'
import { followTakeoutShop, unfollowTakeoutShop } from '@/api/takeoutAccount'
import { closeOnBack } from '@/components/popup/closeOnBack'
import type { ApiResponse, Id } from '@/core/request'
import type { ShopArea } from '../../nearby/shopPlace'

interface FollowEndpoints {
  follow: (shop: { businessId: Id }) => Promise<ApiResponse>
  unfollow: (shopId: Id) => Promise<ApiResponse>
}

export const followEndpoints: Record<ShopArea, FollowEndpoints> = {
  takeout: { follow: followTakeoutShop, unfollow: unfollowTakeoutShop },
  lifeServices: { follow: followCityShop, unfollow: unfollowCityShop },
}

/** The event that tells the lists below a shop's page that the shop was followed or unfollowed there. */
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
