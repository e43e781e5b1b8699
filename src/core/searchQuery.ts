/**
 * Passes keywords from a search page to the results page, through a stored list with one entry per target. The results page takes
 * its entry each time it is shown.
 */
import { onPageShow } from '@/kit/page'
import { storage } from '@/kit/storage'

export interface SearchQueryEntry {
  /** What is searched, such as "product" or "orderList". */
  target: string
  /** Whether the results page has already searched for these keywords. */
  isUse: boolean
  keywords: string
}

/** Two of the consoles have their own lists. */
export type SearchQueryKey = 'searchQuery' | 'searchQueryLifeServicesSeller' | 'searchQueryLifeServicesStaff'

const readList = (key: SearchQueryKey) => storage.get<SearchQueryEntry[]>(key, [])

/** Saves keywords for the results page of a target. They may be empty. */
export function setSearchQuery(target: string, keywords: string, key: SearchQueryKey = 'searchQuery') {
  const others = readList(key).filter((entry) => entry.target !== target)
  storage.set(key, [...others, { target, isUse: false, keywords }])
}

/**
 * Returns the entry of a target, then marks the stored one as used. A page that shows results of several targets passes them all,
 * and gets the unused entry, or else the latest one.
 */
export function takeSearchQuery(targets: string | readonly string[], key: SearchQueryKey = 'searchQuery'): SearchQueryEntry | undefined {
  const list = readList(key)
  const matching = list.filter(({ target }) => [targets].flat().includes(target))
  const waiting = matching.find(({ isUse }) => !isUse)
  if (!waiting) return matching.at(-1)
  storage.set(
    key,
    list.map((entry) => (entry === waiting ? { ...entry, isUse: true } : entry)),
  )
  return waiting
}

/** Calls `search` whenever the results page is shown with new keywords. */
export const onNextSearch = (targets: string | readonly string[], search: (entry: SearchQueryEntry) => void, key?: SearchQueryKey) =>
  onPageShow(() => {
    const entry = takeSearchQuery(targets, key)
    if (entry && !entry.isUse) search(entry)
  })

export const clearSearchQuery = (key: SearchQueryKey = 'searchQuery') => storage.remove(key)
