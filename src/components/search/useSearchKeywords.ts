import { ref } from 'vue'
import { onNextSearch, takeSearchQuery } from '@/core/searchQuery'

/**
 * The keywords of a results page, as a search page has passed them for `target`. They survive a reload. Calls `searchAgain` when
 * new ones arrive. A page whose URL already contains its keywords passes them as `pageKeywords`, which may be empty.
 */
export function useSearchKeywords(target: string, searchAgain: () => void, pageKeywords?: string) {
  const entry = takeSearchQuery(target)
  // With `pageKeywords`, keywords that were already used belong to another page.
  const currentKeywords = ref((entry?.isUse && pageKeywords !== undefined ? undefined : entry?.keywords) ?? pageKeywords ?? '')
  onNextSearch(target, ({ keywords }) => {
    currentKeywords.value = keywords
    searchAgain()
  })
  return currentKeywords
}
