import { ref } from 'vue'
import { takeSearchQuery } from '@/core/searchQuery'
import { onPageShow } from '@/kit/page'

/**
 * The words for which a result page shows its list: those that a search page has left for the target, now
 * or, after a reload, earlier. When further ones come, `searchAgain` is called. A page whose address says
 * itself what it shows gives its own words, possibly none.
 */
export function useSearchedWords(target: string, searchAgain: () => void, ownWords?: string) {
  const entry = takeSearchQuery(target)
  // What was used already belongs to another page then.
  const words = ref((entry?.isUse && ownWords !== undefined ? undefined : entry?.keywords) ?? ownWords ?? '')
  onPageShow(() => {
    const latest = takeSearchQuery(target)
    if (!latest || latest.isUse) return
    words.value = latest.keywords
    searchAgain()
  })
  return words
}
