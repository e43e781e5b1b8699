import { reactive } from 'vue'
import { followShop, getShopDetail, unfollowShop, type ShopRecord } from '@/api/shops'
import { useLoaded } from '@/core/loaded'
import { isSameId, succeeds, needReply, type Id } from '@/core/request'

/** Empty until the shop is loaded. */
export type ShownShop = Partial<ShopRecord>

let latest: ShownShop = {}

/**
 * The record that all pages of a shop share. The header does not change when another page opens, and following the shop on one
 * page shows on all.
 */
export function useShop(shopId: Id = '') {
  if (!isSameId(latest.id, shopId)) latest = reactive({})
  const shop = latest
  const loaded = useLoaded(async () => {
    const { data } = await needReply(getShopDetail(shopId))
    // Removes fields that the server no longer sends: they may belong to an earlier user, who followed the shop.
    for (const field of Object.keys(shop) as (keyof ShownShop)[]) delete shop[field]
    Object.assign(shop, data)
  })
  return { shop, loaded }
}

/** The servers send this field as a string or a number. */
export const isFollowed = ({ isFavorite }: ShownShop) => Number(isFavorite) === 1

/** Follows or unfollows the shop, and updates its number of followers. */
export async function toggleFollow(shop: ShownShop) {
  const id = shop.id!
  const wasFollowed = isFollowed(shop)
  if (!(await succeeds(wasFollowed ? unfollowShop(id) : followShop({ businessId: id })))) return
  shop.isFavorite = wasFollowed ? '0' : '1'
  shop.fans = Number(shop.fans ?? 0) + (wasFollowed ? -1 : 1)
}
