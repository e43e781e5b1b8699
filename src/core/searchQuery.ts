/**
 * How a search page hands the keywords to the page with the results: through a list on the device,
 * which holds one entry a target. The result page takes its entry each time it shows.
 */
import { onPageShow } from '@/kit/page'
import { storage } from '@/kit/storage'

export interface SearchQueryEntry {
  /** Names what is searched, such as "product" or "orderList". */
  target: string
  /** Whether the result page has searched for these keywords already. */
  isUse: boolean
  keywords: string
}

/** The consoles keep lists of their own. */
export type SearchQueryKey = 'searchQuery' | 'searchQueryLifeServicesSeller' | 'searchQueryLifeServicesStaff'

const readList = (key: SearchQueryKey) => storage.get<SearchQueryEntry[]>(key, [])

/** Leaves keywords, possibly none, for the result page of a target. */
export function setSearchQuery(target: string, keywords: string, key: SearchQueryKey = 'searchQuery') {
  const others = readList(key).filter((entry) => entry.target !== target)
  storage.set(key, [...others, { target, isUse: false, keywords }])
}

/**
 * The entry of a target as it stood; from now on it counts as used. A page that shows the results of
 * several targets names them all and gets the entry that waits, else the latest of them.
 */
export function takeSearchQuery(targets: string | readonly string[], key: SearchQueryKey = 'searchQuery'): SearchQueryEntry | undefined {
  const list = readList(key)
  const own = list.filter(({ target }) => [targets].flat().includes(target))
  const waiting = own.find(({ isUse }) => !isUse)
  if (!waiting) return own.at(-1)
  storage.set(
    key,
    list.map((entry) => (entry === waiting ? { ...entry, isUse: true } : entry)),
  )
  return waiting
}

/** For a page with results: each time it shows and further keywords have been left for it. */
export const onNextSearch = (targets: string | readonly string[], search: (entry: SearchQueryEntry) => void, key?: SearchQueryKey) =>
  onPageShow(() => {
    const entry = takeSearchQuery(targets, key)
    if (entry && !entry.isUse) search(entry)
  })

export const clearSearchQuery = (key: SearchQueryKey = 'searchQuery') => storage.remove(key)
