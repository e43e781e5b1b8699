import { ref } from 'vue'
import { followShop, getShopDetail, unfollowShop, type ShopRecord } from '@/api/shops'
import { isOk, type Id } from '@/app/core/request'

/** Empty until the shop is loaded. */
export type ShownShop = Partial<ShopRecord>

/** The record that a page shares with its header; the header writes the followers into it. */
export function useShop(shopId: Id = '') {
  const shop = ref<ShownShop>({})

  async function loadShop() {
    const reply = await getShopDetail(shopId).catch(() => null) // The request has shown why.
    if (isOk(reply) && reply?.data) shop.value = reply.data
  }
  return { shop, loadShop }
}

/** The servers send texts and numbers. */
export const isFollowed = ({ isFavorite }: ShownShop) => Number(isFavorite) === 1

/** Follows the shop or leaves it, and counts its followers anew. */
export async function toggleFollow(shop: ShownShop) {
  const id = shop.id!
  const wasFollowed = isFollowed(shop)
  const reply = await (wasFollowed ? unfollowShop(id) : followShop({ businessId: id })).catch(() => null)
  if (!isOk(reply)) return
  shop.isFavorite = wasFollowed ? '0' : '1'
  shop.fans = Number(shop.fans) + (wasFollowed ? -1 : 1)
}
