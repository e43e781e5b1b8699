import { ref } from 'vue'
import { onPageScroll } from '@/kit/page'

/** A trembling finger changes nothing. */
const MOVE = 8

/**
 * Whether a button that floats over a list stands aside: half beyond the edge it covers no price while people read on. It
 * comes back with their way up. The classes `over-list` and `is-aside` show it.
 */
export function useStandsAside() {
  const isAside = ref(false)
  let before = 0
  onPageScroll((offset) => {
    if (Math.abs(offset - before) < MOVE) return
    isAside.value = offset > before
    before = offset
  })
  return isAside
}
