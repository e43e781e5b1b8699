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

/** The appointments to come: the first ten as a list, all of them in a calendar. */
export const BOOKED = 2

export interface CalendarSide<Reservation> {
  listBookedDates: (month: { date: string }) => Promise<ApiResponse<string[]>>
  listDay: (day: { date: string }) => Promise<ApiResponse<Reservation[]>>
}

/** Whose desk it is. */
export interface DeskSide<Row, Reservation> extends CalendarSide<Reservation> {
  /** Its pages' folder in pagesA. */
  area: string
  searchKey: SearchQueryKey
  tabs: readonly DeskTab<Row>[]
}

export interface DeskRow {
  id: Id
}

/** Where a card stands: on the desk, among the results of a search in it, or on the page of one day. */
export type Place = 'desk' | 'search' | 'day'

/** A list whose rows are read as they come. What was no success is left to the list. */
export const reading =
  <Filter, Raw, Row>(ask: (filter: Filter) => Promise<ApiRows<Raw> | ApiResponse<Raw[]>>, read: (row: Raw) => Row) =>
  async (filter: Filter): Promise<ListPage<Row>> => {
    const reply = await ask(filter)
    const rows = isOk(reply) && ('rows' in reply ? reply.rows : reply.data)
    return { code: reply.code, rows: (rows || []).map(read) }
  }

/**
 * The words that a console's search has left for a list; undefined while there are none, and so nothing to look for.
 * `searchAgain` hears of later ones.
 */
export function useHandedWords(target: string, key: SearchQueryKey, searchAgain: () => void) {
  const words = ref(takeSearchQuery(target, key)?.keywords)
  onNextSearch(
    target,
    ({ keywords }) => {
      words.value = keywords
      searchAgain()
    },
    key,
  )
  return words
}
