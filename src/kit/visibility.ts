/** Whether the user can see the app, the page or an element at the moment. */
import { computed, onScopeDispose, ref, watch, type ComponentPublicInstance, type ComputedRef, type Ref } from 'vue'
import { prefersReducedMotion } from './motion'
import { usePage } from './page'

/** Whether the app is in the foreground: no other app covers it, and the phone is awake. */
export function useAppVisible(): Readonly<Ref<boolean>> {
  const isVisible = ref(!document.hidden)
  const update = () => (isVisible.value = !document.hidden)
  document.addEventListener('visibilitychange', update)
  onScopeDispose(() => document.removeEventListener('visibilitychange', update))
  return isVisible
}

/** Whether the page is on top and the app in the foreground. */
export function usePageVisible(): ComputedRef<boolean> {
  const { isTop } = usePage()
  const isAppVisible = useAppVisible()
  return computed(() => isTop.value && isAppVisible.value)
}

/** Whether a carousel may advance by itself: it is visible, and the user doesn't prefer reduced motion. */
export function useAutoplay(carousel: Readonly<Ref<Element | ComponentPublicInstance | null>>): ComputedRef<boolean> {
  const isPageVisible = usePageVisible()
  const isOnScreen = ref(true)
  watch(
    carousel,
    (found, _, onCleanup) => {
      if (!found) return
      const observer = new IntersectionObserver((entries) => (isOnScreen.value = entries.at(-1)!.isIntersecting))
      observer.observe('$el' in found ? found.$el : found)
      onCleanup(() => observer.disconnect())
    },
    { flush: 'post' },
  )
  return computed(() => isPageVisible.value && isOnScreen.value && !prefersReducedMotion())
}

/** Runs `begin` whenever the page becomes visible. If `begin` returns a function, that runs when the page is hidden again. */
export function whileVisible(begin: (isReturn: boolean) => (() => void) | void) {
  watch(
    usePageVisible(),
    (isVisible, before, onCleanup) => {
      const end = isVisible && begin(before !== undefined)
      if (end) onCleanup(end)
    },
    { immediate: true },
  )
}

/** Runs `action` when the user returns to the page, from another page or after the phone was asleep. */
export const onVisibleAgain = (action: () => unknown) => whileVisible((isReturn) => void (isReturn && action()))
