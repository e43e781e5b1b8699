import { ref } from 'vue'
import type { Paging } from '@/api/values'
import type { ListPage } from '@/core/pagedList'
import { isOk, type ApiResponse, type ApiRows, type Id } from '@/core/request'
import { onNextSearch, takeSearchQuery, type SearchQueryKey } from '@/core/searchQuery'

export interface DeskFilter extends Paging {
  keyword?: string
}

export interface DeskTab<Row> {
  text: string
  value: number
  list: (filter: DeskFilter) => Promise<ListPage<Row>>
}

/** The tab with upcoming appointments. Its list shows the first ten, its calendar all of them. */
export const BOOKED = 2

export interface CalendarSide<Reservation> {
  listBookedDates: (month: { date: string }) => Promise<ApiResponse<string[]>>
  listDay: (day: { date: string }) => Promise<ApiResponse<Reservation[]>>
}

/** What differs between the desk of merchants and that of their staff. */
export interface DeskSide<Row, Reservation> extends CalendarSide<Reservation> {
  /** The folder of its pages in `pagesA`. */
  area: string
  searchKey: SearchQueryKey
  tabs: readonly DeskTab<Row>[]
}

export interface DeskRow {
  id: Id
}

/** Where a card is shown: on the desk, in the results of a search, or on the page of one day. */
export type DeskPage = 'desk' | 'search' | 'day'

/** Creates a function that requests a list and converts its rows with `toRow`. Failed replies are left to the list. */
export const createListLoader =
  <Filter, Raw, Row>(request: (filter: Filter) => Promise<ApiRows<Raw> | ApiResponse<Raw[]>>, toRow: (row: Raw) => Row) =>
  async (filter: Filter): Promise<ListPage<Row>> => {
    const reply = await request(filter)
    const rows = isOk(reply) && ('rows' in reply ? reply.rows : reply.data)
    return { code: reply.code, rows: (rows || []).map(toRow) }
  }

/**
 * The search words that the console's search page has left for a list. While there are none, they are undefined and nothing is
 * loaded. `searchAgain` is called when new ones arrive.
 */
export function useConsoleKeywords(target: string, key: SearchQueryKey, searchAgain: () => void) {
  const currentKeywords = ref(takeSearchQuery(target, key)?.keywords)
  onNextSearch(
    target,
    ({ keywords }) => {
      currentKeywords.value = keywords
      searchAgain()
    },
    key,
  )
  return currentKeywords
}
