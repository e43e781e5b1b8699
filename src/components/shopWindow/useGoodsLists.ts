import { computed, ref } from 'vue'
import { getProductCatalog } from '@/api/goods'
import { listMyShowcaseProducts, listSelectableProducts, type SelectableProductFilter } from '@/api/showcase'
import { listBusinesses } from '@/api/shops'
import { useLoaded } from '@/core/loaded'
import { usePagedList, type ListPage } from '@/core/pagedList'
import { needData, needList, type Id } from '@/core/request'
import { usePage } from '@/kit/page'

export type ListName = 'goods' | 'shops' | 'recommended' | 'own'

/** The lists of goods and shops from which a window is filled, with their filters and sorting. */
export function useGoodsLists({ isLive, liveId, from }: { isLive: boolean; liveId?: Id; from?: string }) {
  const { scrollTo } = usePage()

  const currentList = ref<ListName>(isLive ? 'goods' : from ? 'own' : 'recommended')
  const listNames: ListName[] = isLive ? ['goods', 'shops'] : from ? ['own'] : ['recommended', 'goods']

  /** The typed keywords. Those for recommendations are kept while another list is shown. */
  const keywords = ref({ recommended: '', others: '' })
  const typed = computed({
    get: () => (currentList.value === 'recommended' ? keywords.value.recommended : keywords.value.others),
    set: (text) => (keywords.value[currentList.value === 'recommended' ? 'recommended' : 'others'] = text),
  })

  const catalog = useLoaded(async () => (from ? [] : ((await needData(getProductCatalog())).category ?? [])))
  const categories = computed(() => [{ categoryName: '推荐', categoryId: '' as Id }, ...(catalog.data.value ?? [])])

  /** The positions of the chosen categories. */
  const category = ref({ goods: 0, shops: 0 })
  const categoryIdOf = (index: number) => categories.value[index]?.categoryId ?? ''
  const goodsSorts = ref<('ratio' | 'positiveCount')[]>([])
  const shopSorts = ref<string[]>([])
  const shopName = ref('')

  const readGoodsFilter = (): SelectableProductFilter => ({
    categoryIndex: category.value.goods,
    isShowcase: isLive ? '1' : '0',
    liveId,
    categoryId: categoryIdOf(category.value.goods),
    keywords: keywords.value.others,
    positiveCount: goodsSorts.value.includes('positiveCount') ? 'desc' : '',
    ratio: goodsSorts.value.includes('ratio') ? 'desc' : '',
  })
  const readRecommendedFilter = (): SelectableProductFilter => ({
    categoryIndex: 0,
    isShowcase: '1',
    ratio: '10',
    categoryId: '',
    keywords: keywords.value.recommended,
    positiveCount: '',
  })
  const readShopFilter = () => ({
    name: shopName.value,
    typeId: categoryIdOf(category.value.shops),
    sort: [...shopSorts.value],
    typeIndex: category.value.shops,
  })

  /** A list that uses the same filter for all its pages, whatever the user types in the meantime. */
  function createList<Row extends { id: Id }, Filter>(
    readFilter: () => Filter,
    request: (filter: Filter, page: number, size: number) => Promise<ListPage<Row>>,
  ) {
    let filter = readFilter()
    const list = usePagedList((page, size) => request(filter, page, size), { size: 16, id: ({ id }) => id, endsBelow: 0 })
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
    goods: createList(readGoodsFilter, askForGoods),
    recommended: createList(readRecommendedFilter, askForGoods),
    shops: createList(readShopFilter, listBusinesses),
    own: createList(() => ({ prodName: keywords.value.others, priceSort: '' as const, soldNumSort: '' as const }), listMyShowcaseProducts),
  }

  for (const name of listNames) void lists[name].restart()

  function restart() {
    scrollTo(0)
    return lists[currentList.value].restart()
  }

  function show(name: ListName) {
    keywords.value.others = ''
    currentList.value = name
    scrollTo(0)
  }

  function search() {
    if (currentList.value === 'shops') shopName.value = keywords.value.others
    void restart()
  }

  const chosenCategory = computed(() => category.value[currentList.value === 'shops' ? 'shops' : 'goods'])
  function chooseCategory(index: number) {
    category.value[currentList.value === 'shops' ? 'shops' : 'goods'] = index
    void restart()
  }

  /** Each sort can be switched on and off. Active ones are combined in the sequence in which they were switched on. */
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
    if (currentList.value !== 'shops')
      return [entry(goodsSorts.value, '高佣金', 'ratio'), entry(goodsSorts.value, '好评多', 'positiveCount')]
    return [
      entry(shopSorts.value, '低价好卖', '1'),
      entry(shopSorts.value, '好评多', '2'),
      entry(shopSorts.value, '体验分高', '3'),
      entry(shopSorts.value, '高佣金', '5'),
    ]
  })

  return {
    currentList,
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
