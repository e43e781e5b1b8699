/*
 * Registers three endpoints for the shops a signed-in user follows: a list with a preview of
 * goods, and two that set or clear the special mark. A list request filters the user's follows by
 * shop name, store type and `type`, sorts them by follow time, then joins each one with its shop
 * and newest goods. The lookups run anew on each request, with nothing kept between calls.
 */
import type { FollowedShop } from '@/api/shops'
import type { Platform } from '../../../platform'
import { ok } from '../../../replies'
import { formatTime } from '../../../times'
import { liveRooms } from '../../live/records/liveRooms'
import { followedShops, ON_SALE, products, shops, type FollowedShop as Follow } from '../records/goods'
import { toCard } from './goods'

const NEW_WITHIN = 14 * 24 * 3600_000
const SHOWN_GOODS = 6

/** Lists the shops that a user follows, latest first. Following and unfollowing are in `buyer/shops`. */
export function serveShopFollows({ api, db, schedule }: Platform) {
  /** A shop's goods on sale, newest first. */
  const goodsOf = (shopId: number) =>
    db(products)
      .list({ shopId, status: ON_SALE })
      .sort((a, b) => b.createdAt - a.createdAt)

  /** Filters of the list by `type`: 1 all, 2 with new goods, 3 special follows, 4 live now. */
  const typeFilters: Record<string, (follow: Follow) => unknown> = {
    // Since `goodsOf` sorts newest first, its first entry decides. A shop with nothing on sale
    // counts as time 0, which is far older than the 14 days and so fails.
    2: ({ shopId }) => (goodsOf(shopId)[0]?.createdAt ?? 0) > schedule.now() - NEW_WITHIN,
    3: ({ isSpecial }) => isSpecial,
    4: ({ shopId }) => {
      const ownerId = db(shops).get(shopId)?.ownerId
      return !!ownerId && db(liveRooms).find({ userId: ownerId, liveStatus: 1 })
    },
  }

  api.post('/business/favorite/list', 'user', ({ user, text }) => {
    const found = db(followedShops)
      .list({ userId: user.id })
      .filter((follow) => {
        // A follow whose shop no longer exists makes the first test undefined and is dropped here.
        // Empty text matches any name or store type, and a `type` without an entry, such as 1,
        // filters nothing.
        const shop = db(shops).get(follow.shopId)
        return (
          shop?.businessName.toLowerCase().includes(text('businessName').toLowerCase()) &&
          ['', String(shop.storeType)].includes(text('businessTypeId')) &&
          (typeFilters[text('type')]?.(follow) ?? true)
        )
      })
    return ok<FollowedShop[]>(
      found
        .sort((a, b) => b.createdAt - a.createdAt)
        .map(({ shopId, isSpecial, createdAt }) => {
          // Follows without a shop were dropped by the filter above, so this lookup finds one.
          const { businessName, storeBannerId } = db(shops).need(shopId, '')
          return {
            id: shopId,
            businessName,
            storeBannerId,
            isFavoriteSpecial: isSpecial ? 2 : 1,
            favoriteTime: formatTime(createdAt),
            productList: goodsOf(shopId).slice(0, SHOWN_GOODS).map(toCard),
          }
        }),
    )
  })

  // A shop that the user doesn't follow is left alone: no follow is created, and the reply is
  // still a success.
  const setSpecial = (userId: number, shopId: number, isSpecial: boolean) => {
    const follow = db(followedShops).find({ userId, shopId })
    if (follow) follow.isSpecial = isSpecial
    return ok(null)
  }
  api.post('/business/favorite/special', 'user', ({ user, number }) => setSpecial(user.id, number('businessId'), true))
  api.post('/business/favorite/special/del/:businessId', 'user', ({ user, number }) => setSpecial(user.id, number('businessId'), false))
}
