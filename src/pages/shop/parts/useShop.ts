import { reactive } from 'vue'
import { followShop, getShopDetail, unfollowShop, type ShopRecord } from '@/api/shops'
import { useLoaded } from '@/core/loaded'
import { isSameId, isTaken, needReply, type Id } from '@/core/request'

/** Empty until the shop is loaded. */
export type ShownShop = Partial<ShopRecord>

let latest: ShownShop = {}

/**
 * The record that the pages of a shop share: its header stands still while they change, and who follows the shop
 * on one of them does so on all.
 */
export function useShop(shopId: Id = '') {
  if (!isSameId(latest.id, shopId)) latest = reactive({})
  const shop = latest
  const loaded = useLoaded(async () => {
    const { data } = await needReply(getShopDetail(shopId))
    // What the server leaves out now is over: the last one to look may have been another user, who followed the shop.
    for (const field of Object.keys(shop) as (keyof ShownShop)[]) delete shop[field]
    Object.assign(shop, data)
  })
  return { shop, loaded }
}

/** The servers send texts and numbers. */
export const isFollowed = ({ isFavorite }: ShownShop) => Number(isFavorite) === 1

/** Follows the shop or leaves it, and counts its followers anew. */
export async function toggleFollow(shop: ShownShop) {
  const id = shop.id!
  const wasFollowed = isFollowed(shop)
  if (!(await isTaken(wasFollowed ? unfollowShop(id) : followShop({ businessId: id })))) return
  shop.isFavorite = wasFollowed ? '0' : '1'
  shop.fans = Number(shop.fans ?? 0) + (wasFollowed ? -1 : 1)
}
