import type { ShopRecord } from '@/api/shops'
import type { UserCounters } from '@/api/user'
import type { Platform } from '../../../platform'
import { ok } from '../../../replies'
import { browsedProducts, categories, favouriteProducts, followedShops, ON_SALE, products, shops } from '../records/goods'

/** The mall's shops, as buyers see them. */
export function serveMallShops({ api, db, schedule }: Platform) {
  api.get('/business/:shopId', 'anyone', ({ user, text }) => {
    const shop = db(shops).need(text('shopId'), '店铺不存在', { isAuditing: 2 })
    const { ownerId: _, earlierFans, ...shown } = shop
    const isFollowed = user && db(followedShops).find({ userId: user.id, shopId: shop.id })
    const fans = earlierFans + db(followedShops).count({ shopId: shop.id })
    return ok<ShopRecord>({ ...shown, isFavorite: isFollowed ? '1' : '0', fans })
  })

  api.post('/business/info', 'anyone', ({ text }) => {
    const { id, businessName, storeBannerId } = db(shops).need(text('id'), '店铺不存在')
    return ok({ id, businessName, storeBannerId })
  })

  api.post('/business/favorite/add', 'user', ({ user, text }) => {
    const shop = db(shops).need(text('businessId'), '店铺不存在')
    const follow = { userId: user.id, shopId: shop.id }
    if (!db(followedShops).find(follow)) db(followedShops).add({ ...follow, isSpecial: false, createdAt: schedule.now() })
    return ok(null, '关注成功')
  })

  api.delete('/business/favorite/del/:shopIds', 'user', ({ user, list }) => {
    const ids = list('shopIds').map(Number)
    db(followedShops).removeAll(({ userId, shopId }) => userId === user.id && ids.includes(shopId))
    return ok(null, '已取消关注')
  })

  api.get('/user/getData', 'user', ({ user }) => {
    const own = { userId: user.id }
    return ok<UserCounters>({
      productFavouriteNumber: db(favouriteProducts).count(own),
      businessFavouriteNumber: db(followedShops).count(own),
      browseNumber: db(browsedProducts).count(own),
    })
  })

  /** A shop's category tree: the top and lowest levels of the mall's categories, where the shop has goods on sale. */
  const shopTree = (shopId: number) => {
    const leaves = new Set(
      db(products)
        .list({ shopId, status: ON_SALE })
        .map(({ categoryId }) => categoryId),
    )
    const toNode = (id: number, children: object[]) => {
      const { categoryName, image } = db(categories).need(id, '')
      return { shopCategoryId: id, shopCategoryName: categoryName, image, children }
    }
    return db(categories)
      .list({ parentId: 0 })
      .map((top) => {
        const secondLevelIds = db(categories)
          .list({ parentId: top.id })
          .map(({ id }) => id)
        return toNode(
          top.id,
          db(categories)
            .list(({ id, parentId }) => secondLevelIds.includes(parentId) && leaves.has(id))
            .map(({ id }) => toNode(id, [])),
        )
      })
      .filter(({ children }) => children.length)
  }

  api.get('/product/categoryByShop/:shopId', 'anyone', ({ number }) => ok(shopTree(number('shopId'))))
}
