import { ref, watch } from 'vue'
import { onPageUnload, usePage } from '@/kit/page'

/**
 * Runs `begin` whenever the page comes into sight: it is on top, and the app is at the front. What it returns undoes it
 * once the page is out of sight.
 */
export function whileSeen(begin: (isReturn: boolean) => () => void) {
  const { isTop } = usePage()
  const isAtFront = ref(document.visibilityState !== 'hidden')
  const look = () => (isAtFront.value = document.visibilityState !== 'hidden')
  document.addEventListener('visibilitychange', look)
  onPageUnload(() => document.removeEventListener('visibilitychange', look))

  watch(
    () => isTop.value && isAtFront.value,
    (isSeen, before, onCleanup) => {
      if (isSeen) onCleanup(begin(before !== undefined))
    },
    { immediate: true },
  )
}
