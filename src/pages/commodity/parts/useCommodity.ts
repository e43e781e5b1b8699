import { computed, ref, shallowRef } from 'vue'
import { getDealerProductDetail, listDealerProductComments } from '@/api/dealer'
import { favouriteProduct, getProductDetail, listProducts, type ProductCard, type ProductDetail, type ProductFilter } from '@/api/goods'
import { listProductComments, type ProdComment } from '@/api/reviews'
import { getWarehouseProductDetail, listWarehouseProductComments } from '@/api/warehouse'
import { useLoaded, useRetriedLoad } from '@/core/loaded'
import { usePagedList } from '@/core/pagedList'
import { iconCircleOutlined } from '@/core/pictures'
import { dataOf, isOk, isSameId, succeeds, needData } from '@/core/request'
import { toast } from '@/kit/feedback'

/** Query parameters of the product page. */
export interface CommodityQuery {
  ids?: string
  /** "wareHouse" and "agent" select whose reviews are shown. "wareHouse" also selects the goods record. */
  type?: string
  isAgent?: string
  /** Warehouse goods only: the stock that their list showed. */
  totalStocks?: string
}

const noFilter: ProductFilter = { keywords: '', price: '', soldNum: '', priceRange: '', brandId: '', categoryId: '' }

/** Loads a goods record and everything that the product page shows around it. */
export function useCommodity({ ids: prodId = '', type, isAgent: agentFlag, totalStocks }: CommodityQuery) {
  const isWarehouse = type === 'wareHouse'
  const isAgent = !!agentFlag
  const getDetail = isWarehouse ? getWarehouseProductDetail : isAgent ? getDealerProductDetail : getProductDetail
  const listComments = isWarehouse ? listWarehouseProductComments : type === 'agent' ? listDealerProductComments : listProductComments

  const goods = shallowRef<ProductDetail>()
  /** If the warehouse's list showed no stock, the goods are not requested at all. */
  const isListedEmpty = isWarehouse && Number(totalStocks) === 0
  const isFavourite = ref(false)
  const isSoldOut = computed(() => !!goods.value && !goods.value.skuList?.some(({ actualStocks }) => actualStocks > 0))

  const reviews = shallowRef<{ total: number; rows: ProdComment[] }>()
  const shopGoods = shallowRef<ProductCard[]>([])
  const isOther = ({ id }: ProductCard) => !isSameId(id, prodId)
  const recommendations = usePagedList(
    async (page, size) => {
      const { code, data } = await listProducts({ ...noFilter, categoryId: goods.value?.categoryId }, page, size)
      return { code, rows: data?.data ?? [], total: data?.total }
    },
    { size: 12, id: ({ id }) => id },
  )

  const reviewsLoad = useRetriedLoad(async () => {
    const reply = await listComments({ prodId }, 1, 10).catch(() => null)
    if (!isOk(reply)) return false
    reviews.value = { total: reply!.total, rows: reply!.rows ?? [] }
    return true
  })
  async function loadShopGoods(shopId: ProductDetail['shopId']) {
    const found = await dataOf(listProducts({ ...noFilter, shopId }, 1, 10), { quiet: true })
    if (found) shopGoods.value = (found.data ?? []).filter(isOther).slice(0, 6)
  }

  const loaded = useLoaded(async () => {
    if (isListedEmpty) return toast('该商品库存为0')
    goods.value = await needData(getDetail(prodId))
    isFavourite.value = !!goods.value.favorite
    void reviewsLoad.load()
    if (!isAgent) void loadShopGoods(goods.value.shopId)
    if (!isAgent) void recommendations.refresh()
  })

  /** Adds the goods to the favourites, or removes them. */
  async function collect() {
    if (!goods.value) return
    if (!(await succeeds(favouriteProduct({ prodId, shopId: String(goods.value.shopId) })))) return
    // The server toggles its own state, which another page may have changed meanwhile.
    const fresh = await dataOf(getDetail(prodId), { quiet: true })
    isFavourite.value = fresh ? !!fresh.favorite : !isFavourite.value
    toast(isFavourite.value ? '收藏成功' : '收藏取消', 2000, iconCircleOutlined)
  }

  return {
    prodId,
    isWarehouse,
    isAgent,
    goods,
    isListedEmpty,
    loaded,
    isFavourite,
    isSoldOut,
    reviews,
    reviewsLoad,
    shopGoods,
    recommendations,
    isOther,
    collect,
  }
}
