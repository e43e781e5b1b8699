import { computed, ref, type Ref } from 'vue'
import { usePagedList } from '@/core/pagedList'
import { dataOf, isSameId, type Id } from '@/core/request'
import type { BusEvents } from '@/kit/bus'
import { IN_USE } from '../categories/categorySides'
import { IN_WAREHOUSE, ON_SALE } from './shelf'
import type { ShelfRow, ShelfSide } from './shelfSides'

const PAGE = 16
const CATEGORIES = 20

/** The goods of one category and one tab. The categories are loaded first, and the first of them is chosen. */
export function useShelf<Row extends ShelfRow>(side: ShelfSide<Row>, words?: Ref<string>) {
  const tab = ref(ON_SALE)
  const categoryId = ref<Id>()
  /** Without categories, goods are asked for once the merchant wants to see some. */
  let isWanted = false

  const categories = usePagedList((pageNum, pageSize) => side.categories.list({ pageSize, pageNum, status: IN_USE }), {
    size: CATEGORIES,
    endsBelow: CATEGORIES,
    id: ({ shopCategoryId }) => shopCategoryId,
  })
  let firstCategories: Promise<void> | undefined
  async function needCategories() {
    await (firstCategories ??= categories.refresh())
    if (categories.rows.value.length || !categories.failed.value) return
    firstCategories = undefined
    throw new Error('The categories are not known')
  }
  const placeOf = (id?: Id) => categories.rows.value.findIndex(({ shopCategoryId }) => isSameId(shopCategoryId, id))
  const chosen = computed({
    get: () => placeOf(categoryId.value),
    set: (index) => (categoryId.value = categories.rows.value[index]?.shopCategoryId),
  })

  const goods = usePagedList(
    async (pageNum, pageSize) => {
      await needCategories()
      categoryId.value ??= categories.rows.value[0]?.shopCategoryId
      if (!categories.rows.value.length && !isWanted) return { rows: [] }
      return side.listGoods({
        pageSize,
        pageNum,
        status: tab.value,
        shopCategoryIds: categoryId.value || 0,
        ...(words && { prodName: words.value }),
      })
    },
    { size: PAGE, endsBelow: side.endsBelow, id: ({ prodId }) => prodId! },
  )

  function startAgain() {
    isWanted = true
    void goods.restart()
  }

  /** Goods can be sent straight on sale, and the operator still look at them first. */
  async function areOnSale({ status, shopCategoryIds = 0, prodName, pic }: BusEvents['goodsSaved']) {
    if (status !== ON_SALE) return false
    const found = await dataOf(side.listGoods({ pageSize: PAGE, pageNum: 1, status, shopCategoryIds, prodName }), { quiet: true })
    return !!found?.some((row) => row.pic === pic)
  }
  async function loadCategoriesTo(id?: Id) {
    await categories.refresh()
    let known = 0
    while (placeOf(id) < 0 && categories.rows.value.length > known) {
      known = categories.rows.value.length
      await categories.loadMore()
    }
  }
  /**
   * Turns to where goods stand that have just been saved, maybe in a category that is as new. Resolves with whether that
   * is another place than before. Goods that were changed from a search leave the list below it where it was.
   */
  async function findSaved(saved: BusEvents['goodsSaved']) {
    const isElsewhere = saved.prodId && !goods.rows.value.some(({ prodId }) => isSameId(prodId, saved.prodId))
    firstCategories = loadCategoriesTo(saved.shopCategoryIds)
    if (isElsewhere) return false
    const status = (await areOnSale(saved)) ? ON_SALE : IN_WAREHOUSE
    if (status === tab.value && isSameId(saved.shopCategoryIds, categoryId.value)) return false
    tab.value = status
    categoryId.value = saved.shopCategoryIds
    return true
  }
  return {
    tab,
    chosen,
    names: computed(() => categories.rows.value.map(({ shopCategoryName }) => shopCategoryName)),
    goods,
    startAgain,
    findSaved,
    /** Called near the end of the names. */
    loadMoreCategories: () => (categories.failed.value ? categories.retry() : categories.loadMore()),
  }
}
