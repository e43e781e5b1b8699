import { inject, onBeforeUnmount, provide, watch, type InjectionKey } from 'vue'
import { pageKey } from '@/kit/page'

const fixedOrder: InjectionKey<true> = Symbol('fixed order')

/**
 * Makes the back key close the popups of a component in a fixed order, whichever was opened last: those further down in its
 * template close first.
 */
export const closeInFixedOrder = () => provide(fixedOrder, true)

/** Lets the back key close a popup or panel while it is open. If several are open, the one opened last closes first. */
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
