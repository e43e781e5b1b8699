/** Search histories of the app's features, with suggested searches and hints while typing. */
import { request, type ApiResponse, type Id } from '@/core/request'

export interface SearchKeyword {
  id: Id
  keywords: string
}

/** Deletes one entry, or the whole history if `all` is true and `id` is empty. */
export interface SearchDeletion {
  id: Id
  all: boolean
}

/**
 * Serves both histories and guesses, since neither sends a body. The order, dealer order and
 * information histories pass 'GET' themselves; the other lists rely on the default, so changing it
 * would change their requests.
 */
const listKeywords = (url: string, method: 'GET' | 'POST' = 'POST') => request<ApiResponse<SearchKeyword[]>>({ url, method })

/**
 * Unlike `listKeywords`, this has input to send: the text typed so far goes in the body, so the
 * method is fixed to POST.
 */
const findHints = (url: string, search: { keywords: string }) =>
  request<ApiResponse<SearchKeyword[]>>({ url, method: 'POST', data: search })

/**
 * The servers tell the two cases apart by the body alone, which is passed on unchanged: `{ id: 7,
 * all: false }` removes entry 7, while `all: true` with an empty `id` clears the history behind
 * `url`.
 */
const delKeywords = (url: string, deletion: SearchDeletion) => request<ApiResponse>({ url, method: 'POST', data: deletion })

export const listProductSearchHistory = () => listKeywords('/product/search/history')
export const delProductSearchHistory = (entry: SearchDeletion) => delKeywords('/product/search/history/del', entry)

/**
 * The basket keeps a history apart from the product search, so deleting here leaves the product
 * entries alone.
 */
export const listBasketSearchHistory = () => listKeywords('/product/basket/search/history')
export const delBasketSearchHistory = (entry: SearchDeletion) => delKeywords('/product/basket/search/history/del', entry)

/**
 * Only the list is a GET; the deletion below is still a POST because it carries a body.
 */
export const listOrderSearchHistory = () => listKeywords('/order/search/list', 'GET')
export const delOrderSearchHistory = (entry: SearchDeletion) => delKeywords('/order/search/del', entry)

export const listDealerOrderSearchHistory = () => listKeywords('/dealer/order/search/list', 'GET')
export const delDealerOrderSearchHistory = (entry: SearchDeletion) => delKeywords('/dealer/order/search/del', entry)

/**
 * The path ends in "list" like that of the orders, yet this one is a POST: the path does not tell
 * which method an endpoint takes.
 */
export const listBusinessSearchHistory = () => listKeywords('/business/search/list')
export const delBusinessSearchHistory = (entry: SearchDeletion) => delKeywords('/business/search/del', entry)

export const listFootprintSearchHistory = () => listKeywords('/traces/search/history')
export const delFootprintSearchHistory = (entry: SearchDeletion) => delKeywords('/traces/search/history/del', entry)

export const listInformationSearchHistory = () => listKeywords('/article/information/search/list', 'GET')
/** Deletes single entries too, although its path says "all". */
export const delInformationSearchHistory = (entry: SearchDeletion) => delKeywords('/article/information/search/del/all', entry)

export const listTakeoutSearchHistory = () => listKeywords('/takeout/search/history')
export const delTakeoutSearchHistory = (entry: SearchDeletion) => delKeywords('/takeout/search/history/del', entry)

export const listHouseSearchHistory = () => listKeywords('/house/search/history')
export const delHouseSearchHistory = (entry: SearchDeletion) => delKeywords('/house/search/history/del', entry)
/** Only housing needs this: the servers record all other searches themselves. */
export const addHouseSearchHistory = (search: { keywords: string }) =>
  request<ApiResponse>({ url: '/house/search/history/add', method: 'POST', data: search })

/**
 * Guesses take no typed text, unlike the hints below, and come back in the same row type as a
 * history.
 */
export const listProductSearchGuesses = () => listKeywords('/product/search/guess')
export const listTakeoutSearchGuesses = () => listKeywords('/takeout/search/guess')
export const listHouseSearchGuesses = () => listKeywords('/house/search/guess')

/**
 * The product path has no "/search" part, whereas the takeout path has one, so neither can be
 * derived from the other.
 */
export const listProductSearchHints = (search: { keywords: string }) => findHints('/product/hints', search)
export const listTakeoutSearchHints = (search: { keywords: string }) => findHints('/takeout/search/hints', search)
