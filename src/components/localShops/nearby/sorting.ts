import { computed, ref } from 'vue'
import type { NearbyFilter } from '@/api/localShops'
import type { SortEntry } from '@/components/list/SortBar.vue'

export type ShopSort = Pick<NearbyFilter, 'priceSort' | 'soldNum' | 'disSort'>

/** How each list sorts: the price directions that repeated taps go through, and whether choosing one order resets the others. */
const lists = {
  home: { prices: ['asc', 'desc'], isExclusive: true },
  category: { prices: ['asc', 'desc', undefined], isExclusive: false },
  results: { prices: ['desc', 'asc', undefined], isExclusive: false },
} as const satisfies Record<string, { prices: readonly ShopSort['priceSort'][]; isExclusive: boolean }>

type SortedList = keyof typeof lists

const PRICE_MARK = '/static/takeout/price_filter'
const texts = ['综合排序', '价格', '销量', '距离']

/** The sort order after a tap on an entry. */
function orderAfter(list: SortedList, order: ShopSort, index: number): ShopSort {
  const { prices, isExclusive } = lists[list]
  const steps: readonly ShopSort['priceSort'][] = prices
  const others = isExclusive ? {} : order
  if (index === 1) return { ...others, priceSort: steps[(steps.indexOf(order.priceSort) + 1) % steps.length] }
  if (index === 2) return { ...others, soldNum: isExclusive || !order.soldNum ? 'desc' : undefined }
  if (index === 3) return { ...others, disSort: isExclusive || !order.disSort ? 'asc' : undefined }
  return { ...others }
}

/** The sort row above a list of shops. */
export function useSorting(list: SortedList) {
  const order = ref<ShopSort>({})
  const entries = computed((): SortEntry[] => {
    const { priceSort, soldNum, disSort } = order.value
    const isPlain = !priceSort && !soldNum && !disSort
    const active = [isPlain || !lists[list].isExclusive, priceSort, soldNum, disSort]
    return texts.map((text, index) => ({
      text,
      isActive: !!active[index],
      ...(index === 1 && { icon: `${PRICE_MARK}${priceSort ? '_on' : ''}.png`, isTurned: priceSort === 'desc' }),
    }))
  })
  return {
    order,
    entries,
    choose(index: number) {
      // Above search results, the first entry does nothing.
      if (index || list !== 'results') order.value = orderAfter(list, order.value, index)
    },
    reset: () => (order.value = {}),
  }
}
