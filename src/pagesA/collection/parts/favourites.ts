import { favouriteProduct, type FavouriteProduct } from '@/api/goods'
import type { ManagedKind } from '@/components/list/managed/useManagedList'
import { joinIds } from '@/api/values'
import { toast } from '@/kit/feedback'
import { nav } from '@/kit/nav'

export const favouritesKind: ManagedKind<FavouriteProduct> = {
  unit: '件宝贝',
  action: '删除',
  missingText: '请选择删除商品',
  doneText: '删除成功',
  idOf: ({ prodId }) => prodId,
  remove: (ids) => favouriteProduct({ prodId: joinIds(ids) }),
  canSelectAll: true,
}

export const openGoods = ({ id, status }: FavouriteProduct) =>
  Number(status) === 3 ? toast('该商品已下架') : nav.push('/pages/commodity/index', { ids: id })

export const openShop = ({ shopId }: FavouriteProduct) => nav.push('/pages/shop/product', { shopId })

export const findSimilar = ({ pic, prodName, oriPrice, categoryId }: FavouriteProduct) =>
  nav.push('/pagesA/collection/similarRecommend', { pic, prodName, oriPrice, categoryId })
