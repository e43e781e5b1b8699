import { ref } from 'vue'
import { onNextSearch, takeSearchQuery } from '@/core/searchQuery'

/**
 * The words for which a result page shows its list: those that a search page has left for the target, now
 * or, after a reload, earlier. When further ones come, `searchAgain` is called. A page whose address says
 * itself what it shows gives its own words, possibly none.
 */
export function useSearchedWords(target: string, searchAgain: () => void, ownWords?: string) {
  const entry = takeSearchQuery(target)
  // What was used already belongs to another page then.
  const words = ref((entry?.isUse && ownWords !== undefined ? undefined : entry?.keywords) ?? ownWords ?? '')
  onNextSearch(target, ({ keywords }) => {
    words.value = keywords
    searchAgain()
  })
  return words
}
