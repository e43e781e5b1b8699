import { inject, ref, watch, type Ref } from 'vue'
import { nav } from '@/kit/nav'
import { onBackPress, pageKey } from '@/kit/page'
import { closeOnBack } from './closeOnBack'

/** Pages whose form was submitted, so that nothing can be lost any more. */
const submittedPages = new WeakSet<object>()

/** Returns a function to call once a form is submitted. From then on, its page closes without a question. */
export function useMarkSubmitted() {
  const page = inject(pageKey, null)
  return () => void (page && submittedPages.add(page))
}

/**
 * Asks for confirmation when the user goes back: `const isLeaveDialogOpen = useLeaveConfirmation()`, bound to `show` of the dialog. Going
 * back once more leaves the page.
 */
export function useLeaveConfirmation(hasUnsavedChanges = () => true, leave = () => nav.back()): Ref<boolean> {
  const page = inject(pageKey, null)
  const isDialogOpen = ref(false)
  onBackPress(() => !(page && submittedPages.has(page)) && hasUnsavedChanges() && (isDialogOpen.value = true))
  /** Set after the dialog has registered its own hook for the back key, because the hook added last runs first. */
  const leavesOnBack = ref(false)
  watch(isDialogOpen, (isOpen) => (leavesOnBack.value = isOpen), { flush: 'post' })
  closeOnBack(() => leavesOnBack.value, leave)
  return isDialogOpen
}
