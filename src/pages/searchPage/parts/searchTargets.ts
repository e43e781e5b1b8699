/** What can be searched: whose history shows, who suggests keywords, and which page has the results. */
import * as api from '@/api/search'

type LoadKeywords = typeof api.listProductSearchHistory

interface SearchHistory {
  list: LoadKeywords
  remove: typeof api.delProductSearchHistory
  /** Where the servers do not write down a typed search themselves. */
  add?: typeof api.addHouseSearchHistory
}

const productHistory: SearchHistory = { list: api.listProductSearchHistory, remove: api.delProductSearchHistory }
const orderHistory: SearchHistory = { list: api.listOrderSearchHistory, remove: api.delOrderSearchHistory }

export interface SearchTarget {
  /** The page with the results; a target without one is only searched from its own list. */
  result?: string
  /** What the result page's address carries. */
  passes?: readonly ('keyword' | 'shopId' | 'liveId')[]
  history: SearchHistory
  /** Absent where only the mall would have some: nobody looks for scissors among homes. */
  listGuesses?: LoadKeywords
  listHints?: typeof api.listProductSearchHints
}

const usual: SearchTarget = {
  history: productHistory,
  listGuesses: api.listProductSearchGuesses,
  listHints: api.listProductSearchHints,
}

const withoutWords = { listGuesses: undefined, listHints: undefined }

const targets: Record<string, Partial<SearchTarget>> = {
  product: { result: '/pages/productList/index' },
  shoppingCart: {
    result: '/pages/shoppingCart/shoppingCartSearchPage',
    history: { list: api.listBasketSearchHistory, remove: api.delBasketSearchHistory },
  },
  shopProduct: { result: '/pages/shop/searchResult', passes: ['keyword', 'shopId'] },
  orderList: { result: '/pagesA/orderList/orderSearchPage', history: orderHistory },
  agentOrderList: {
    result: '/pagesA/orderList/orderSearchPage',
    history: { list: api.listDealerOrderSearchHistory, remove: api.delDealerOrderSearchHistory },
  },
  warehouseOrderList: { result: '/pagesA/orderList/orderSearchPage', history: orderHistory },
  myFootprint: {
    result: '/pagesA/myFootprint/searchDetail',
    passes: ['keyword'],
    history: { list: api.listFootprintSearchHistory, remove: api.delFootprintSearchHistory },
  },
  follow: {
    result: '/pagesA/follow/searchList',
    passes: ['keyword'],
    history: { list: api.listBusinessSearchHistory, remove: api.delBusinessSearchHistory },
  },
  collection: { result: '/pagesA/collection/searchCollection', passes: ['keyword'] },
  warehouseIndex: { result: '/pagesA/warehouse/applicaSearchList', passes: ['keyword'] },
  warehouseClassify: { result: '/pagesA/warehouse/applicaSearchList', passes: ['keyword', 'shopId'] },
  living: { result: '/pagesA/live/liveRoomSearchResult/index' },
  warehouseMyStore: { result: '/pagesA/warehouse/myStore/orderSearch' },
  warehouseProdMyStore: { result: '/pagesA/warehouse/myStore/prodSearch' },
  myStoreOrder: { result: '/pagesA/myStore/orderSearch' },
  myStoreProd: { result: '/pagesA/myStore/prodSearch' },
  shopwindowSelection: { result: '/pagesA/mine/shopwindow/selectionSearch' },
  liveShopwindowSelection: { result: '/pagesA/live/shopwindow/selectionSearch', passes: ['liveId'] },
  information: {
    result: '/pagesA/dynamics/informationSearch',
    history: { list: api.listInformationSearchHistory, remove: api.delInformationSearchHistory },
  },
  takeoutIndex: {
    result: '/pagesA/takeout/searchPage/index',
    history: { list: api.listTakeoutSearchHistory, remove: api.delTakeoutSearchHistory },
    listGuesses: api.listTakeoutSearchGuesses,
    listHints: api.listTakeoutSearchHints,
  },
  takeoutSellerProd: { result: '/pagesA/takeoutSeller/shopManageListSearch' },
  lifeServicesIndex: { result: '/pagesA/lifeServices/searchPage/index', ...withoutWords },
  lifeServicesSellerProd: { result: '/pagesA/lifeServicesSeller/shopManageListSearch', ...withoutWords },
  house: {
    result: '/pagesA/house/searchPage/index',
    history: { list: api.listHouseSearchHistory, remove: api.delHouseSearchHistory, add: api.addHouseSearchHistory },
    listGuesses: api.listHouseSearchGuesses,
    listHints: undefined,
  },
}

/** A target that has no line of its own is searched like the mall's goods. */
export const findSearchTarget = (name: string): SearchTarget => ({
  ...usual,
  ...(Object.hasOwn(targets, name) ? targets[name] : undefined),
})
