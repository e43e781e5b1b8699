/** What the person can see at the moment. */
import { computed, onScopeDispose, ref, watch, type ComponentPublicInstance, type ComputedRef, type Ref } from 'vue'
import { wantsStill } from './motion'
import { usePage } from './page'

/** Whether the app is at the front: no other app covers it, and the phone is awake. */
export function useAtFront(): Readonly<Ref<boolean>> {
  const isAtFront = ref(!document.hidden)
  const look = () => (isAtFront.value = !document.hidden)
  document.addEventListener('visibilitychange', look)
  onScopeDispose(() => document.removeEventListener('visibilitychange', look))
  return isAtFront
}

/** Whether the page is on top as well. */
export function usePageInSight(): ComputedRef<boolean> {
  const { isTop } = usePage()
  const isAtFront = useAtFront()
  return computed(() => isTop.value && isAtFront.value)
}

/** Whether a carousel may turn by itself: somebody sees it, and does not want less motion. */
export function useTurning(carousel: Readonly<Ref<Element | ComponentPublicInstance | null>>): ComputedRef<boolean> {
  const isPageInSight = usePageInSight()
  const isNear = ref(true)
  watch(
    carousel,
    (found, _, onCleanup) => {
      if (!found) return
      const observer = new IntersectionObserver((entries) => (isNear.value = entries.at(-1)!.isIntersecting))
      observer.observe('$el' in found ? found.$el : found)
      onCleanup(() => observer.disconnect())
    },
    { flush: 'post' },
  )
  return computed(() => isPageInSight.value && isNear.value && !wantsStill())
}

/** Runs `begin` whenever the page comes into sight. What it returns undoes it once the page is out of sight. */
export function whileSeen(begin: (isReturn: boolean) => (() => void) | void) {
  watch(
    usePageInSight(),
    (isSeen, before, onCleanup) => {
      const end = isSeen && begin(before !== undefined)
      if (end) onCleanup(end)
    },
    { immediate: true },
  )
}

/** The person comes back to the page: from another one, or to a phone that has slept. */
export const onSeenAgain = (look: () => unknown) => whileSeen((isReturn) => void (isReturn && look()))
