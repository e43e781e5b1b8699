import { inject, onBeforeUnmount, provide, watch, type InjectionKey } from 'vue'
import { pageKey } from '@/kit/page'

const fixedOrder: InjectionKey<true> = Symbol('fixed order')

/**
 * For a component whose popups close in an order of their own, whichever was opened last: what stands later in its
 * template closes first.
 */
export const closeInFixedOrder = () => provide(fixedOrder, true)

/** While a layer of a page is open, the back key closes it; of several, the one opened last. */
export function closeOnBack(isOpen: () => boolean, close: () => void) {
  const keyHooks = inject(pageKey, null)?.hooks.backPress
  if (!keyHooks) return
  const hook = () => {
    if (!isOpen()) return false
    close()
    return true
  }
  if (inject(fixedOrder, false)) keyHooks.add(hook)
  else
    watch(
      isOpen,
      (open) => {
        if (open) keyHooks.add(hook)
        else keyHooks.delete(hook)
      },
      { immediate: true },
    )
  onBeforeUnmount(() => keyHooks.delete(hook))
}
