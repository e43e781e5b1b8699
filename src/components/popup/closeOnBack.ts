import { inject, onBeforeUnmount, watch } from 'vue'
import { pageKey } from '@/kit/page'

/** While a layer of a page is open, the back key closes it; of several, the one opened last. */
export function closeOnBack(isOpen: () => boolean, close: () => void) {
  const keyHooks = inject(pageKey, null)?.hooks.backPress
  if (!keyHooks) return
  const hook = () => {
    close()
    return true
  }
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
