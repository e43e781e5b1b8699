/** The goods of one warehouse, optionally filtered by category or keywords. */
import type { ProductCard } from '@/api/goods'
import { listWarehouseProducts } from '@/api/warehouse'
import { usePagedList } from '@/core/pagedList'
import { needList, type Id } from '@/core/request'

interface ShopGoodsFilter {
  shopId: Id
  categoryId?: Id
  keywords?: string
}

export const useShopGoods = (filter: () => ShopGoodsFilter) =>
  usePagedList<ProductCard>(
    async (page, size) => {
      const { shopId, categoryId = '', keywords = '' } = filter()
      const everything = {
        longitude: '',
        latitude: '',
        dis: '100',
        brandId: '',
        price: 'asc',
        soldNum: 'asc',
        priceRange: '0,10000000',
      } as const
      return { rows: await needList(listWarehouseProducts({ ...everything, shopId, categoryId, keywords }, page, size)) }
    },
    { size: 12, id: ({ id }) => id, untilEmpty: true },
  )
