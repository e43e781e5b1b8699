import { ref } from 'vue'
import { onPageScroll } from '@/kit/page'

/** Scrolling by fewer pixels is ignored, because a trembling finger may cause it. */
const MIN_SCROLL = 8

/**
 * Moves a button that floats over a list half off the screen while the user scrolls down, so that it covers no prices. The button
 * returns when they scroll up. Bind the result to the class `is-aside`, next to the class `over-list`.
 */
export function useHideOnScroll() {
  const isAside = ref(false)
  let previousOffset = 0
  onPageScroll((offset) => {
    if (Math.abs(offset - previousOffset) < MIN_SCROLL) return
    isAside.value = offset > previousOffset
    previousOffset = offset
  })
  return isAside
}
