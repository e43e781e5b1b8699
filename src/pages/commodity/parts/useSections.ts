import { onPageScroll, usePage } from '@/kit/page'
import { rpxToPx } from '@/kit/units'

/** The top bar with its tabs, and a little air below it. */
const BAR_RPX = 200

/**
 * Leads from tabs to the sections of a long page, and back from the scroll offset to a tab. Sections are the elements
 * with `data-section`; they are measured when they are needed, as pictures that arrive late move them. A tab whose
 * section the page does not have leads to the one below it.
 */
export function useSections(names: readonly string[], onReached: (tab: number) => void) {
  const { scroller, scrollTo } = usePage()

  /** How far each section lies below the top bar. */
  function measure() {
    const page = scroller()
    const top = (page?.getBoundingClientRect().top ?? 0) + rpxToPx(BAR_RPX)
    return names.map((name) => {
      const section = page?.querySelector(`[data-section="${name}"]`)
      return section ? section.getBoundingClientRect().top - top : undefined
    })
  }

  onPageScroll(() => {
    const reached = measure().findLastIndex((distance) => distance !== undefined && distance < rpxToPx(100))
    onReached(Math.max(reached, 0))
  })

  return function openSection(tab: number) {
    const distance = measure().slice(tab).find((distance) => distance !== undefined)
    const offset = scroller()?.scrollTop ?? 0
    if (distance !== undefined) scrollTo(tab === 0 ? 0 : offset + distance, true)
  }
}
