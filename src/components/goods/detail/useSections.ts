import { onPageScroll, usePage } from '@/kit/page'
import { rpxToPx } from '@/kit/units'

/** The air above a section. */
const GAP_RPX = 16

/**
 * Leads from tabs to the sections of a long page, and back from the scroll offset to a tab. Sections are the elements
 * with `data-section`; they are measured when they are needed, as pictures that arrive late move them. A tab whose
 * section the page does not have leads to the one below it.
 */
export function useSections(names: readonly string[], onReached: (tab: number) => void) {
  const { scroller, scrollTo } = usePage()

  /** How far each section lies below the tabs. */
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
    // The last section may be too short to come up to the tabs.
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
