import { onPageScroll, usePage } from '@/kit/page'
import { rpxToPx } from '@/kit/units'

/** Space above a section. */
const GAP_RPX = 16

/**
 * Scrolls from a tab to its section on a long page, and reports which tab the scroll position belongs to. Sections are the
 * elements with `data-section`. They are measured when needed, because pictures that load late move them. A tab without a section
 * leads to the next section that exists.
 */
export function useSections(names: readonly string[], onReached: (tab: number) => void) {
  const { scroller, scrollTo } = usePage()

  /** Distance of each section from the tabs. */
  function measure() {
    const page = scroller()
    const top = (page?.querySelector('[role=tablist]')?.getBoundingClientRect().bottom ?? 0) + rpxToPx(GAP_RPX)
    return names.map((name) => {
      const section = page?.querySelector(`[data-section="${name}"]`)
      return section ? section.getBoundingClientRect().top - top : undefined
    })
  }

  onPageScroll((offset) => {
    const { scrollHeight = 0, clientHeight = 0 } = scroller() ?? {}
    // The last section may be too short to reach the tabs.
    const isAtEnd = offset > 0 && offset + clientHeight > scrollHeight - 2
    const reached = measure().findLastIndex((distance) => distance !== undefined && (isAtEnd || distance < rpxToPx(100)))
    onReached(Math.max(reached, 0))
  })

  return function openSection(tab: number) {
    const distance = measure()
      .slice(tab)
      .find((distance) => distance !== undefined)
    const offset = scroller()?.scrollTop ?? 0
    if (distance !== undefined) scrollTo(tab === 0 ? 0 : offset + distance, true)
  }
}
