/** What can be searched, each with its history, its suggestions and its results page. */
import * as api from '@/api/search'

type LoadKeywords = typeof api.listProductSearchHistory

interface SearchHistory {
  list: LoadKeywords
  remove: typeof api.delProductSearchHistory
  /** For servers that don't save typed searches themselves. */
  add?: typeof api.addHouseSearchHistory
}

const productHistory: SearchHistory = { list: api.listProductSearchHistory, remove: api.delProductSearchHistory }
const orderHistory: SearchHistory = { list: api.listOrderSearchHistory, remove: api.delOrderSearchHistory }

export interface SearchTarget {
  /** The results page. A target without one is only searched from its own list. */
  resultsPage?: string
  /** Query parameters for the results page. */
  resultParams?: readonly ('keyword' | 'shopId' | 'liveId')[]
  history: SearchHistory
  /** Absent if there are only suggestions for the mall's goods, which don't fit here. */
  listGuesses?: LoadKeywords
  listHints?: typeof api.listProductSearchHints
}

const usual: SearchTarget = {
  history: productHistory,
  listGuesses: api.listProductSearchGuesses,
  listHints: api.listProductSearchHints,
}

const withoutSuggestions = { listGuesses: undefined, listHints: undefined }

const targets: Record<string, Partial<SearchTarget>> = {
  product: { resultsPage: '/pages/productList/index' },
  shoppingCart: {
    resultsPage: '/pages/shoppingCart/shoppingCartSearchPage',
    history: { list: api.listBasketSearchHistory, remove: api.delBasketSearchHistory },
  },
  shopProduct: { resultsPage: '/pages/shop/searchResult', resultParams: ['keyword', 'shopId'] },
  orderList: { resultsPage: '/pagesA/orderList/orderSearchPage', history: orderHistory },
  agentOrderList: {
    resultsPage: '/pagesA/orderList/orderSearchPage',
    history: { list: api.listDealerOrderSearchHistory, remove: api.delDealerOrderSearchHistory },
  },
  warehouseOrderList: { resultsPage: '/pagesA/orderList/orderSearchPage', history: orderHistory },
  myFootprint: {
    resultsPage: '/pagesA/myFootprint/searchDetail',
    resultParams: ['keyword'],
    history: { list: api.listFootprintSearchHistory, remove: api.delFootprintSearchHistory },
  },
  follow: {
    resultsPage: '/pagesA/follow/searchList',
    resultParams: ['keyword'],
    history: { list: api.listBusinessSearchHistory, remove: api.delBusinessSearchHistory },
  },
  collection: { resultsPage: '/pagesA/collection/searchCollection', resultParams: ['keyword'] },
  warehouseIndex: { resultsPage: '/pagesA/warehouse/applicaSearchList', resultParams: ['keyword'] },
  warehouseClassify: { resultsPage: '/pagesA/warehouse/applicaSearchList', resultParams: ['keyword', 'shopId'] },
  living: { resultsPage: '/pagesA/live/liveRoomSearchResult/index' },
  warehouseMyStore: { resultsPage: '/pagesA/warehouse/myStore/orderSearch' },
  warehouseProdMyStore: { resultsPage: '/pagesA/warehouse/myStore/prodSearch' },
  myStoreOrder: { resultsPage: '/pagesA/myStore/orderSearch' },
  myStoreProd: { resultsPage: '/pagesA/myStore/prodSearch' },
  shopwindowSelection: { resultsPage: '/pagesA/mine/shopwindow/selectionSearch' },
  liveShopwindowSelection: { resultsPage: '/pagesA/live/shopwindow/selectionSearch', resultParams: ['liveId'] },
  information: {
    resultsPage: '/pagesA/dynamics/informationSearch',
    history: { list: api.listInformationSearchHistory, remove: api.delInformationSearchHistory },
  },
  takeoutIndex: {
    resultsPage: '/pagesA/takeout/searchPage/index',
    history: { list: api.listTakeoutSearchHistory, remove: api.delTakeoutSearchHistory },
    listGuesses: api.listTakeoutSearchGuesses,
    listHints: api.listTakeoutSearchHints,
  },
  takeoutSellerProd: { resultsPage: '/pagesA/takeoutSeller/shopManageListSearch' },
  lifeServicesIndex: { resultsPage: '/pagesA/lifeServices/searchPage/index', ...withoutSuggestions },
  lifeServicesSellerProd: { resultsPage: '/pagesA/lifeServicesSeller/shopManageListSearch', ...withoutSuggestions },
  house: {
    resultsPage: '/pagesA/house/searchPage/index',
    history: { list: api.listHouseSearchHistory, remove: api.delHouseSearchHistory, add: api.addHouseSearchHistory },
    listGuesses: api.listHouseSearchGuesses,
    listHints: undefined,
  },
}

/** Unknown targets are searched like the mall's goods. */
export const findSearchTarget = (name: string): SearchTarget => ({
  ...usual,
  ...(Object.hasOwn(targets, name) ? targets[name] : undefined),
})
