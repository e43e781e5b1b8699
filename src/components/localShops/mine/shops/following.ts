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

/** The id of the card whose menu is open: one at a time, and the back key closes it. */
export function useOpenMenu() {
  const openMenu = ref<Id>()
  closeOnBack(
    () => openMenu.value !== undefined,
    () => (openMenu.value = undefined),
  )
  return openMenu
}
