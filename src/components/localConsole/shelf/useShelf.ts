import { computed, ref, type Ref } from 'vue'
import { usePagedList } from '@/core/pagedList'
import { isSameId, type Id } from '@/core/request'
import { IN_USE } from '../categories/categorySides'
import { IN_WAREHOUSE, ON_SALE } from './shelf'
import type { ShelfRow, ShelfSide } from './shelfSides'

const CATEGORIES = 20

/** The goods of one category and one tab. The categories are loaded first, and the first of them is chosen. */
export function useShelf<Row extends ShelfRow>(side: ShelfSide<Row>, words?: Ref<string>) {
  const tab = ref(ON_SALE)
  const chosen = ref(0)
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

  const goods = usePagedList(
    async (pageNum, pageSize) => {
      await needCategories()
      const category = categories.rows.value[chosen.value]
      if (!category && !isWanted) return { rows: [] }
      return side.listGoods({
        pageSize,
        pageNum,
        status: tab.value,
        shopCategoryIds: category?.shopCategoryId || 0,
        ...(words && { prodName: words.value }),
      })
    },
    { size: 16, endsBelow: side.endsBelow, id: ({ prodId }) => prodId! },
  )

  function startAgain() {
    isWanted = true
    void goods.restart()
  }
  /** Goods that have just been saved, maybe in a category that is as new. */
  async function showSaved(categoryId?: Id) {
    tab.value = IN_WAREHOUSE
    await (firstCategories = categories.refresh())
    const placeOf = () => categories.rows.value.findIndex(({ shopCategoryId }) => isSameId(shopCategoryId, categoryId))
    let known = 0
    while (placeOf() < 0 && categories.rows.value.length > known) {
      known = categories.rows.value.length
      await categories.loadMore()
    }
    chosen.value = Math.max(0, placeOf())
    startAgain()
  }
  return {
    tab,
    chosen,
    names: computed(() => categories.rows.value.map(({ shopCategoryName }) => shopCategoryName)),
    goods,
    startAgain,
    showSaved,
    /** Called near the end of the names. */
    loadMoreCategories: () => (categories.failed.value ? categories.retry() : categories.loadMore()),
  }
}
