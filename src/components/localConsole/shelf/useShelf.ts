import { computed, ref, type Ref } from 'vue'
import { usePagedList } from '@/core/pagedList'
import { dataOf, isSameId, type Id } from '@/core/request'
import type { BusEvents } from '@/kit/bus'
import { IN_USE } from '../categories/categorySides'
import { IN_WAREHOUSE, ON_SALE } from './shelf'
import type { ShelfRow, ShelfSide } from './shelfSides'

const PAGE_SIZE = 16
const CATEGORY_PAGE_SIZE = 20

/** The goods of one category and one tab. The categories are loaded first, and the first one is chosen. */
export function useShelf<Row extends ShelfRow>(side: ShelfSide<Row>, keywords?: Ref<string>) {
  const tab = ref(ON_SALE)
  const categoryId = ref<Id>()
  /** True once the merchant has chosen a tab or a category. Until then, a shop without categories requests no goods. */
  let hasUserChosen = false

  const categories = usePagedList((pageNum, pageSize) => side.categories.list({ pageSize, pageNum, status: IN_USE }), {
    size: CATEGORY_PAGE_SIZE,
    endsBelow: CATEGORY_PAGE_SIZE,
    id: ({ shopCategoryId }) => shopCategoryId,
  })
  let firstCategories: Promise<void> | undefined
  async function ensureCategories() {
    await (firstCategories ??= categories.refresh())
    if (categories.rows.value.length || !categories.failed.value) return
    firstCategories = undefined
    throw new Error('The categories could not be loaded')
  }
  const indexOfCategory = (id?: Id) => categories.rows.value.findIndex(({ shopCategoryId }) => isSameId(shopCategoryId, id))
  const chosen = computed({
    get: () => indexOfCategory(categoryId.value),
    set: (index) => (categoryId.value = categories.rows.value[index]?.shopCategoryId),
  })

  const goods = usePagedList(
    async (pageNum, pageSize) => {
      await ensureCategories()
      categoryId.value ??= categories.rows.value[0]?.shopCategoryId
      if (!categories.rows.value.length && !hasUserChosen) return { rows: [] }
      return side.listGoods({
        pageSize,
        pageNum,
        status: tab.value,
        shopCategoryIds: categoryId.value || 0,
        ...(keywords && { prodName: keywords.value }),
      })
    },
    { size: PAGE_SIZE, endsBelow: side.endsBelow, id: ({ prodId }) => prodId! },
  )

  function startAgain() {
    hasUserChosen = true
    void goods.restart()
  }

  /** Goods that were put on sale may still have to be reviewed by the operator first. */
  async function isOnSale({ status, shopCategoryIds = 0, prodName, pic }: BusEvents['goodsSaved']) {
    if (status !== ON_SALE) return false
    const found = await dataOf(side.listGoods({ pageSize: PAGE_SIZE, pageNum: 1, status, shopCategoryIds, prodName }), { quiet: true })
    return !!found?.some((row) => row.pic === pic)
  }
  async function loadCategoriesUpTo(id?: Id) {
    await categories.refresh()
    let loadedCount = 0
    while (indexOfCategory(id) < 0 && categories.rows.value.length > loadedCount) {
      loadedCount = categories.rows.value.length
      await categories.loadMore()
    }
  }
  /**
   * Switches to the tab and category of goods that have just been saved, even if the category is new. Resolves with true if
   * another tab or category is now chosen. Goods that were edited in a search leave the list below it as it was.
   */
  async function switchToSaved(saved: BusEvents['goodsSaved']) {
    const isElsewhere = saved.prodId && !goods.rows.value.some(({ prodId }) => isSameId(prodId, saved.prodId))
    firstCategories = loadCategoriesUpTo(saved.shopCategoryIds)
    if (isElsewhere) return false
    const status = (await isOnSale(saved)) ? ON_SALE : IN_WAREHOUSE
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
    switchToSaved,
    /** Called near the end of the category names. */
    loadMoreCategories: () => (categories.failed.value ? categories.retry() : categories.loadMore()),
  }
}
