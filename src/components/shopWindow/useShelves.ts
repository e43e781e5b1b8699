import { computed, ref } from 'vue'
import { getProductCatalog } from '@/api/goods'
import { listMyShowcaseProducts, listSelectableProducts, type SelectableProductFilter } from '@/api/showcase'
import { listBusinesses } from '@/api/shops'
import { useLoaded } from '@/core/loaded'
import { usePagedList, type ListPage } from '@/core/pagedList'
import { needData, needList, type Id } from '@/core/request'
import { usePage } from '@/kit/page'

export type Shelf = 'goods' | 'shops' | 'recommended' | 'own'

/** The lists from which a window is filled, with what they are filtered and sorted by. */
export function useShelves({ isLive, liveId, from }: { isLive: boolean; liveId?: Id; from?: string }) {
  const { scrollTo } = usePage()

  const shelf = ref<Shelf>(isLive ? 'goods' : from ? 'own' : 'recommended')
  const shelves: Shelf[] = isLive ? ['goods', 'shops'] : from ? ['own'] : ['recommended', 'goods']

  /** The words of the recommendations stay while another list is shown. */
  const words = ref({ recommended: '', others: '' })
  const typed = computed({
    get: () => (shelf.value === 'recommended' ? words.value.recommended : words.value.others),
    set: (text) => (words.value[shelf.value === 'recommended' ? 'recommended' : 'others'] = text),
  })

  const catalog = useLoaded(async () => (from ? [] : ((await needData(getProductCatalog())).category ?? [])))
  const categories = computed(() => [{ categoryName: '推荐', categoryId: '' as Id }, ...(catalog.data.value ?? [])])

  /** The places of the chosen categories. */
  const category = ref({ goods: 0, shops: 0 })
  const idOf = (place: number) => categories.value[place]?.categoryId ?? ''
  const goodsSorts = ref<('ratio' | 'positiveCount')[]>([])
  const shopSorts = ref<string[]>([])
  const shopName = ref('')

  const readGoodsFilter = (): SelectableProductFilter => ({
    categoryIndex: category.value.goods,
    isShowcase: isLive ? '1' : '0',
    liveId,
    categoryId: idOf(category.value.goods),
    keywords: words.value.others,
    positiveCount: goodsSorts.value.includes('positiveCount') ? 'desc' : '',
    ratio: goodsSorts.value.includes('ratio') ? 'desc' : '',
  })
  const readRecommendedFilter = (): SelectableProductFilter => ({
    categoryIndex: 0,
    isShowcase: '1',
    ratio: '10',
    categoryId: '',
    keywords: words.value.recommended,
    positiveCount: '',
  })
  const readShopFilter = () => ({
    name: shopName.value,
    typeId: idOf(category.value.shops),
    sort: [...shopSorts.value],
    typeIndex: category.value.shops,
  })

  /** A list that keeps its filter for all its pages, whatever has been typed meanwhile. */
  function shelfOf<Row extends { id: Id }, Filter>(
    readFilter: () => Filter,
    ask: (filter: Filter, page: number, size: number) => Promise<ListPage<Row>>,
  ) {
    let filter = readFilter()
    const list = usePagedList((page, size) => ask(filter, page, size), { size: 16, id: ({ id }) => id, endsBelow: 0 })
    function restart() {
      filter = readFilter()
      return list.restart()
    }
    return { list, restart }
  }
  const askForGoods = async (filter: SelectableProductFilter, page: number, size: number) => ({
    rows: await needList(listSelectableProducts(filter, page, size)),
  })
  const lists = {
    goods: shelfOf(readGoodsFilter, askForGoods),
    recommended: shelfOf(readRecommendedFilter, askForGoods),
    shops: shelfOf(readShopFilter, listBusinesses),
    own: shelfOf(() => ({ prodName: words.value.others, priceSort: '' as const, soldNumSort: '' as const }), listMyShowcaseProducts),
  }

  for (const name of shelves) void lists[name].restart()

  function restart() {
    scrollTo(0)
    return lists[shelf.value].restart()
  }

  function show(name: Shelf) {
    words.value.others = ''
    shelf.value = name
    scrollTo(0)
  }

  function search() {
    if (shelf.value === 'shops') shopName.value = words.value.others
    void restart()
  }

  const chosenCategory = computed(() => category.value[shelf.value === 'shops' ? 'shops' : 'goods'])
  function chooseCategory(place: number) {
    category.value[shelf.value === 'shops' ? 'shops' : 'goods'] = place
    void restart()
  }

  /** Sorts are switched on and off; several go together, in the order in which they were switched on. */
  const sorts = computed(() => {
    const entry = <Code extends string>(active: Code[], text: string, code: Code) => ({
      text,
      isActive: active.includes(code),
      act() {
        const place = active.indexOf(code)
        if (place < 0) active.push(code)
        else active.splice(place, 1)
        void restart()
      },
    })
    if (shelf.value !== 'shops') return [entry(goodsSorts.value, '高佣金', 'ratio'), entry(goodsSorts.value, '好评多', 'positiveCount')]
    return [
      entry(shopSorts.value, '低价好卖', '1'),
      entry(shopSorts.value, '好评多', '2'),
      entry(shopSorts.value, '体验分高', '3'),
      entry(shopSorts.value, '高佣金', '5'),
    ]
  })

  return {
    shelf,
    show,
    goods: lists.goods.list,
    recommended: lists.recommended.list,
    shops: lists.shops.list,
    own: lists.own.list,
    typed,
    search,
    restart,
    catalog,
    categories,
    chosenCategory,
    chooseCategory,
    sorts,
  }
}
